// The show's part of the show file; fixtures, scenes and steps read and write their own elements.
#include "Core/file/ShowAttributes.h"
#include "Core/file/SplitText.h"
#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/ShowHost.h"
#include "support/StoredPath.h"
#include "support/library/LibraryXml.h"

#include <QFile>
#include <QXmlStreamWriter>
#include <QtConcurrentMap>

#include <algorithm>
#include <exception>
#include <utility>

namespace {

constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;
// Added to the number of a mode for each further version of it.
constexpr int kVersionStep = 1000;

// What CONFIGURATION holds of the show's own channels: an element for each setting, one byte a channel.
struct ChannelSetting
{
    const char* element;
    uchar (*get)(const CORVShow& show, const CPatchChannel& channel);
    void (*set)(CORVShow& show, CPatchChannel& channel, uchar value);
};

const ChannelSetting kChannelSettings[] = {
    {"FLAG", [](const CORVShow&, const CPatchChannel& channel) { return channel.GetFlag(); },
     [](CORVShow&, CPatchChannel& channel, uchar value) { channel.SetFlag(value); }},
    {"COLORCHANNEL", [](const CORVShow&, const CPatchChannel& channel) { return channel.color; },
     [](CORVShow&, CPatchChannel& channel, uchar value) { channel.color = value; }},
    {"OUTMODE", [](const CORVShow&, const CPatchChannel& channel) { return static_cast<uchar>(channel.outMode); },
     [](CORVShow&, CPatchChannel& channel, uchar value) { channel.SetOutMode(value); }},
    {"OUTMODELEVEL",
     [](const CORVShow& show, const CPatchChannel& channel) {
         return show.GetOutModeLevels().GetValue(channel.address);
     },
     [](CORVShow& show, CPatchChannel& channel, uchar value) { show.SetFreeOutModeValue(channel.address, value); }},
};

// The attributes of CONFIGURATION, the same for both directions.
template <typename Config, typename Archive>
void exchange(Config& config, const Archive& xml)
{
    xml("SAVELTP", config.saveLtp);
    xml("PLAYCYC", config.playCycle);
    xml("PRIOKEY", config.prioKey);
    xml("LTP", config.ltp);
    xml("HTP", config.htp);
    xml("AFFTRIG", config.affTrig);
    xml("NBCHANNEL", config.nbChannel);
}

// A large show may run out of memory. That is reported as a failed load or save, and the program continues.
template <typename Work>
bool guarded(const char* name, Work work)
{
    try {
        return work();
    } catch (const std::exception& error) {
        qWarning("%s: %s", name, error.what());
        return false;
    }
}

} // namespace

bool CORVShow::LoadFile(const QByteArray& text, bool* damaged)
{
    struct Section
    {
        const char* element;
        const char* readerName;
        bool (CORVShow::*read)(QXmlStreamReader& xml);
    };
    constexpr Section kSections[] = {
        {"CONFIGURATION", "CORVShow::LoadConfig", &CORVShow::LoadConfig},
        {"PATCH", "CORVShow::LoadPatch", &CORVShow::LoadPatch},
        {"FIXTUREGROUP", "CORVShow::LoadFixtureGroup", &CORVShow::LoadFixtureGroup},
    };

    // Scenes are most of a large file. They are read apart from the rest, several at a time; and damage in one spares
    // the others.
    const QByteArray elements = SplitText::withoutMarkup(upToRootEnd(text));
    const SplitText split({elements.constData(), static_cast<size_t>(elements.size())}, "SCENES", "SCENE");
    QXmlStreamReader xml(QString::fromUtf8(split.rest));
    if (!xml.readNextStartElement() || xml.name() != QLatin1String("KWMFILE")) return false;

    bool isWhole = true;
    while (!xml.atEnd()) {
        if (xml.readNext() != QXmlStreamReader::StartElement) continue;
        const auto isNamed = [&xml](const Section& section) { return xml.name() == QLatin1String(section.element); };
        const auto section = std::find_if(std::begin(kSections), std::end(kSections), isNamed);
        if (section != std::end(kSections))
            isWhole &= guarded(section->readerName, [&] { return (this->*section->read)(xml); });
    }
    isWhole &= !hasDamage(xml);
    isWhole &= guarded("CORVShow::LoadScenes", [&] { return LoadScenes(split.children); });
    listOutModes();
    if (damaged) *damaged = !isWhole;
    return true;
}

