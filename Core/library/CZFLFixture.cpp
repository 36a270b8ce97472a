/*
 * Fills a fixture from a library file or from the copy in a show file, and writes it back with its
 * current mode alone. Both ways of reading pass the child elements to ReadPart and end in
 * CompleteBeams, which after a full read first joins beams for all modes and then hands the
 * current mode's channels to the beams. SetMode repeats only that last step. Copying and comparing
 * go through the written text, so they see nothing that WriteXml leaves out.
 */
#include "Core/library/CZFLFixture.h"

#include "Core/library/ZflAttributes.h"
#include "support/library/LibraryAttributes.h"
#include "support/library/LibraryXml.h"

#include <QFile>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

namespace {

// Beams are numbered with one byte.
constexpr size_t kMaxBeams = 256;
constexpr double kBeamScale = LibraryAttributes::kBeamScale;

// What follows the library folder. The editor program has the folder's name too, so only a whole folder counts, and of
// several the last.
QString pathInLibrary(const QString& filePath)
{
    const QString folder = QStringLiteral("/Zephora/");
    // The slashes on both sides make it a whole folder: "C:/Zephora/Zephora/Generic/Dimmer.zfl2"
    // gives "Generic/Dimmer.zfl2". A path without the folder stays as it is.
    const int found = filePath.lastIndexOf(folder);
    return found < 0 ? filePath : filePath.mid(found + folder.size());
}

bool drivesBeam(const CZFLChannel& channel, int beam)
{
    // Counts only beams that the channel names. A channel with an empty list acts on all beams but
    // gives false here. Beam numbers stay below kMaxBeams, so the cast loses nothing.
    return channel.GetBeamIndexes().contains(static_cast<quint8>(beam));
}

// Whether what the mode gives the beam are white, amber and the like, in colours that the first beam lacks.
bool isMissingEmitter(const CZFLFixtureMode& mode, int beam)
{
    QVector<QColor> first;
    QVector<QColor> own;
    for (int i = 0; i < mode.GetNbChannel(); ++i) {
        const CZFLChannel& channel = *mode.GetChannel(i);
        const bool isEmitter = channel.GetType() == CZFLChannel::MixColor;
        if (isEmitter && drivesBeam(channel, 0)) first.append(channel.GetColorMax());
        if (!drivesBeam(channel, beam)) continue;
        if (!isEmitter) return false;
        own.append(channel.GetColorMax());
    }
    // A beam that no channel of the mode names leaves `own` empty and gives true, so such a mode
    // doesn't stand in the way of joining. With white on the first beam, amber on this one gives
    // true and a second white gives false.
    return std::none_of(own.begin(), own.end(), [&first](const QColor& color) { return first.contains(color); });
}

bool drivesBeam(const CZFLFixtureMode& mode, int beam)
{
    for (int i = 0; i < mode.GetNbChannel(); ++i)
        if (drivesBeam(*mode.GetChannel(i), beam)) return true;
    return false;
}

} // namespace

CZFLFixture::CZFLFixture() = default;

CZFLFixture::CZFLFixture(const QString& filePath, bool quick) : path_(pathInLibrary(filePath))
{
    QFile file(filePath);
    // The path is known already, but there are no modes and no beams.
    if (!file.open(QIODevice::ReadOnly)) return;
    const auto read = [&](QXmlStreamReader& reader) { ReadPart(reader, ZflColorOrder::RedLow, quick); };
    // Half a mode would be patched with half its channels.
    if (!readLibraryXml(file.readAll(), read)) modes_.clear();
    CompleteBeams(quick);
}

CZFLFixture::~CZFLFixture() = default;

QString CZFLFixture::GetName(const QString& path)
{
    return path.mid(path.lastIndexOf(QLatin1Char('/')) + 1).remove(QStringLiteral(".zfl2")).toLower();
}

void CZFLFixture::ReadXml(QXmlStreamReader& reader, bool quick)
{
    const ZflReader xml(reader.attributes());
    // The attributes belong to the start element, so they are taken before the loop moves the
    // reader on to the children.
    xml("ZFLNAME", path_);
    xml("TAPDKSHORTCUT_PANTILT", panTiltShortcut_);
    xml("TAPDKSHORTCUT_TRICHRO", colorShortcut_);
    while (reader.readNextStartElement())
        ReadPart(reader, ZflColorOrder::RedHigh, quick);
    CompleteBeams(quick);
}

