/*
 * Builds editable channels, empty or as deep copies of model channels, and colours their preset
 * groups. Both constructors run the same reset, which frees the palette before colours are handed
 * out again. A copied second group goes through the same copy constructor, so it is a CChannel
 * with a palette of its own.
 */
#include "editor/model/CChannel.h"

#include "editor/model/CheckReport.h"
#include "editor/model/CopiedObjects.h"

namespace zephora {
namespace {

// Needs as many entries as CChannel::palette, which is filled from it by index. None may be 0,
// which stands for no colour.
constexpr ColorRef kPalette[] = {
    makeColorRef(149, 147, 177), makeColorRef(51, 153, 254), makeColorRef(51, 152, 152), makeColorRef(51, 152, 51),
    makeColorRef(153, 203, 51),  makeColorRef(254, 254, 51), makeColorRef(254, 203, 51), makeColorRef(254, 153, 51),
    makeColorRef(251, 51, 1),    makeColorRef(252, 51, 101), makeColorRef(151, 2, 100),  makeColorRef(51, 0, 101),
    makeColorRef(52, 51, 151),
};

} // namespace

CChannel::CChannel()
{
    resetEditorState();
}

CChannel::CChannel(const CZFLChannel& source)
{
    copyValues(source);
    // copyValues has brought the source's links along, and they point into the source's mode.
    partner16 = nullptr;
    masterChannel = nullptr;
    for (const auto& preset : source.presets)
        presets.push_back(std::make_unique<CPreset>(*preset));
    resetEditorState();
    if (twoPresets && source.secondPresets) secondPresets = std::make_unique<CChannel>(*source.secondPresets);
}

CChannel::~CChannel()
{
    // Otherwise copiedObjects would keep a pointer to a deleted channel.
    if (copiedObjects().copiedChannel == this) copiedObjects().copiedChannel = nullptr;
}

CPreset& CChannel::appendPreset()
{
    return static_cast<CPreset&>(*presets.emplace_back(std::make_unique<CPreset>()));
}

void CChannel::resetEditorState()
{
    lastSpan = -1;
    hadSharedRanges = false;
    stripScrolled = false;
    for (size_t i = 0; i < palette.size(); ++i)
        palette[i] = {kPalette[i], false};
    // assignPresetColors skips presets that have a colour, so all must be back at 0 first.
    for (int i = 0; i < presetCount(); ++i)
        preset(i).paletteColor = 0;
    assignPresetColors();
}

QString CChannel::groupLabel() const
{
    if (isPositionGroup()) return "X / Y";
    if (!isColorGroup()) return {};
    if (type <= ChannelType::Blue) return "RGB";
    return type <= ChannelType::Yellow ? "CMY" : "CM";
}

ColorRef CChannel::nextPaletteColor()
{
    for (PresetColor& entry : palette) {
        if (entry.used) continue;
        entry.used = true;
        return entry.color;
    }
    return 0;
}

void CChannel::assignPresetColors()
{
    for (int first = 0; first < presetCount(); ++first) {
        if (preset(first).id.isEmpty() || preset(first).paletteColor != 0) continue;
        const ColorRef color = nextPaletteColor();
        // After a reset, ids GRP0, GRP1, GRP0 give the first palette entry to presets 0 and 2 and
        // the second to preset 1.
        for (int i = first; i < presetCount(); ++i)
            if (preset(i).id == preset(first).id) preset(i).paletteColor = color;
    }
}

void CChannel::addError(ChannelErrorType error)
{
    // removeError takes out a single entry, so a duplicate would outlive it.
    if (!errors.contains(error)) errors += error;
}

QString CChannel::checkPresets() const
{
    return checkReport(type, errors);
}

} // namespace zephora
