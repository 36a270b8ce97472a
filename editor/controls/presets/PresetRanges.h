// How the presets of a channel share its 256 DMX values: inserting, removing and exchanging presets, and moving the
// boundary between two of them. Plain calculations; presets that are inserted get unique names. A default value follows
// its range, unless the user has set it: then it stays, and comes back as soon as the range holds it again.
#pragma once

#include "editor/model/CChannel.h"

namespace zephora {

using NewPresets = std::vector<std::unique_ptr<CPreset>>;

// In the functions below, new presets go behind the preset at index `after`. They take their values from the start of
// the next preset's range, or from the end of the last preset's.

// Whether `count` new presets would get two values each. An `after` that is no index means the last preset.
bool hasRoomFor(const CChannel& channel, int after, int count);
// Needs hasRoomFor. On an empty channel the presets share all values, and each is flagged as default.
void insertPresets(CChannel& channel, int after, NewPresets presets);
// Whether nobody has sized a range: all are equal, or were so before presets came and went.
bool hasSharedRanges(const CChannel& channel);
// Gives all presets equal ranges. Returns false, and changes nothing, if they would get less than two values each.
bool shareRangesEqually(CChannel& channel);

// Inserts a copy of `source`, which takes half of its neighbour's range. Returns null if that range is too small.
CPreset* insertPresetCopy(CChannel& channel, int after, const CPreset& source);

// Its values return to where new presets take theirs from: to the next preset, or from the last one to the previous.
void removePreset(CChannel& channel, int index);
// Two presets trade places; the ranges stay where they are, and so do default values that the user has set. A dimmer
// that opened at the end of its range goes on doing so.
void swapPresetSlots(CChannel& channel, int first, int second);

// The ranges and default values of a channel at one moment, to take a drag back.
class SavedRanges
{
public:
    SavedRanges() = default;
    explicit SavedRanges(const CChannel& channel);
    void restore(CChannel& channel) const;

private:
    struct Range
    {
        quint8 start, end, value;
        int own, ranged;
    };
    QVector<Range> ranges_;
    int lastSpan_ = -1;
};

// Lets the preset at `upper` end at `end` and the next one start behind it.
void moveBoundary(CChannel& channel, int upper, int end);

struct ValueRange
{
    int lowest;
    int highest;

    bool contains(int value) const { return value >= lowest && value <= highest; }
};

// What a user can type. The first preset has no start to choose, and the last one no end.
ValueRange possibleDefaults(const CPreset& preset);
ValueRange possibleStarts(const CChannel& channel, int index);
ValueRange possibleEnds(const CChannel& channel, int index);

// Values typed by the user. One that is out of range is ignored. A default value is kept where it still makes sense.
void setTypedDefault(CPreset& preset, int value);
void setTypedStart(CChannel& channel, int index, int value);
void setTypedEnd(CChannel& channel, int index, int value);

} // namespace zephora