ShowSnapshot CORVShow::TakeSnapshot() const
{
    Q_ASSERT(isReachable());
    ShowSnapshot snapshot{StepWriter(fixtures_)};

    QString text;
    QXmlStreamWriter xml(&text);
    xml.setAutoFormatting(true);
    xml.writeStartElement(QStringLiteral("KWMFILE"));
    const ShowWriter out(xml);
    out("VERSION", 3);
    out("TYPE", QStringLiteral("ORV2"));
    out("VERSION_SOFT", ShowHost::instance() ? ShowHost::instance()->versionText() : QString());
    // The patch needs the universes, and groups and steps look their fixtures up by address.
    SaveConfig(xml);
    SavePatch(xml);
    SaveFixtureGroup(xml);
    SaveScenes(xml, text, snapshot);
    xml.writeEndDocument();
    snapshot.Append(text);
    return snapshot;
}

// --- Configuration ---

bool CORVShow::LoadConfig(QXmlStreamReader& xml)
{
    const ShowReader attributes(xml);
    SetNbUnivers(attributes.number("NBUNIVERS"));
    exchange(config_, attributes);
    while (xml.readNextStartElement()) {
        const ShowReader values(xml);
        for (const ChannelSetting& setting : kChannelSettings) {
            if (xml.name() != QLatin1String(setting.element)) continue;
            const int universes = values.countUniverses(GetNbUnivers());
            for (int universe = 0; universe < universes; ++universe) {
                const QByteArray bytes = values.universe(universe);
                for (int i = 0; i < std::min(kChannels, bytes.size()); ++i)
                    setting.set(*this, *patch_.GetChannel(universe * kChannels + i), static_cast<uchar>(bytes.at(i)));
            }
        }
        xml.skipCurrentElement();
    }
    return !xml.hasError();
}

void CORVShow::SaveConfig(QXmlStreamWriter& xml) const
{
    xml.writeStartElement(QStringLiteral("CONFIGURATION"));
    const ShowWriter out(xml);
    out("NBUNIVERS", GetNbUnivers());
    exchange(config_, out);
    for (const ChannelSetting& setting : kChannelSettings) {
        xml.writeStartElement(QLatin1String(setting.element));
        for (int universe = 0; universe < GetNbUnivers(); ++universe) {
            uchar values[kChannels];
            for (int i = 0; i < kChannels; ++i)
                values[i] = setting.get(*this, *patch_.GetChannel(universe * kChannels + i));
            out.universe(universe, values);
        }
        xml.writeEndElement();
    }
    xml.writeEndElement();
}

// The channels whose out-mode levels the Live tab lays over the scene.
void CORVShow::listOutModes()
{
    const auto isOutMode = [](const CPatchChannel* channel) { return channel->outMode != CPatchChannel::NoOutMode; };
    // Also where a fixture covers the channel: it may leave.
    for (int i = 0; i < GetNbPatchChannel(); ++i)
        if (CPatchChannel* channel = patch_.GetChannel(i); isOutMode(channel)) outModeChannels_.append(channel);
    for (CORVFixture* fixture : qAsConst(fixtures_))
        for (int i = 0; i < fixture->GetNbChannel(); ++i)
            if (CPatchChannel* channel = fixture->GetPatchChannel(i); isOutMode(channel))
                fixture->AddOutModeChannel(channel);
}

// --- Patch ---

bool CORVShow::LoadPatch(QXmlStreamReader& xml)
{
    bool isWhole = true;
    while (xml.readNextStartElement()) {
        if (xml.name() == QLatin1String("FIXTURES")) {
            isWhole &= LoadFixture(xml);
            continue;
        }
        const ShowReader attributes(xml);
        if (xml.name() == QLatin1String("CHANNEL"))
            if (CPatchChannel* channel = GetPatchChannel(attributes.address()))
                attributes.shortcuts(channel->keyShortcut, channel->midiShortcut, channel->remoteShortcut);
        xml.skipCurrentElement();
    }
    return isWhole && !xml.hasError();
}

