#include "Core/library/CZFLFixture.h"

#include "Core/library/ZflAttributes.h"
#include "support/ARACrypt.h"

#include <QFile>
#include <QMutex>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

namespace {

// Beams are numbered with one byte.
constexpr size_t kMaxBeams = 256;
// Files hold positions in hundredths.
constexpr double kPositionScale = 100;

// The attributes of <ZFLPROPERTIES>, the same for both directions.
template <typename Properties, typename Archive>
void exchange(Properties& properties, Archive& xml)
{
    xml("ZFLFIXTFAMILY", properties.family);
    xml("ZFLFIXTTYPE", properties.type);
    xml("ZFLSIZEX", properties.width);
    xml("ZFLSIZEY", properties.height);
    xml("ZFLSIZEZ", properties.depth);
    xml("ZFLWEIGHT", properties.weight);
    xml("ZFLBEAMOPENING", properties.beamOpening);
    xml("ZFLBEAMOPENING2", properties.beamOpening2);
    xml("ZFLAMPLIPAN", properties.panAmplitude);
    xml("ZFLAMPLITILT", properties.tiltAmplitude);
    xml("ZFLTIMEPAN", properties.panTime);
    xml("ZFLTIMETILT", properties.tiltTime);
    xml("ZFLPANCENTER", properties.panCenter);
    xml("ZFLTILTCENTER", properties.tiltCenter);
    xml("ZFLLAMPPOWER", properties.lampPower);
    xml("ZFLLAMPLIFE", properties.lampLife);
    xml("ZFLLAMPTEMP", properties.lampTemperature);
    xml("ZFLLAMPTYPE", properties.lampType);
    xml("ZFLLAMPREF", properties.lampReference);
    xml("ZFLBEAMTYPE", properties.beamType);
    xml("ZFLICON", properties.icon);
    xml("ZFL3DOBJECTFILE", properties.object3D);
    xml("ZFLCOLOR", properties.color);
    xml("ZFLRDMMANUFACTURERNAME", properties.rdmManufacturerName);
    xml("ZFLRDMMANUFACTURERID", properties.rdmManufacturerId);
    xml("ZFLRDMFIXTURENAME", properties.rdmFixtureName);
    xml("ZFLRDMFIXTUREID", properties.rdmFixtureId);
    xml("ZFLTYPEDRAW", properties.drawingType);
}

// Unscrambles library files with one key. Lists read thousands of them, so the key stream is made once for all.
class LibraryKey
{
public:
    explicit LibraryKey(const QString& text) : text_(text) {}

    // Empty for a file of the other key: what comes out of it doesn't even begin like XML.
    QByteArray unscramble(const QByteArray& content)
    {
        const QByteArray stream = keyStream(content.size());
        QByteArray xml(content.size(), Qt::Uninitialized);
        // As ARACrypt does it: a byte that would become 0 stays.
        const auto apply = [](char byte, char key) { return static_cast<char>(byte == key ? byte : byte ^ key); };
        std::transform(content.begin(), content.end(), stream.begin(), xml.begin(), apply);
        return xml.trimmed().startsWith('<') ? xml : QByteArray();
    }

private:
    QByteArray keyStream(int length)
    {
        QMutexLocker lock(&mutex_);
        if (stream_.size() < length) {
            // Zero bytes come out of the scrambler as the key stream itself.
            stream_ = QByteArray(std::max(length, 2 * stream_.size()), '\0');
            ARACrypt().ApplyKeyStream(text_, stream_);
        }
        return stream_;
    }

