// Writes the STEP elements of the show file. The text is what QXmlStreamWriter would write, but is put together by
// hand: a large show has more than a million elements in its steps. Once made, it can be used on any thread.
#pragma once

#include <QByteArray>
#include <QHash>
#include <QList>

class CORVFixture;
class CORVStep;

class StepWriter
{
public:
    // Takes the fixtures of the show. Values of other fixtures are left out.
    explicit StepWriter(const QList<CORVFixture*>& fixtures);

    // Appends the element on a line of its own.
    void write(const CORVStep& step, QByteArray& text) const;

private:
    // The start of each fixture's FIXDMX element.
    QHash<const CORVFixture*, QByteArray> tags_;
};