bool CORVShow::LoadFixture(QXmlStreamReader& xml)
{
    // A fixture without a library or a free place is as lost to the show as one that can't be read.
    bool isWhole = true;
    CZFLFixture* libraryFixture = nullptr;
    while (xml.readNextStartElement()) {
        if (xml.name() == QLatin1String("ZFLLIBRARY")) {
            auto read = std::make_unique<CZFLFixture>();
            read->ReadXml(xml);
            libraryFixture = read->GetNbChannel() > 0 ? Keep(std::move(read)) : nullptr;
        } else if (xml.name() == QLatin1String("FIXTURE") && libraryFixture) {
            const auto fixture = std::make_shared<CORVFixture>(libraryFixture);
            const bool isRead = fixture->ReadXml(xml);
            isWhole &= isRead && (InsertFixture(fixture.get()) || holdsAlready(*fixture));
        } else {
            isWhole &= xml.name() != QLatin1String("FIXTURE");
            if (xml.name() == QLatin1String("LIBRARY"))
                libraryFixture = findOldLibrary(xml.attributes().value(QLatin1String("NAME")).toString());
            xml.skipCurrentElement();
        }
    }
    return isWhole && !xml.hasError();
}

// Shows exist that list their fixtures once more for an equal copy of the library fixture.
bool CORVShow::holdsAlready(const CORVFixture& fixture) const
{
    const CORVFixture* known = GetFixtureByAddress(fixture.GetAddress());
    return known && known->GetAddress() == fixture.GetAddress() &&
           known->GetZFLFixture()->IsSame(*fixture.GetZFLFixture());
}

// Older files name the library file, by the name it had then, in place of carrying the library fixture.
CZFLFixture* CORVShow::findOldLibrary(const QString& name)
{
    ShowHost* host = ShowHost::instance();
    if (name.isEmpty() || !host) return nullptr;
    const QString fileName = name + QLatin1Char('2');
    QString path = StoredPath::find(host->libraryFolder(), fileName);
    if (path.isEmpty()) path = host->askForMissingLibrary(fileName);
    return path.isEmpty() ? nullptr : GetZFLFixture(path, 0);
}

CZFLFixture* CORVShow::GetZFLFixture(const QString& path, int mode)
{
    CZFLFixture inFile(path);
    inFile.SetMode(mode);
    if (inFile.GetNbChannel() == 0) return QFile::exists(path) ? nullptr : findWithoutFile(inFile.GetPath(), mode);

    std::unique_ptr<CZFLFixture> wanted = inFile.CopyForShow();
    for (const auto& known : libraryFixtures_)
        if (known->HasSameContent(*wanted)) return known.get();
    // Fixtures keep the channels that they were patched with, also when the file has been corrected since. Then the
    // show has several copies of one mode, and show files must tell them apart.
    const auto isLikeWanted = [&wanted](const auto& known) { return known->IsSame(*wanted); };
    const int number = wanted->GetMode()->GetNumber() % kVersionStep;
    for (int version = 1; std::any_of(libraryFixtures_.begin(), libraryFixtures_.end(), isLikeWanted); ++version)
        wanted->GetMode()->SetNumber(number + version * kVersionStep);
    return Keep(std::move(wanted));
}

// The newest copy of a mode whose file is gone. A copy knows its mode only by the number; modes count from 1.
CZFLFixture* CORVShow::findWithoutFile(const QString& libraryPath, int mode) const
{
    const auto isWanted = [&](const auto& known) {
        return known->GetPath() == libraryPath && known->GetMode() &&
               qMax(1, known->GetMode()->GetNumber() % kVersionStep) == mode + 1;
    };
    const auto found = std::find_if(libraryFixtures_.rbegin(), libraryFixtures_.rend(), isWanted);
    return found == libraryFixtures_.rend() ? nullptr : found->get();
}

