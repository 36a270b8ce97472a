// A channel while its mode is being edited: the model's values and what the channel strip adds to them. Its presets
// are CPreset objects, and the holder of its second group is a CChannel.
#pragma once

#include "editor/model/CPreset.h"
#include "editor/model/CZFLChannel.h"
#include "editor/model/ChannelErrorType.h"

#include <array>

namespace zephora {

// A colour for one group of alike presets.
struct PresetColor
{
    ColorRef color = 0;
    bool used = false;
};

class CChannel : public CZFLChannel
{
public:
    CChannel();
    // Deep copies. They keep the indexes but have no links, since those belong to the source's mode.
    explicit CChannel(const CZFLChannel& source);
    CChannel(const CChannel& source) : CChannel(static_cast<const CZFLChannel&>(source)) {}
    ~CChannel() override;

    CPreset& preset(int i) const { return static_cast<CPreset&>(*presets[i]); }
    CPreset& appendPreset() override;
    // The holder of the second preset group, or null.
    CChannel* secondGroup() const { return static_cast<CChannel*>(secondPresets.get()); }

    // Forgets what the preset editor has noted for the channel, and colours the preset groups anew.
    void resetEditorState();

    bool isPositionGroup() const { return isPositionType(type); }
    bool isColorGroup() const { return isColorMixType(type); }
    bool needsTarget() const { return zephora::needsTarget(type); }
    bool isBeamType() const { return zephora::isBeamType(type); }
    // "X / Y", "RGB", "CMY" or "CM"; empty for a channel of neither group.
    QString groupLabel() const;

    // Takes the first free palette colour; 0 when all are in use.
    ColorRef nextPaletteColor();
    // Gives each group of presets with one `id` a palette colour, unless it has one.
    void assignPresetColors();

    void addError(ChannelErrorType error);
    void removeError(ChannelErrorType error) { errors.removeOne(error); }
    bool hasErrors() const { return !errors.isEmpty(); }
    // The check results as a text for the user, each with a recommendation.
    QString checkPresets() const;

    int lastSpan = -1;                // end minus start of the preset that was resized last
    bool hadSharedRanges = false;     // hasSharedRanges before a preset was last added or removed
    bool hasGivenBeams = false;       // `beams` follows from the other channels; see ChannelBeams.h
    bool stripScrolled = false;       // the preset editor shows its scroll bar
    QVector<ChannelErrorType> errors; // of the last check, each at most once
    std::array<PresetColor, 13> palette;
};

} // namespace zephora
