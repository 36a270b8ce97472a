// A named selection of beams. Owned by the show; the beams belong to their fixtures, and a beam may be in several
// groups.
#pragma once

#include <QList>
#include <QString>

class CORVFixtureBeam;

class CORVFixtureGroup
{
public:
    explicit CORVFixtureGroup(const QString& name = QString()) : name_(name) {}

    QString GetName() const { return name_; }
    void SetName(const QString& name) { name_ = name; }
    void AddBeam(CORVFixtureBeam* beam) { beams_.append(beam); }
    // The beams of fixtures that are in the show, in the group's order. Those of a deleted fixture return with it.
    QList<CORVFixtureBeam*> GetBeams() const;

private:
    QString name_;
    QList<CORVFixtureBeam*> beams_;
};
