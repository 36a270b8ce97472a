// A named selection of beams. Owned by the show; the beams belong to their fixtures, and a beam may be in several
// groups.
#pragma once

#include <QList>
#include <QString>

#include <memory>
#include <vector>

class CORVFixture;
class CORVFixtureBeam;

class CORVFixtureGroup
{
public:
    explicit CORVFixtureGroup(const QString& name = QString()) : name_(name) {}

    QString GetName() const { return name_; }
    void SetName(const QString& name) { name_ = name; }
    void AddBeam(const CORVFixtureBeam* beam);
    // The beams of fixtures that are in the show, in the group's order. Those of a deleted fixture return with it.
    QList<CORVFixtureBeam*> GetBeams() const;

private:
    struct Member
    {
        std::weak_ptr<CORVFixture> fixture;
        int beam;
    };

    QString name_;
    std::vector<Member> members_;
};
