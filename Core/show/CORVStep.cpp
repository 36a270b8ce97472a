#include "Core/show/CORVStep.h"

#include "Core/file/ShowAttributes.h"
#include "Core/file/SplitText.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/DmxLevels.h"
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

CORVStep::CORVStep(CORVScene* scene) : waitTime_(kDefaultWaitTicks), scene_(scene) {}

void CORVStep::Copy(const CORVStep& other)
{
    fadeTime_ = other.fadeTime_;
    waitTime_ = other.waitTime_;
    dimmer_ = other.dimmer_;
    levels_ = other.levels_;
    for (const CFixtureDmx& values : other.fixtures_)
        fixtures_.SetFixtureDmx(values);
}

CDmxUniverses CORVStep::GetDmxData() const
{
    CDmxUniverses levels;
    GetDmxData(levels);
    return levels;
}

void CORVStep::GetDmxData(CDmxUniverses& levels) const
{
    levels = levels_;
    for (const CFixtureDmx& values : fixtures_) {
        const CORVFixture& fixture = *values.GetFixture();
        if (!fixture.IsPatched()) continue;
        levels.SetValues(fixture.GetAddress(), values.GetOutput().constData(), values.GetNbChannel());
        if (dimmer_ == kFullDimmer) continue;
        for (int i = 0; i < values.GetNbChannel(); ++i)
            if (fixture.GetPatchChannel(i)->IsIntensity())
                levels.SetValue(fixture.GetAddress() + i,
                                static_cast<uchar>(values.GetOutputValue(i) * dimmer_ / kFullDimmer));
    }
}

uchar CORVStep::GetDmxValue(const CDmxAddr& address) const
{
    for (const CFixtureDmx& values : fixtures_)
        if (values.GetFixture()->IsPatched() && values.GetFixture()->ContainsAddress(address))
            return values.GetOutputValue(address);
    return levels_.GetValue(address);
}

void CORVStep::SetDmxValue(const CDmxAddr& address, uchar level, CORVFixture* fixture)
{
    if (fixture)
        fixtures_.EntryOf(fixture).SetValue(address, level);
    else
        levels_.SetValue(address, level);
}

CFixtureDmx CORVStep::GetFixtureDmx(CORVFixture* fixture) const
{
    if (const CFixtureDmx* own = fixtures_.Find(fixture)) return *own;
    CFixtureDmx values(fixture);
    values.SetValuesFrom(levels_, fixture->GetAddress());
    values.UpdateBeamColor();
    return values;
}

void CORVStep::SetFixtureValues(CORVFixture* fixture, const uchar* levels, int count)
{
    fixtures_.EntryOf(fixture).SetValues(levels, count);
}

void CORVStep::SetFixtureDimmer(const CFixtureDmx& values, int beam)
{
    if (fixtures_.IndexOf(values.GetFixture()) < 0)
        fixtures_.SetFixtureDmx(values);
    else
        fixtures_.SetFixtureDimmer(values.GetFixture(), values.GetBeamDimmer(beam), beam);
}

void CORVStep::GetParameters(CORVStepParam& parameters) const
{
    parameters = {fadeTime_, waitTime_, dimmer_};
}

void CORVStep::SetParameters(const CORVStepParam& parameters)
{
    fadeTime_ = parameters.fadeTime;
    waitTime_ = parameters.waitTime;
    if (GetTotalTicks() == 0) waitTime_ = ORVTime(1);
    SetDimmer(parameters.dimmer);
}

CORVStepList mergeSimilarSteps(CORVStepList steps, uchar tolerance)
{
    if (steps.size() < 2) return steps;

    CORVStepList merged;
    CDmxUniverses keptLevels;
    CDmxUniverses levels;
    ORVTime fade;
    ORVTime wait;
    const auto finishRun = [&] {
        merged.back()->SetFadeTime(fade);
        merged.back()->SetWaitTime(wait);
    };
    for (std::unique_ptr<CORVStep>& step : steps) {
        step->GetDmxData(levels);
        if (!merged.empty() && levels.IsSimilar(keptLevels, 0)) {
            wait = wait.addTicks(step->GetTotalTicks());
        } else if (!merged.empty() && levels.IsSimilar(keptLevels, tolerance)) {
            fade = fade.addTicks(step->GetTotalTicks());
        } else {
            if (!merged.empty()) finishRun();
            fade = step->GetFadeTime();
            wait = step->GetWaitTime();
            keptLevels = levels;
            merged.push_back(std::move(step));
        }
    }
    finishRun();
    return merged;
}

bool CORVStep::ReadXml(std::string_view element, const CORVShow& show)
{
    const SplitText split(element, "STEP", kFixtureElement);
    const auto read = [&](std::string_view fixture) { return readFixture(fixture, show); };
    if (readElement(QString::fromUtf8(split.rest), show) &&
        std::all_of(split.children.begin(), split.children.end(), read))
        return true;
    // It is damaged, or another program wrote it.
    return readElement(QString::fromUtf8(element.data(), static_cast<int>(element.size())), show);
}

