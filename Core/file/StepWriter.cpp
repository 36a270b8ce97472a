/*
 * Turns steps into STEP elements by appending bytes to the caller's buffer. The constructor
 * prepares what is the same in every step, the beginning of each fixture's tag, and write() adds
 * the levels and the end of the tag. Names and addresses are therefore those of the moment of
 * construction.
 */
#include "Core/file/StepWriter.h"

#include "Core/file/ShowAttributes.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVStep.h"

#include <QXmlStreamWriter>

StepWriter::StepWriter(const QList<CORVFixture*>& fixtures)
{
    for (const CORVFixture* fixture : fixtures) {
        QString tag;
        QXmlStreamWriter xml(&tag);
        xml.writeEmptyElement(QStringLiteral("FIXDMX"));
        const ShowWriter out(xml);
        out("NAME", fixture->GetName());
        out("UNIVERS", fixture->GetAddress().GetUniverse());
        out("ADDRESS", fixture->GetAddress().GetAddress());
        // The XML writer closes an empty element only when something follows, so the tag is still
        // open and write() can go on with DATA. StepReader::readFixture expects this order of
        // attributes; with another, steps go through the slower XML parser.
        tags_[fixture] = tag.toUtf8();
    }
}

void StepWriter::write(const CORVStep& step, QByteArray& text) const
{
    // Nothing is escaped here, so a value must not contain a quote, an ampersand or a less-than
    // sign.
    const auto attribute = [&text](const char* name, const QByteArray& value) {
        text.append(' ').append(name).append("=\"").append(value).append('"');
    };
    text += "\n            <STEP";
    attribute("DIMMERVAL", QByteArray::number(step.GetDimmer()));
    attribute("WAITTIME", QByteArray::number(step.GetWaitTime().toTicks()));
    attribute("FADETIME", QByteArray::number(step.GetFadeTime().toTicks()));
    text += ">\n                <DMX";
    for (int universe = 0; universe < step.GetLevels().GetCount(); ++universe)
        attribute(ShowReader::universeName(universe).toLatin1(),
                  showDataText(step.GetLevels().GetUniverse(universe), CDmxAddr::kChannelsPerUniverse));
    text += "/>";
    for (const CFixtureDmx& values : step.GetFixtureDmx()) {
        const auto tag = tags_.constFind(values.GetFixture());
        if (tag == tags_.constEnd()) continue;
        text.append("\n                ").append(*tag);
        attribute("DATA", showDataText(values.GetOutputData(), values.GetNbChannel()));
        const QByteArray dimming = values.GetDimming();
        if (!dimming.isEmpty())
            attribute("DIMMING", showDataText(reinterpret_cast<const uchar*>(dimming.constData()), dimming.size()));
        text += "/>";
    }
    text += "\n            </STEP>";
}