void CZFLFixture::ReadPart(QXmlStreamReader& reader, ZflColorOrder order, bool quick)
{
    if (reader.name() == QLatin1String("ZFLPROPERTIES"))
        ReadProperties(reader, order);
    else if (reader.name() == QLatin1String("ZFLMODES"))
        ReadModes(reader, quick);
    else
        reader.skipCurrentElement();
}

void CZFLFixture::CompleteBeams(bool quick)
{
    if (beams_.empty()) beams_.emplace_back();
    if (quick) return;
    // Has to come before BuildBeams, because it removes beams and renumbers those that the
    // channels name. A quick read has no channel data to judge by.
    JoinEmitters();
    BuildBeams();
}

void CZFLFixture::ReadProperties(QXmlStreamReader& reader, ZflColorOrder order)
{
    LibraryAttributes::properties(ZflReader(reader.attributes(), order), properties_);
    readChildren(reader, "ZFLBEAMS", [&] {
        readChildren(reader, "ZFLBEAM", [&] {
            const ZflReader beam(reader.attributes());
            // Further beams are passed over, since a channel couldn't name them with its one-byte
            // numbers.
            if (beams_.size() < kMaxBeams)
                beams_.emplace_back(QPointF(beam.real("ZFLBEAMPOSX"), beam.real("ZFLBEAMPOSY")) / kBeamScale);
            reader.skipCurrentElement();
        });
    });
}

void CZFLFixture::ReadModes(QXmlStreamReader& reader, bool quick)
{
    readChildren(reader, "ZFLMODE", [&] {
        auto mode = std::make_unique<CZFLFixtureMode>();
        mode->ReadXml(reader, quick);
        // Without a number the mode gets its place counted from 1: the third one finds two in the
        // list and becomes 3.
        if (mode->GetNumber() < 0) mode->SetNumber(GetNbMode() + 1);
        modes_.push_back(std::move(mode));
    });
}

void CZFLFixture::WriteXml(QXmlStreamWriter& writer) const
{
    const ZflWriter xml(writer);
    writer.writeStartElement(QStringLiteral("ZFLLIBRARY"));
    xml("ZFLNAME", path_);
    xml("TAPDKSHORTCUT_PANTILT", panTiltShortcut_);
    xml("TAPDKSHORTCUT_TRICHRO", colorShortcut_);
    WriteProperties(writer);
    WriteModes(writer);
    writer.writeEndElement();
}

void CZFLFixture::WriteProperties(QXmlStreamWriter& writer) const
{
    const ZflWriter xml(writer, ZflColorOrder::RedHigh);
    writer.writeStartElement(QStringLiteral("ZFLPROPERTIES"));
    LibraryAttributes::properties(xml, properties_);
    // A single beam is implied: the reader puts it in the middle.
    if (beams_.size() > 1) {
        writer.writeStartElement(QStringLiteral("ZFLBEAMS"));
        xml("ZFLNBBEAM", GetNbBeam());
        for (const CZFLBeam& beam : beams_) {
            writer.writeStartElement(QStringLiteral("ZFLBEAM"));
            xml("ZFLBEAMPOSX", qRound(beam.GetPosition().x() * kBeamScale));
            xml("ZFLBEAMPOSY", qRound(beam.GetPosition().y() * kBeamScale));
            writer.writeEndElement();
        }
        writer.writeEndElement();
    }
    writer.writeEndElement();
}

void CZFLFixture::WriteModes(QXmlStreamWriter& writer) const
{
    const CZFLFixtureMode* mode = GetMode();
    writer.writeStartElement(QStringLiteral("ZFLMODES"));
    // Without a current mode the element is still written, with a count of 0 and no children.
    ZflWriter{writer}("ZFLNBMODE", mode ? 1 : 0);
    if (mode) mode->WriteXml(writer);
    writer.writeEndElement();
}

void CZFLFixture::SetMode(int mode)
{
    currentMode_ = mode;
    // For a place outside the list GetMode() gives null, and the beams stay as they were built
    // before.
    BuildBeams();
}

CZFLFixtureMode* CZFLFixture::GetMode(int mode) const
{
    // The current mode is checked against the list too, as it is 0 even in a fixture without
    // modes.
    const int place = mode < 0 ? currentMode_ : mode;
    return place >= 0 && place < GetNbMode() ? modes_[size_t(place)].get() : nullptr;
}

int CZFLFixture::GetNbChannel(int mode) const
{
    const CZFLFixtureMode* found = GetMode(mode);
    return found ? found->GetNbChannel() : 0;
}

CZFLChannel* CZFLFixture::GetChannel(int i, int mode) const
{
    const CZFLFixtureMode* found = GetMode(mode);
    return found ? found->GetChannel(i) : nullptr;
}