bool CORVStep::readElement(const QString& text, const CORVShow& show)
{
    QXmlStreamReader xml(text);
    xml.readNextStartElement();
    const ShowReader attributes(xml);
    int dimmer = dimmer_;
    attributes.index("DIMMERVAL", dimmer);
    SetDimmer(std::clamp(dimmer, 0, kFullDimmer));
    fadeTime_ = attributes.time("FADETIME");
    waitTime_ = attributes.time("WAITTIME");
    while (xml.readNextStartElement()) {
        const ShowReader child(xml);
        if (xml.name() == QLatin1String("DMX")) readLevels(child, show);
        if (xml.name() == QLatin1String("FIXDMX"))
            setFixtureData(show.GetFixtureByAddress(child.address()), child.bytes(QStringLiteral("DATA")));
        xml.skipCurrentElement();
    }
    return !hasDamage(xml);
}

// A large show has more than a million of these elements, and with QXmlStreamReader they would take most of the time.
// What counts in them are digits, without escapes. False for an element that WriteXml would write in another way.
bool CORVStep::readFixture(std::string_view element, const CORVShow& show)
{
    std::string_view name, universe, address, data;
    std::string_view tag = element.substr(1 + kFixtureElement.size());
    const bool isPlain = takeAttribute(tag, " NAME=\"", name) && takeAttribute(tag, " UNIVERS=\"", universe) &&
                         takeAttribute(tag, " ADDRESS=\"", address) && takeAttribute(tag, " DATA=\"", data) &&
                         tag.substr(0, tag.find_last_not_of(" \r\n") + 1) == "/>";
    if (!isPlain) return false;
    setFixtureData(show.GetFixtureByAddress(ShowReader::address(toNumber(address), toNumber(universe))),
                   showDataFromText(data));
    return true;
}

void CORVStep::setFixtureData(CORVFixture* fixture, const QByteArray& levels)
{
    if (!fixture) return;
    CFixtureDmx& values = fixtures_.EntryOf(fixture);
    values.SetValues(reinterpret_cast<const uchar*>(levels.constData()), levels.size());
    values.UpdateBeamColor();
}

// Older files know no fixture values: a level at a fixture's address is the fixture's.
void CORVStep::readLevels(const ShowReader& element, const CORVShow& show)
{
    const auto readUniverse = [&](int universe, const QByteArray& levels) {
        for (int i = 0; i < std::min(levels.size(), CDmxAddr::kChannelsPerUniverse); ++i) {
            if (levels.at(i) == 0) continue;
            const CDmxAddr address(universe * CDmxAddr::kChannelsPerUniverse + i + 1);
            const auto level = static_cast<uchar>(levels.at(i));
            if (CORVFixture* fixture = show.GetFixtureByAddress(address))
                fixtures_.SetFixtureValue(fixture, address, level);
            else
                levels_.SetValue(address, level);
        }
    };
    for (int universe = 0; universe < element.countUniverses(levels_.GetCount()); ++universe)
        readUniverse(universe, element.universe(universe));
    for (int universe = 0; universe < levels_.GetCount(); ++universe)
        readUniverse(universe, element.decimalUniverse(universe));
}

void CORVStep::GiveLevelsToFixtures(const CORVShow& show)
{
    constexpr uchar kDarkUniverse[CDmxAddr::kChannelsPerUniverse]{};
    const CFixtureDmxList ownValues = fixtures_;
    const CDmxUniverses before = levels_;
    for (int universe = 0; universe < before.GetCount(); ++universe) {
        const uchar* levels = before.GetUniverse(universe);
        if (isSimilarLevels(levels, kDarkUniverse, CDmxAddr::kChannelsPerUniverse, 0)) continue;
        for (int i = 0; i < CDmxAddr::kChannelsPerUniverse; ++i) {
            if (levels[i] == 0) continue;
            const CDmxAddr address(universe * CDmxAddr::kChannelsPerUniverse + i + 1);
            CORVFixture* fixture = show.GetFixtureByAddress(address);
            if (!fixture) continue;
            // The fixture's own values in the step count more.
            if (!ownValues.Find(fixture)) fixtures_.SetFixtureValue(fixture, address, levels[i]);
            levels_.SetValue(address, 0);
        }
    }
}

// By hand, as QXmlStreamWriter would write it, for the same reason.
void CORVStep::WriteXml(QByteArray& text, const FixtureTags& fixtures) const
{
    const auto attribute = [&text](const char* name, const QByteArray& value) {
        text.append(' ').append(name).append("=\"").append(value).append('"');
    };
    text += "\n            <STEP";
    attribute("DIMMERVAL", QByteArray::number(dimmer_));
    attribute("WAITTIME", QByteArray::number(waitTime_.toTicks()));
    attribute("FADETIME", QByteArray::number(fadeTime_.toTicks()));
    text += ">\n                <DMX";
    for (int universe = 0; universe < levels_.GetCount(); ++universe)
        attribute(ShowReader::universeName(universe).toLatin1(),
                  showDataText(levels_.GetUniverse(universe), CDmxAddr::kChannelsPerUniverse));
    text += "/>";
    for (const CFixtureDmx& values : fixtures_) {
        const auto tag = fixtures.constFind(values.GetFixture());
        if (tag == fixtures.constEnd()) continue;
        text.append("\n                ").append(*tag);
        attribute("DATA", showDataText(values.GetOutput().constData(), values.GetNbChannel()));
        text += "/>";
    }
    text += "\n            </STEP>";
}
