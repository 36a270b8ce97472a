/*
 * Maps the record of a text library to a fixture type with one mode, and back. Both ways take the
 * properties first and then go through the channels slot by slot, with tables that link kinds,
 * types and channel codes. Reading then needs the finished mode once more, to tie fine pan and
 * tilt channels to their coarse ones and to widen a missing beam angle to the zoom.
 */
#include "editor/formats/text/Conversion2002.h"

#include "editor/formats/text/PresetConversion2002.h"
#include "editor/model/CLibZFL.h"
#include "support/AnsiText.h"

#include <QRegularExpression>

#include <algorithm>

namespace zephora {
namespace {

using T = ChannelType;

constexpr int kHundredths = 100;
constexpr int kLastDmxValue = 255;

// One row serves both ways: reading looks for the code, writing for the type together with the
// fine flag. So a code may stand in one row only, and so may a pair of type and flag.
struct CodeRow
{
    int code;
    ChannelType type;
    bool fine = false;
};

// Only pan and tilt have codes for their fine halves. Those of other types get none: with that of the coarse half they
// would take its place.
constexpr CodeRow kCodes[] = {
    {3, T::Pan, true},     {4, T::Tilt, true}, {1, T::Pan},         {2, T::Tilt},        {5, T::Cyan},
    {6, T::Magenta},       {7, T::Yellow},     {-5, T::Red},        {-6, T::Green},      {-7, T::Blue},
    {8, T::Dimmer},        {9, T::Shutter},    {10, T::Color},      {11, T::ColorRot},   {12, T::Gobo},
    {13, T::GoboRot},      {14, T::Iris},      {15, T::Zoom},       {16, T::Frost},      {17, T::Focus},
    {18, T::Speed},        {19, T::RollerX},   {20, T::RollerY},    {21, T::GoboIndex},  {22, T::Shake},
    {23, T::GoboWheelRot}, {24, T::Prism},     {25, T::PrismRot},   {26, T::PrismIndex}, {27, T::Lamp},
    {28, T::Filter},       {29, T::Smoke},     {30, T::WhiteAmber},
};

// The format doesn't say in which colour a channel of the type WhiteAmber shines; only its name does.
struct EmitterName
{
    const char* pattern;
    ColorRef color;
};

constexpr EmitterName kEmitterNames[] = {
    {"amber", kAmber},
    {"lime", makeColorRef(190, 255, 0)},
    {"\\buv|ultra ?violet|black ?light", makeColorRef(106, 0, 255)},
};

struct ImportedKind
{
    const char* kind;
    FixtureFamily family;
    FixtureType type;
    const char* object; // with "%1" for the drawing number: only if the record names no object
};

constexpr ImportedKind kImportedKinds[] = {
    {"SCAN", FixtureFamily::Fixture, FixtureType::Scan, "S%1.x"},
    {"LYRE", FixtureFamily::Fixture, FixtureType::Head, "L%1.x1"},
    {"PANEL", FixtureFamily::Panel, FixtureType::Panel, "Panels\\Panel.x1"},
    {"OBJECT", FixtureFamily::Object, FixtureType::Other, "o%1.x"},
    {"LASER", FixtureFamily::Laser, FixtureType::Laser, "Lasers\\Laser.x"},
};
constexpr ImportedKind kOtherKind = {"", FixtureFamily::Fixture, FixtureType::Conventional, "P%1.x"};

struct ExportedKind
{
    const char* kind;
    int typeDraw; // for a fixture without drawing number
};

// In the order of FixtureType.
constexpr ExportedKind kExportedKinds[kFixtureTypeCount] = {
    {"LYRE", 202}, {"SCAN", 1},  {"UNREFERENCED", 52}, {"PANEL", 1}, {"SCAN", 1},
    {"LYRE", 202}, {"PANEL", 1}, {"PANEL", 2},         {"LASER", 1}, {"OBJECT", 1},
};

const ImportedKind& importedKind(const QString& kind)
{
    for (const ImportedKind& row : kImportedKinds)
        if (kind == row.kind) return row;
    return kOtherKind;
}

// A pattern without "%1", as for panels and lasers, wins even over an object that the record
// names. Otherwise the drawing number is padded to three digits: the kind SCAN with the number 7
// gives "S007.x".
QString importObjectFile(const CLibZFL2002& record, const QString& pattern)
{
    if (!pattern.contains("%1")) return pattern;
    if (!record.object3D.isEmpty()) return record.object3D;
    return record.typeDraw < 0 ? "Trads\\Changer.x" : pattern.arg(record.typeDraw, 3, 10, QChar('0'));
}

void importProperties(CLibZFL& fixture, const CLibZFL2002& record)
{
    const ImportedKind& kind = importedKind(record.kind);
    fixture.fixtureFamily = kind.family;
    fixture.fixtureType = kind.type;
    fixture.typeDraw = record.typeDraw;
    fixture.object3DFile = importObjectFile(record, kind.object);
    fixture.setDefaultIcon();
    // The division drops the fraction, so 50 hundredths would become 0; at least 1 degree is kept.
    // A negative value leaves the angle as it was, for fromZfl2002 to widen later.
    if (record.beamOpening >= 0) fixture.beamOpening = std::max(1, record.beamOpening / kHundredths);
    fixture.panAmplitude = record.panAmplitude / kHundredths;
    fixture.tiltAmplitude = record.tiltAmplitude / kHundredths;
    fixture.sizeX = record.sizeDrawX;
    fixture.sizeY = record.sizeDrawY;
    fixture.sizeZ = record.sizeDrawZ;
}

// Makes the presets cover 0 to 255 without gaps; nextValue is the first value that isn't covered
// yet. Presets at 0 to 9 and 20 to 255 get a filler from 10 to 19 between them, with the default
// (10 + 19) / 2 = 14.
void importPresets(CZFLChannel& channel, const zflChannel2002& slot)
{
    int nextValue = 0;
    int fillerCount = 0;
    const auto fillUpTo = [&](int lastValue) {
        if (nextValue > lastValue) return;
        CZFLPreset& filler = channel.appendPreset();
        filler.name = "Undef range " + QString::number(++fillerCount);
        filler.dmxStart = nextValue;
        filler.dmxEnd = lastValue;
        filler.dmxDefault = (nextValue + lastValue) / 2;
    };

    for (const zflPreset2002& presetSlot : slot.presets) {
        auto preset = std::make_unique<CZFLPreset>();
        fromZfl2002(*preset, presetSlot);
        fillUpTo(preset->dmxStart - 1);
        // Moves the start behind the previous preset: 50 to 200 after 0 to 100 becomes 101 to 200.
        // Once 255 is covered nextValue is 256, so a further preset is held at 255 to 255 instead
        // of leaving the DMX range.
        preset->dmxStart = std::max<int>(preset->dmxStart, std::min(nextValue, kLastDmxValue));
        preset->dmxEnd = std::max(preset->dmxEnd, preset->dmxStart);
        nextValue = preset->dmxEnd + 1;
        channel.presets.push_back(std::move(preset));
    }
    // A slot without presets stays empty instead of getting one filler for the whole range.
    if (!slot.presets.isEmpty()) fillUpTo(kLastDmxValue);
    // Numbered at the end, because the fillers take positions as well.
    for (int i = 0; i < channel.presetCount(); ++i)
        channel.presets[i]->position = i;
}

// Looks at both ends of a zoom preset, so it doesn't matter which of them is the wider. Without
// such a preset the result is 0, which widens nothing.
int widestZoom(const CZFLMode& mode)
{
    int angle = 0;
    for (const auto& channel : mode.channels)
        for (const auto& preset : channel->presets)
            if (preset->function == PresetFunction::Zoom || preset->function == PresetFunction::ZoomFix)
                angle = std::max({angle, preset->paramMin, preset->paramMax});
    return angle;
}

// The first row that fits wins, so a name with both "amber" and "lime" counts as amber. In the
// last row "uv" has to begin a word: "LED UV" fits, "Luv" doesn't.
ColorRef emitterColor(const QString& name)
{
    for (const EmitterName& row : kEmitterNames)
        if (name.contains(QRegularExpression(row.pattern, QRegularExpression::CaseInsensitiveOption))) return row.color;
    return kWhite;
}

std::unique_ptr<CZFLChannel> importChannel(const CLibZFL2002& record, int slot)
{
    auto channel = std::make_unique<CZFLChannel>();
    channel->index = slot;
    channel->name = record.channels[slot].name;
    const int code = record.channelCode(slot);
    for (const CodeRow& row : kCodes) {
        if (row.code != code) continue;
        channel->type = row.type;
        channel->lsb = row.fine;
    }
    if (channel->type == T::WhiteAmber) channel->colorMax = emitterColor(channel->name);
    if (channel->takesPresets()) importPresets(*channel, record.channels[slot]);
    return channel;
}

// Links the two halves by their slots, each holding the index of the other. The first other
// channel of the same type is taken; if there is none, the fine channel stays unpaired.
void pairFinePanTilt(CZFLMode& mode, CZFLChannel& fine)
{
    for (const auto& coarse : mode.channels) {
        if (coarse.get() == &fine || coarse->type != fine.type) continue;
        coarse->msb = true;
        coarse->index16 = fine.index;
        fine.index16 = coarse->index;
        return;
    }
}

void exportProperties(CLibZFL2002& record, const CLibZFL& fixture)
{
    // Takes 64 bits so that the product can't overflow before it is saturated: 30000000 degrees
    // give 3000000000, more than an int holds.
    const auto hundredths = [](qint64 degrees) { return saturatedInteger(degrees * kHundredths); };
    const ExportedKind& kind = kExportedKinds[int(knownOrOther(fixture.fixtureType))];
    record.kind = kind.kind;
    // Only -1 stands for a missing drawing number; other negative values become 0.
    record.typeDraw = fixture.typeDraw == -1 ? kind.typeDraw : std::max(0, fixture.typeDraw);
    record.beamOpening = hundredths(fixture.beamOpening);
    record.panAmplitude = hundredths(fixture.panAmplitude);
    record.tiltAmplitude = hundredths(fixture.tiltAmplitude);
    record.sizeDrawX = fixture.sizeX;
    record.sizeDrawY = fixture.sizeY;
    record.sizeDrawZ = fixture.sizeZ;
    record.object3D = fixture.object3DFile;
}

int channelCodeOf(const CZFLChannel& channel)
{
    for (const CodeRow& row : kCodes)
        if (row.type == channel.type && row.fine == channel.lsb) return row.code;
    return 0;
}

void exportChannel(CLibZFL2002& record, int slot, const CZFLChannel& channel, ColorExport colors)
{
    const int code = channelCodeOf(channel);
    // The number is negated along with the code for red, green and blue: a red channel in slot 2
    // is passed as code -5 with the number -3.
    record.assignChannel(code, code < 0 ? -(slot + 1) : slot + 1);
    record.channels[slot].name = channel.name;
    if (!channel.takesPresets()) return;
    for (int i = 0; i < std::min(channel.presetCount(), zflChannel2002::kMaxPresets); ++i)
        record.channels[slot].presets += toZfl2002(*channel.presets[i], colors);
}

} // namespace

void fromZfl2002(CLibZFL& fixture, const CLibZFL2002& record)
{
    fixture.resetProperties(true);
    importProperties(fixture, record);
    CZFLMode& mode = *fixture.modes.emplace_back(std::make_unique<CZFLMode>());
    for (int slot = 0; slot < record.channelCount; ++slot)
        mode.channels.push_back(importChannel(record, slot));
    // Needs all channels in place, since a fine channel can come before its coarse one.
    for (const auto& channel : mode.channels)
        if (channel->lsb) pairFinePanTilt(mode, *channel);
    // A panel, an object or a laser has no beam angle in this format, and a beam isn't narrower than its zoom.
    if (record.beamOpening < 0) fixture.beamOpening = std::max(fixture.beamOpening, widestZoom(mode));
}

std::optional<CLibZFL2002> toZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors)
{
    const CZFLMode* const mode = fixture.modeAt(modeIndex);
    CLibZFL2002 record;
    record.channelCount = mode ? mode->channelCount() : 0;
    if (record.channelCount > kMostChannels2002) return {};
    exportProperties(record, fixture);
    for (int slot = 0; slot < record.channelCount; ++slot)
        exportChannel(record, slot, *mode->channels[slot], colors);
    return record;
}

} // namespace zephora
