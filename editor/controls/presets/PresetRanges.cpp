/*
 * Divides the 256 DMX values among a channel's presets and keeps the default values in step.
 * Inserting picks a donor preset, computes equal shares of its range, shrinks it and places the
 * new presets in the values that became free; removing extends a neighbour instead. Range changes
 * mostly go through setRange(), which remembers a default value set by the user while the range
 * can't hold it. The channel's `lastSpan` carries the size last chosen by hand to later
 * insertions, and `hadSharedRanges` records, before presets come or go, whether the ranges still
 * counted as equal.
 */
#include "editor/controls/presets/PresetRanges.h"

#include "editor/controls/presets/PresetEditing.h"

namespace zephora {
namespace {

constexpr int kValueCount = 256;

// End minus start: one less than the number of values.
int spanOf(const CPreset& preset)
{
    return preset.dmxEnd - preset.dmxStart;
}

void placeRange(CPreset& preset, int start, int end)
{
    preset.dmxStart = start;
    preset.dmxEnd = end;
    // Has to come last, since the usual default follows from the new range.
    preset.resetDefaultValue();
}

// The default value that the user has set, even if the range doesn't hold it now; -1 if it just follows the range.
int ownDefaultOf(const CPreset& preset)
{
    // An unchanged `rangedDefault` means that nobody has touched the value since keepOwnDefault(),
    // so the remembered one still counts. Say the user sets 100 in 0 to 127 and the end is dragged
    // to 60: the default follows the range, and 100 is remembered. Once the end is back at 127,
    // 100 is restored.
    if (preset.dmxDefault == preset.rangedDefault) return preset.ownDefault;
    return preset.hasUsualDefaultValue() ? -1 : preset.dmxDefault;
}

// Call this when the range has changed and the preset has the default value that follows from it.
void keepOwnDefault(CPreset& preset, int own)
{
    // The -1 for "none" lies in no range, so the value that follows from the range then stays.
    if (possibleDefaults(preset).contains(own)) preset.dmxDefault = own;
    preset.ownDefault = own;
    preset.rangedDefault = preset.dmxDefault;
}

void setRange(CPreset& preset, int start, int end)
{
    // Read before placeRange() overwrites the default value it is derived from.
    const int own = ownDefaultOf(preset);
    placeRange(preset, start, end);
    keepOwnDefault(preset, own);
}

// More values don't change what is sent, except that a dimmer goes on opening at the end of its range.
void extendRange(CPreset& preset, int start, int end)
{
    const int former = preset.dmxDefault;
    const int own = ownDefaultOf(preset);
    const bool wasOpen = preset.opensAtEnd() && former == preset.dmxEnd;
    placeRange(preset, start, end);
    // The former value is put back first. A remembered value of the user that fits again then
    // replaces it in keepOwnDefault().
    if (!wasOpen && possibleDefaults(preset).contains(former)) preset.dmxDefault = former;
    keepOwnDefault(preset, own);
}

void place(CChannel& channel, int index, std::unique_ptr<CPreset> preset, int start, int end)
{
    placeRange(*preset, start, end);
    makeNameUnique(channel, *preset);
    channel.presets.insert(channel.presets.begin() + index, std::move(preset));
}

// `values` shared among `parts` ranges: each has `span`, and `remainder` of them have one value more.
struct Share
{
    // 256 values in 3 parts give a span of 84 and a remainder of 1, hence 0 to 85, 86 to 170 and
    // 171 to 255. `parts` must not be zero.
    Share(int values, int parts) : span(values / parts - 1), remainder(values % parts) {}

    bool isEnough() const { return span >= 1; }
    // Each call uses up one of the remainder, so the first ranges asked for are the longer ones. A
    // copy of the share counts on by itself.
    int nextSpan() { return remainder-- > 0 ? span + 1 : span; }