void CORVShow::SavePatch(QXmlStreamWriter& xml) const
{
    xml.writeStartElement(QStringLiteral("PATCH"));
    const ShowWriter out(xml);
    out("NBFIXTURE", GetNumberofFixture());

    QList<CORVFixture*> remaining = fixtures_;
    for (const auto& libraryFixture : libraryFixtures_) {
        const auto usesOther = [&libraryFixture](const CORVFixture* fixture) {
            return fixture->GetZFLFixture() != libraryFixture.get();
        };
        const auto users = std::stable_partition(remaining.begin(), remaining.end(), usesOther);
        if (users == remaining.end()) continue;
        xml.writeStartElement(QStringLiteral("FIXTURES"));
        libraryFixture->WriteXml(xml);
        for (auto fixture = users; fixture != remaining.end(); ++fixture)
            (*fixture)->WriteXml(xml);
        xml.writeEndElement();
        remaining.erase(users, remaining.end());
    }

    // Fixtures write their own channels.
    for (int i = 0; i < GetNbPatchChannel(); ++i) {
        const CPatchChannel& channel = *patch_.GetChannel(i);
        if (!channel.owner) out.channel(channel);
    }
    xml.writeEndElement();
}

// --- Groups ---

bool CORVShow::LoadFixtureGroup(QXmlStreamReader& xml)
{
    while (xml.readNextStartElement()) {
        if (xml.name() != QLatin1String("GROUP")) {
            xml.skipCurrentElement();
            continue;
        }
        auto group = std::make_unique<CORVFixtureGroup>(xml.attributes().value(QLatin1String("NAME")).toString());
        while (xml.readNextStartElement()) {
            const ShowReader attributes(xml);
            const CORVFixture* fixture = GetFixtureByAddress(attributes.address());
            if (CORVFixtureBeam* beam = fixture ? fixture->GetBeam(attributes.number("INDEX")) : nullptr)
                group->AddBeam(beam);
            xml.skipCurrentElement();
        }
        if (!xml.hasError()) AddFixtureGroup(Keep(std::move(group)));
    }
    return !xml.hasError();
}

void CORVShow::SaveFixtureGroup(QXmlStreamWriter& xml) const
{
    if (groups_.isEmpty()) return;
    xml.writeStartElement(QStringLiteral("FIXTUREGROUP"));
    const ShowWriter out(xml);
    out("TYPE", QStringLiteral("ORV2"));
    for (const CORVFixtureGroup* group : groups_) {
        xml.writeStartElement(QStringLiteral("GROUP"));
        out("NAME", group->GetName());
        for (const CORVFixtureBeam* beam : group->GetBeams()) {
            xml.writeStartElement(QStringLiteral("FIXTURE"));
            out("NAME", beam->GetFixture()->GetName());
            out.address(beam->GetFixture()->GetAddress());
            out("INDEX", beam->GetIndex());
            xml.writeEndElement();
        }
        xml.writeEndElement();
    }
    xml.writeEndElement();
}

// --- Scenes ---

bool CORVShow::LoadScenes(const std::vector<std::string_view>& elements)
{
    struct Reading
    {
        std::string_view element;
        std::shared_ptr<CORVScene> scene;
        bool isWhole;
    };
    std::vector<Reading> readings;
    for (const std::string_view element : elements)
        readings.push_back({element, std::make_shared<CORVScene>(), false});
    QtConcurrent::blockingMap(
        readings, [this](Reading& reading) { reading.isWhole = reading.scene->ReadXml(reading.element, *this); });

    bool isWhole = true;
    for (Reading& reading : readings) {
        isWhole &= reading.isWhole;
        // The steps of a damaged scene are kept up to the damage.
        if (!reading.isWhole && reading.scene->GetNumberofStep() == 0) continue;
        appendScene(std::move(reading.scene));
    }
    return isWhole;
}

void CORVShow::SaveScenes(QXmlStreamWriter& xml, QString& text, ShowSnapshot& snapshot) const
{
    xml.writeStartElement(QStringLiteral("SCENES"));
    ShowWriter{xml}("NBSCENE", GetNumberofScene());
    for (const CORVScene* scene : scenes_) {
        scene->WriteXml(xml);
        if (scene->GetNumberofStep() > 0) {
            std::vector<CORVStep> steps;
            steps.reserve(static_cast<size_t>(scene->GetNumberofStep()));
            for (const CORVStep* step : scene->GetSteps()) {
                steps.push_back(*step);
                steps.back().GiveLevelsToFixtures(*this);
            }
            // Ends the start tag.
            xml.writeCharacters(QString());
            snapshot.Append(std::exchange(text, {}), std::move(steps));
            // The steps bypass the XML writer, so it would not indent the end tag by itself.
            xml.writeCharacters(QStringLiteral("\n        "));
        }
        xml.writeEndElement();
    }
    xml.writeEndElement();
}
