// Reads a STEP element of the show file into a step. Fixtures are looked up in the show that is being read.
#pragma once

#include <string_view>

class CORVFixture;
class CORVShow;
class CORVStep;
class QByteArray;
class QString;
class ShowReader;

class StepReader
{
public:
    StepReader(CORVStep& step, const CORVShow& show) : step_(step), show_(show) {}

    // Returns false for a damaged element.
    bool read(std::string_view element);

private:
    bool readElement(const QString& text);
    bool readFixture(std::string_view element);
    void setFixtureData(CORVFixture* fixture, const QByteArray& levels, const QByteArray& dimming);
    void readLevels(const ShowReader& element);

    CORVStep& step_;
    const CORVShow& show_;
};