    QMutex mutex_;
    const QString text_;
    QByteArray stream_;
};

// What follows the library folder. The editor program has the folder's name too, so only a whole folder counts, and of
// several the last.
QString pathInLibrary(const QString& filePath)
{
    const QString folder = QStringLiteral("/Zephora/");
    const int found = filePath.lastIndexOf(folder);
    return found < 0 ? filePath : filePath.mid(found + folder.size());
}

bool drivesBeam(const CZFLChannel& channel, int beam)
{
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

CZFLFixture::CZFLFixture(const QString& filePath, bool quick)
{
    static LibraryKey keys[] = {LibraryKey(ARACrypt::showFileKey()), LibraryKey(ARACrypt::legacyKey())};
    QFile file(filePath);
    if (file.open(QIODevice::ReadOnly)) {
        const QByteArray content = file.readAll();
        for (LibraryKey& key : keys)
            if (ReadFile(key.unscramble(content), quick)) break;
    }
    path_ = pathInLibrary(filePath);
}

CZFLFixture::~CZFLFixture() = default;

QString CZFLFixture::GetName(const QString& path)
{
    return path.mid(path.lastIndexOf(QLatin1Char('/')) + 1).remove(QStringLiteral(".zfl2")).toLower();
}

// False for what is no XML, as everything is that the wrong key unscrambles.
bool CZFLFixture::ReadFile(const QByteArray& xml, bool quick)
{
    // One byte is one character, whatever encoding the text may claim.
    QXmlStreamReader reader(QString::fromLatin1(xml));
    if (!reader.readNextStartElement()) return false;
    while (reader.name() != QLatin1String("ZFLLIBRARY") && reader.readNextStartElement()) {
    }
    ReadLibrary(reader, ZflColorOrder::RedLow, quick);
    return true;
}

void CZFLFixture::ReadXml(QXmlStreamReader& reader, bool quick)
{
    const ZflReader xml(reader.attributes());
    xml("ZFLNAME", path_);
    xml("TAPDKSHORTCUT_PANTILT", panTiltShortcut_);
    xml("TAPDKSHORTCUT_TRICHRO", colorShortcut_);
    ReadLibrary(reader, ZflColorOrder::RedHigh, quick);
}

void CZFLFixture::ReadLibrary(QXmlStreamReader& reader, ZflColorOrder order, bool quick)
{
    while (reader.readNextStartElement()) {
        if (reader.name() == QLatin1String("ZFLPROPERTIES"))
            ReadProperties(reader, order);
        else if (reader.name() == QLatin1String("ZFLMODES"))
            ReadModes(reader, quick);
        else
            reader.skipCurrentElement();
    }
    if (beams_.empty()) beams_.emplace_back();
    if (quick) return;
    JoinEmitters();
    BuildBeams();
}

void CZFLFixture::ReadProperties(QXmlStreamReader& reader, ZflColorOrder order)
{
    const ZflReader xml(reader.attributes(), order);
    exchange(properties_, xml);

    while (reader.readNextStartElement()) {
        if (reader.name() != QLatin1String("ZFLBEAMS")) {
            reader.skipCurrentElement();
            continue;
        }
        while (reader.readNextStartElement()) {
            const ZflReader beam(reader.attributes());
            if (beams_.size() < kMaxBeams)
                beams_.emplace_back(QPointF(beam.real("ZFLBEAMPOSX"), beam.real("ZFLBEAMPOSY")) / kPositionScale);
            reader.skipCurrentElement();
        }
    }
}

void CZFLFixture::ReadModes(QXmlStreamReader& reader, bool quick)
{
    while (reader.readNextStartElement()) {
        if (reader.name() != QLatin1String("ZFLMODE")) {
            reader.skipCurrentElement();
            continue;
        }
        auto mode = std::make_unique<CZFLFixtureMode>();
        mode->ReadXml(reader, quick);
        if (mode->GetNumber() < 0) mode->SetNumber(GetNbMode() + 1);
        modes_.push_back(std::move(mode));
    }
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
    exchange(properties_, xml);
    // A single beam is implied: the reader puts it in the middle.
    if (beams_.size() > 1) {
        writer.writeStartElement(QStringLiteral("ZFLBEAMS"));
        xml("ZFLNBBEAM", GetNbBeam());
        for (const CZFLBeam& beam : beams_) {
            writer.writeStartElement(QStringLiteral("ZFLBEAM"));
            xml("ZFLBEAMPOSX", qRound(beam.GetPosition().x() * kPositionScale));
            xml("ZFLBEAMPOSY", qRound(beam.GetPosition().y() * kPositionScale));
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
    ZflWriter{writer}("ZFLNBMODE", mode ? 1 : 0);
    if (mode) mode->WriteXml(writer);
    writer.writeEndElement();
}

void CZFLFixture::SetMode(int mode)
{
    currentMode_ = mode;
    BuildBeams();
}

CZFLFixtureMode* CZFLFixture::GetMode(int mode) const
{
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

// White, amber and UV shine through one lens, but many library files give each a beam. So a beam that has nothing but
// such a colour, which the first one lacks, is part of that.
void CZFLFixture::JoinEmitters()
{
    for (int beam = GetNbBeam() - 1; beam > 0; --beam) {
        const auto isUsed = [beam](const auto& mode) { return drivesBeam(*mode, beam); };
        const auto isEmitter = [beam](const auto& mode) { return isMissingEmitter(*mode, beam); };
        if (std::none_of(modes_.begin(), modes_.end(), isUsed)) continue;
        if (!std::all_of(modes_.begin(), modes_.end(), isEmitter)) continue;
        beams_.erase(beams_.begin() + beam);
        for (const auto& mode : modes_)
            for (int i = 0; i < mode->GetNbChannel(); ++i)
                mode->GetChannel(i)->JoinFirstBeam(beam);
    }
}

void CZFLFixture::BuildBeams()
{
    const CZFLFixtureMode* mode = GetMode();
    if (!mode) return;

    for (CZFLBeam& beam : beams_)
        beam.ClearChannels();
    for (int i = 0; i < mode->GetNbChannel(); ++i) {
        CZFLChannel& channel = *mode->GetChannel(i);
        channel.Link(*mode);
        channel.DropBeamsFrom(GetNbBeam());
        if (channel.GetBeamIndexes().isEmpty()) {
            for (CZFLBeam& beam : beams_)
                beam.AddChannel(&channel);
        } else {
            for (const quint8 index : channel.GetBeamIndexes())
                if (index < GetNbBeam()) beams_[index].AddChannel(&channel);
        }
    }
    for (CZFLBeam& beam : beams_)
        beam.Build();
}