    int span;
    int remainder;
};

bool isBeforeLast(const CChannel& channel, int after)
{
    return after >= 0 && after < channel.presetCount() - 1;
}

// The index of the preset that gives up values.
int donorIndex(const CChannel& channel, int after)
{
    // On an empty channel this is -1, which must not be used as an index.
    return isBeforeLast(channel, after) ? after + 1 : channel.presetCount() - 1;
}

Share shareFor(const CChannel& channel, int after, int count)
{
    if (channel.presets.empty()) return {kValueCount, count};
    // One part more than there are new presets, because the donor keeps one.
    return {spanOf(channel.preset(donorIndex(channel, after))) + 1, count + 1};
}

// Who has sized one range by hand usually wants more of that size.
bool prefersLastSpan(const CChannel& channel, int availableSpan)
{
    // A hand-made size is used only if it is no larger than the equal share, so the donor can't
    // run out of values.
    return channel.lastSpan >= 0 && channel.lastSpan <= availableSpan;
}

void append(CChannel& channel, int start, Share share, NewPresets presets)
{
    for (auto& preset : presets) {
        const int end = start + share.nextSpan();
        place(channel, channel.presetCount(), std::move(preset), start, end);
        start = end + 1;
    }
}

void insertBefore(CChannel& channel, int index, Share share, NewPresets presets)
{
    CPreset& donor = channel.preset(index);
    const int count = int(presets.size());
    // With a donor of 100 to 199, two new presets and a `lastSpan` of 9, 20 values are taken: the
    // donor starts at 120, and the new ones get 100 to 109 and 110 to 119. Without a `lastSpan`
    // there are three shares of 33 with one value over. The donor asks first and keeps 166 to 199,
    // and the others get 100 to 132 and 133 to 165.
    if (prefersLastSpan(channel, share.span)) {
        const int taken = (channel.lastSpan + 1) * count;
        share = {taken, count};
        setRange(donor, donor.dmxStart + taken, donor.dmxEnd);
    } else {
        setRange(donor, donor.dmxEnd - share.nextSpan(), donor.dmxEnd);
    }
    int end = donor.dmxStart - 1;
    // Filled from the back. Each preset goes in at the same index and pushes the later ones down,
    // so their order is kept.
    for (int i = count - 1; i >= 0; --i) {
        const int start = end - share.nextSpan();
        place(channel, index, std::move(presets[i]), start, end);
        end = start - 1;
    }
}

void insertAfter(CChannel& channel, CPreset& last, Share share, NewPresets presets)
{
    // The last preset takes the plain span, which leaves the whole remainder to the new ones. Two
    // presets behind one of 0 to 255 give 0 to 84, 85 to 170 and 171 to 255.
    setRange(last, last.dmxStart, last.dmxStart + share.span);
    append(channel, last.dmxEnd + 1, share, std::move(presets));
}

void pasteBefore(CChannel& channel, int index, int half, std::unique_ptr<CPreset> copy)
{
    CPreset& donor = channel.preset(index);
    // Noted before setRange() moves the donor's start. A donor of 100 to 199 has a half of 49, so
    // the copy gets 100 to 149 and the donor keeps 150 to 199.
    const int start = donor.dmxStart;
    const int end = start + (prefersLastSpan(channel, half) ? channel.lastSpan : half);
    setRange(donor, end + 1, donor.dmxEnd);
    place(channel, index, std::move(copy), start, end);
}

void pasteAfter(CChannel& channel, CPreset& last, int half, std::unique_ptr<CPreset> copy)
{
    // Noted before the last preset is shortened, since the copy takes over its end.
    const int end = last.dmxEnd;
    setRange(last, last.dmxStart, last.dmxStart + half);
    place(channel, channel.presetCount(), std::move(copy), last.dmxEnd + 1, end);
}

// A default value that was in the middle of the old range, or is outside the new one, becomes `newMiddle`. That of a
// dimmer follows the end, as when the boundary is dragged.
void setTypedRange(CPreset& preset, int start, int end, int newMiddle)
{
    if (preset.opensAtEnd()) return setRange(preset, start, end);
    // This default bypasses resetDefaultValue(), but a value that the user has set still replaces
    // it below if it fits.
    const int own = ownDefaultOf(preset);
    preset.dmxStart = start;
    preset.dmxEnd = end;
    preset.dmxDefault = qBound(start, newMiddle, end);
    keepOwnDefault(preset, own);
}

void splitTyped(CPreset& upper, CPreset& lower, int upperEnd, int typed)
{
    // Both middles are reckoned from the typed number. If 100 is typed as the start of the lower
    // of 0 to 127 and 128 to 255, the upper becomes 0 to 99 with 50, and the lower 100 to 255 with
    // (255 + 100) / 2 = 177.
    setTypedRange(upper, upper.dmxStart, upperEnd, (upper.dmxStart + typed) / 2);
    setTypedRange(lower, upperEnd + 1, lower.dmxEnd, (lower.dmxEnd + typed) / 2);
}

} // namespace

bool hasRoomFor(const CChannel& channel, int after, int count)
{
    // The count is tested first, since shareFor() may divide by it.
    return count > 0 && shareFor(channel, after, count).isEnough();
}

void insertPresets(CChannel& channel, int after, NewPresets presets)
{
    // Has to be found out before the insertion, which splits just one range and so leaves unequal
    // ones.
    channel.hadSharedRanges = hasSharedRanges(channel);
    const Share share = shareFor(channel, after, int(presets.size()));
    const int donor = donorIndex(channel, after);
    if (channel.presets.empty()) {
        for (const auto& preset : presets)
            preset->isDefault = true;
        append(channel, 0, share, std::move(presets));
    } else if (isBeforeLast(channel, after)) {
        insertBefore(channel, donor, share, std::move(presets));
    } else {
        insertAfter(channel, channel.preset(donor), share, std::move(presets));
    }
}

bool hasSharedRanges(const CChannel& channel)
{
    // Ranges that became unequal through inserting or removing still count as shared, until a size
    // chosen by hand sets `lastSpan`.
    if (channel.hadSharedRanges && channel.lastSpan < 0) return true;
    Share share(kValueCount, qMax(1, channel.presetCount()));
    int start = 0;
    for (int i = 0; i < channel.presetCount(); ++i) {
        const CPreset& preset = channel.preset(i);
        // The ranges must join without gaps and have the longer ones first, exactly as
        // shareRangesEqually() deals them out. An empty channel passes.
        if (preset.dmxStart != start || preset.dmxEnd != start + share.nextSpan()) return false;
        start = preset.dmxEnd + 1;
    }
    return true;
}

bool shareRangesEqually(CChannel& channel)
{
    Share share(kValueCount, qMax(1, channel.presetCount()));
    // From 129 presets on, the span would be 0.
    if (!share.isEnough()) return false;
    int start = 0;
    for (int i = 0; i < channel.presetCount(); ++i) {
        CPreset& preset = channel.preset(i);
        setRange(preset, start, start + share.nextSpan());
        start = preset.dmxEnd + 1;
    }
    return true;
}

CPreset* insertPresetCopy(CChannel& channel, int after, const CPreset& source)
{
    auto owned = std::make_unique<CPreset>(source);
    // The reference outlives the moves of `owned`, because the preset itself stays where it is on
    // the heap.
    CPreset& copy = *owned;
    copy.isDefault = false;
    copy.marked = false;
    // Groups of two channels have nothing in common, even if they bear the same label.
    const auto isSource = [&](const auto& preset) { return preset.get() == &source; };
    if (std::none_of(channel.presets.begin(), channel.presets.end(), isSource)) copy.id.clear();

    channel.hadSharedRanges = hasSharedRanges(channel);
    if (channel.presets.empty()) {
        place(channel, 0, std::move(owned), 0, kValueCount - 1);
    } else {
        const int donor = donorIndex(channel, after);
        const int half = (spanOf(channel.preset(donor)) - 1) / 2;
        // The neighbour needs at least four values, two for each. Up to here no range has changed,
        // and the copy is simply dropped.
        if (half < 1) return nullptr;
        if (isBeforeLast(channel, after))
            pasteBefore(channel, donor, half, std::move(owned));
        else
            pasteAfter(channel, channel.preset(donor), half, std::move(owned));
    }
    colorSimilarGroups(channel);
    return &copy;
}

void removePreset(CChannel& channel, int index)
{
    channel.hadSharedRanges = hasSharedRanges(channel);
    // The ranges of a file may overlap or be out of order.
    const CPreset& removed = channel.preset(index);
    if (index + 1 < channel.presetCount()) {
        CPreset& next = channel.preset(index + 1);
        // If the first preset goes, the next one starts at 0, even if there was a gap before.
        // Removing 86 to 170 from three equal ranges lets the last one cover 86 to 255.
        extendRange(next, index == 0 ? 0 : qMin(next.dmxStart, removed.dmxStart), next.dmxEnd);
    } else if (index > 0) {
        CPreset& previous = channel.preset(index - 1);
        extendRange(previous, previous.dmxStart, qMax(previous.dmxEnd, removed.dmxEnd));
    }
    // Comes last, since it ends the life of `removed`. A channel's only preset goes without any
    // heir to its values.
    channel.presets.erase(channel.presets.begin() + index);
}

void swapPresetSlots(CChannel& channel, int first, int second)
{
    CPreset& a = channel.preset(first);
    CPreset& b = channel.preset(second);
    // Both are asked before the swap, because the answer depends on the range and the value
    // together.
    const bool aWasUsual = a.hasUsualDefaultValue();
    const bool bWasUsual = b.hasUsualDefaultValue();
    std::swap(a.dmxStart, b.dmxStart);
    std::swap(a.dmxEnd, b.dmxEnd);
    std::swap(a.dmxDefault, b.dmxDefault);
    // `a` now has the range and the default of b's place. If that default was merely the usual one
    // there, it is derived anew for `a`.
    if (bWasUsual || (aWasUsual && a.opensAtEnd())) a.resetDefaultValue();
    if (aWasUsual || (bWasUsual && b.opensAtEnd())) b.resetDefaultValue();
    // Only the pointers trade places, so each preset ends up where the range it has just received
    // belongs.
    std::swap(channel.presets[first], channel.presets[second]);
}

SavedRanges::SavedRanges(const CChannel& channel) : lastSpan_(channel.lastSpan)
{
    for (int i = 0; i < channel.presetCount(); ++i) {
        const CPreset& preset = channel.preset(i);
        ranges_ += {preset.dmxStart, preset.dmxEnd, preset.dmxDefault, preset.ownDefault, preset.rangedDefault};
    }
}

void SavedRanges::restore(CChannel& channel) const
{
    // Ranges are matched by index, so the channel must still hold the same presets in the same
    // order.
    for (int i = 0; i < ranges_.size(); ++i) {
        CPreset& preset = channel.preset(i);
        const Range& range = ranges_[i];
        preset.dmxStart = range.start;
        preset.dmxEnd = range.end;
        preset.dmxDefault = range.value;
        preset.ownDefault = range.own;
        preset.rangedDefault = range.ranged;
    }
    channel.lastSpan = lastSpan_;
}

void moveBoundary(CChannel& channel, int upper, int end)
{
    CPreset& above = channel.preset(upper);
    CPreset& below = channel.preset(upper + 1);
    // Both presets keep at least one value. An end that doesn't move returns as well, so that it
    // doesn't count as a size chosen by hand.
    if (end < above.dmxStart || end >= below.dmxEnd || end == above.dmxEnd) return;
    setRange(above, above.dmxStart, end);
    setRange(below, end + 1, below.dmxEnd);
    channel.lastSpan = spanOf(above);
}

ValueRange possibleDefaults(const CPreset& preset)
{
    return {preset.dmxStart, preset.dmxEnd};
}

ValueRange possibleStarts(const CChannel& channel, int index)
{
    // Needs a preset before this one, which keeps at least one value: with 0 to 127 and 128 to
    // 255, the second can start at 1 to 255.
    return {channel.preset(index - 1).dmxStart + 1, channel.preset(index).dmxEnd};
}

ValueRange possibleEnds(const CChannel& channel, int index)
{
    // Needs a preset behind this one. In the same example, the first can end at 0 to 254.
    return {channel.preset(index).dmxStart, channel.preset(index + 1).dmxEnd - 1};
}

void setTypedDefault(CPreset& preset, int value)
{
    if (!possibleDefaults(preset).contains(value)) return;
    preset.dmxDefault = value;
    // No DMX value equals -1, so ownDefaultOf() judges the typed value itself instead of returning
    // an older remembered one.
    preset.rangedDefault = -1;
}

void setTypedStart(CChannel& channel, int index, int value)
{
    CPreset& previous = channel.preset(index - 1);
    CPreset& preset = channel.preset(index);
    // The previous preset ends right before the typed start, so no gap or overlap arises between
    // the two.
    if (possibleStarts(channel, index).contains(value)) splitTyped(previous, preset, value - 1, value);
    channel.lastSpan = spanOf(preset);
}

void setTypedEnd(CChannel& channel, int index, int value)
{
    CPreset& preset = channel.preset(index);
    CPreset& next = channel.preset(index + 1);
    if (possibleEnds(channel, index).contains(value)) splitTyped(preset, next, value, value);
    channel.lastSpan = spanOf(preset);
}

} // namespace zephora