bool CZFLFixture::ModeHasChannel(const CZFLChannel* channel, int mode) const
{
    const CZFLFixtureMode* found = GetMode(mode);
    return found && found->HasChannel(channel);
}

bool CZFLFixture::IsSame(const CZFLFixture& other) const
{
    const CZFLFixtureMode* mode = GetMode();
    const CZFLFixtureMode* otherMode = other.GetMode();
    return path_ == other.path_ && mode && otherMode && mode->GetNumber() == otherMode->GetNumber();
}

bool CZFLFixture::HasSameContent(const CZFLFixture& other) const
{
    // Spares the costly comparison of texts when path or channel count differ already.
    if (path_ != other.path_ || GetNbChannel() != other.GetNbChannel()) return false;
    const auto contentOf = [](const CZFLFixture& fixture) {
        // Works on a copy, so that the fixture keeps its commands and its mode number. The number
        // is levelled because equal modes may be numbered differently.
        const std::unique_ptr<CZFLFixture> copy = fixture.CopyForShow();
        copy->ForgetCommands();
        if (CZFLFixtureMode* mode = copy->GetMode()) mode->SetNumber(0);
        return copy->GetInlineText();
    };
    return contentOf(*this) == contentOf(other);
}

std::unique_ptr<CZFLFixture> CZFLFixture::CopyForShow() const
{
    QXmlStreamReader reader(GetInlineText());
    // Goes to <ZFLLIBRARY>, where ReadXml has to start. The only mode written ends up at place 0,
    // which is the current one in a new fixture.
    reader.readNextStartElement();
    auto copy = std::make_unique<CZFLFixture>();
    copy->ReadXml(reader);
    return copy;
}

QString CZFLFixture::GetInlineText() const
{
    QString text;
    QXmlStreamWriter writer(&text);
    WriteXml(writer);
    return text;
}

void CZFLFixture::ForgetCommands()
{
    panTiltShortcut_.clear();
    colorShortcut_.clear();
    // Reaches the current mode only, which is all that a copy for the show has.
    for (int i = 0; i < GetNbChannel(); ++i)
        for (int preset = 0; preset < GetChannel(i)->GetNbPreset(); ++preset)
            GetChannel(i)->GetPreset(preset)->shortcut.clear();
}

// White, amber and UV shine through one lens, but many library files give each a beam. So a beam that has nothing but
// such a colour, which the first one lacks, is part of that.
void CZFLFixture::JoinEmitters()
{
    // Goes from the last beam down, so that removing one shifts only beams that were looked at
    // already.
    for (int beam = GetNbBeam() - 1; beam > 0; --beam) {
        const auto isUsed = [beam](const auto& mode) { return drivesBeam(*mode, beam); };
        const auto isEmitter = [beam](const auto& mode) { return isMissingEmitter(*mode, beam); };
        // Keeps a beam that no mode names; the next test alone would be true for it, and for every
        // beam of a fixture without modes.
        if (std::none_of(modes_.begin(), modes_.end(), isUsed)) continue;
        if (!std::all_of(modes_.begin(), modes_.end(), isEmitter)) continue;
        beams_.erase(beams_.begin() + beam);
        // The beams are shared by all modes, so the numbers have to move in each of them, not just
        // in the current one.
        for (const auto& mode : modes_)
            for (int i = 0; i < mode->GetNbChannel(); ++i)
                mode->GetChannel(i)->JoinFirstBeam(beam);
    }
}

void CZFLFixture::BuildBeams()
{
    const CZFLFixtureMode* mode = GetMode();
    if (!mode) return;

    // After a change of mode the beams would otherwise keep channels of the former one.
    for (CZFLBeam& beam : beams_)
        beam.ClearChannels();
    for (int i = 0; i < mode->GetNbChannel(); ++i) {
        CZFLChannel& channel = *mode->GetChannel(i);
        channel.Link(*mode);
        // Comes before the list is looked at, since an empty list means all beams.
        channel.DropBeamsFrom(GetNbBeam());
        if (channel.GetBeamIndexes().isEmpty()) {
            for (CZFLBeam& beam : beams_)
                beam.AddChannel(&channel);
        } else {
            // A channel that names nothing but missing beams keeps them. With two beams, one that
            // names only beam 5 is added to none.
            for (const quint8 index : channel.GetBeamIndexes())
                if (index < GetNbBeam()) beams_[index].AddChannel(&channel);
        }
    }
    // Waits until all channels of the mode are linked and handed out, so that each beam is built
    // from its full set.
    for (CZFLBeam& beam : beams_)
        beam.Build();
}
