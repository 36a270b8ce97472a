#include "Core/file/StepReader.h"

#include "Core/file/ShowAttributes.h"
#include "Core/file/SplitText.h"
#include "Core/show/CORVShow.h"

#include <QXmlStreamReader>

#include <algorithm>
#include <charconv>

namespace {

constexpr std::string_view kFixtureElement = "FIXDMX";

// Takes the next attribute off a start tag: what stands between its beginning and the closing quote. False when the tag
// goes on in another way.
bool takeAttribute(std::string_view& tag, std::string_view beginning, std::string_view& value)
{
    const size_t end = tag.find('"', beginning.size());
    if (tag.substr(0, beginning.size()) != beginning || end == tag.npos) return false;
    value = tag.substr(beginning.size(), end - beginning.size());
    tag.remove_prefix(end + 1);
    return true;
}

int toNumber(std::string_view text)
{
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

} // namespace

bool StepReader::read(std::string_view element)
{
    const SplitText split(element, "STEP", kFixtureElement);
    const auto readOne = [&](std::string_view fixture) { return readFixture(fixture); };
    if (readElement(QString::fromUtf8(split.rest)) &&
        std::all_of(split.children.begin(), split.children.end(), readOne))
        return true;
    // It is damaged, or another program wrote it.
    return readElement(QString::fromUtf8(element.data(), static_cast<int>(element.size())));
}

bool StepReader::readElement(const QString& text)
{
    QXmlStreamReader xml(text);
    xml.readNextStartElement();
    const ShowReader attributes(xml);
    int dimmer = step_.GetDimmer();
    attributes.index("DIMMERVAL", dimmer);
    step_.SetDimmer(std::clamp(dimmer, 0, CORVStep::kFullDimmer));
    step_.SetFadeTime(attributes.time("FADETIME"));
    step_.SetWaitTime(attributes.time("WAITTIME"));
    while (xml.readNextStartElement()) {
        const ShowReader child(xml);
        if (xml.name() == QLatin1String("DMX")) readLevels(child);
        if (xml.name() == QLatin1String("FIXDMX"))
            setFixtureData(show_.GetFixtureByAddress(child.address()), child.bytes(QStringLiteral("DATA")),
                           child.bytes(QStringLiteral("DIMMING")));
        xml.skipCurrentElement();
    }
    return !hasDamage(xml);
}

// A large show has more than a million of these elements, and with QXmlStreamReader they would take most of the time.
// What counts in them are digits, without escapes. False for an element that is not laid out as StepWriter writes it.
bool StepReader::readFixture(std::string_view element)
{
    std::string_view name, universe, address, data, dimming;
    std::string_view tag = element.substr(1 + kFixtureElement.size());
    const bool isPlain = takeAttribute(tag, " NAME=\"", name) && takeAttribute(tag, " UNIVERS=\"", universe) &&
                         takeAttribute(tag, " ADDRESS=\"", address) && takeAttribute(tag, " DATA=\"", data);
    takeAttribute(tag, " DIMMING=\"", dimming);
    if (!isPlain || tag.substr(0, tag.find_last_not_of(" \r\n") + 1) != "/>") return false;
    setFixtureData(show_.GetFixtureByAddress(ShowReader::address(toNumber(address), toNumber(universe))),
                   showDataFromText(data), dimming.empty() ? QByteArray() : showDataFromText(dimming));
    return true;
}

void StepReader::setFixtureData(CORVFixture* fixture, const QByteArray& levels, const QByteArray& dimming)
{
    if (!fixture) return;
    CFixtureDmx& values = step_.GetFixtureDmx().EntryOf(fixture);
    values.SetValues(reinterpret_cast<const uchar*>(levels.constData()), levels.size());
    values.SetDimming(dimming);
    values.UpdateBeamColor();
}

// Older files know no fixture values: a level at a fixture's address is the fixture's.
void StepReader::readLevels(const ShowReader& element)
{
    const auto readUniverse = [&](int universe, const QByteArray& levels) {
        for (int i = 0; i < std::min(levels.size(), CDmxAddr::kChannelsPerUniverse); ++i) {
            if (levels.at(i) == 0) continue;
            const CDmxAddr address(universe * CDmxAddr::kChannelsPerUniverse + i + 1);
            const auto level = static_cast<uchar>(levels.at(i));
            if (CORVFixture* fixture = show_.GetFixtureByAddress(address))
                step_.GetFixtureDmx().SetFixtureValue(fixture, address, level);
            else
                step_.GetLevels().SetValue(address, level);
        }
    };
    for (int universe = 0; universe < element.countUniverses(step_.GetLevels().GetCount()); ++universe)
        readUniverse(universe, element.universe(universe));
    for (int universe = 0; universe < step_.GetLevels().GetCount(); ++universe)
        readUniverse(universe, element.decimalUniverse(universe));
}
