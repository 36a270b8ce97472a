/*
 * Computes the levels that a step shows at each tick of its fade, and writes and reads its record.
 * Both level functions limit themselves to the channels that the show, the step and the previous
 * levels share, then work from the same rounded shares, so a single channel and a whole frame give
 * the same result. The caller supplies the levels that the fade leaves, as a step doesn't know its
 * predecessor.
 */
#include "StandAlone/computed/VAK_CsaStep.h"

#include "StandAlone/show/VAK_Show.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

#include <algorithm>

VAK_CsaStep::VAK_CsaStep(const VAK_Show& show) : VAK_Object("VAK_CSAStep"), owner(show), levels(show.channelCount()) {}

// A sampled show can resize the steps without their show knowing of it.
unsigned VAK_CsaStep::knownChannels(const VAK_ByteArray& previous) const
{
    return std::min({owner.channelCount(), valueCount(), unsigned(previous.size())});
}

// The interfaces round each of the two shares down by itself.
unsigned VAK_CsaStep::faded(unsigned from, unsigned to, unsigned tick) const
{
    // Callers must have handled arrivalTick() first, which keeps a zero fade out of the division.
    // With a fade of 3 ticks, 100 to 200 at tick 1 gives 66 + 66 = 132, not 133. Equal levels
    // return early because the rounding would dim them: 100 to 100 would give 66 + 33 = 99.
    return from == to ? from : (fade - tick) * from / fade + tick * to / fade;
}

unsigned VAK_CsaStep::fadedPair(unsigned coarse, unsigned fine, unsigned tick, const VAK_ByteArray& previous) const
{
    // The pair fades as one 16-bit number, so that a carry between the bytes comes out right: from
    // 0x0100 to 0x0200, halfway is 0x0180.
    return faded(previous[coarse] << 8 | previous[fine], levels[coarse] << 8 | levels[fine], tick);
}

std::uint8_t VAK_CsaStep::fadedValueAt(unsigned channel, unsigned tick, const VAK_ByteArray& previous) const
{
    const unsigned known = knownChannels(previous);
    if (channel >= known) return 0;
    if (tick >= arrivalTick() || !owner.channelSetting(channel).flag7()) return levels[channel];
    // A missing partner becomes `known`, which fails the comparison, so a channel whose partner is
    // absent or out of range fades alone.
    if (const unsigned fine = owner.fineChannelOf(channel).value_or(known); fine < known)
        return fadedPair(channel, fine, tick, previous) >> 8;
    if (const unsigned coarse = owner.coarseChannelOf(channel).value_or(known); coarse < known)
        return fadedPair(coarse, channel, tick, previous) & 0xFF;
    return faded(previous[channel], levels[channel], tick);
}

void VAK_CsaStep::fadedValuesAt(std::uint8_t* frame, unsigned count, unsigned tick, const VAK_ByteArray& previous) const
{
    const unsigned known = knownChannels(previous);
    const unsigned filled = std::min(count, known);
    // The frame starts with the step's own levels, which stay for channels without flag7; the
    // channels beyond the known ones become 0.
    std::fill(std::copy_n(levels.begin(), filled, frame), frame + count, 0);
    if (tick >= arrivalTick()) return;

    // The shares of every level, so that a channel takes no division.
    std::uint8_t leaving[256];
    std::uint8_t coming[256];
    for (unsigned level = 0; level < 256; ++level) {
        leaving[level] = faded(level, 0, tick);
        coming[level] = faded(0, level, tick);
    }
    const auto fades = [&](unsigned channel) { return channel < filled && owner.channelSetting(channel).flag7(); };
    for (unsigned channel = 0; channel < filled; ++channel) {
        const std::uint8_t from = previous[channel];
        const std::uint8_t to = frame[channel];
        if (from != to && fades(channel)) frame[channel] = leaving[from] + coming[to];
    }
    // Pairs replace the single-byte results above. They are computed from `levels` and `previous`,
    // not from the frame, so a partner beyond `count` still takes part. Coarse channels come last,
    // which gives them the same precedence as in fadedValueAt.
    for (const auto& [fine, coarse] : owner.coarseChannels())
        if (fades(fine) && coarse < known) frame[fine] = fadedPair(coarse, fine, tick, previous) & 0xFF;
    for (const auto& [coarse, fine] : owner.fineChannels())
        if (fades(coarse) && fine < known) frame[coarse] = fadedPair(coarse, fine, tick, previous) >> 8;
}

bool VAK_CsaStep::exportToByteArray(VAK_ByteArray& image, int byteOrder) const
{
    // Written through the accessors, so a step with neither fade nor wait is stored with a wait of
    // 1.
    appendWord(image, fadeTime(), byteOrder);
    appendWord(image, waitTime(), byteOrder);
    image.insert(image.end(), levels.begin(), levels.end());
    return true;
}

bool VAK_CsaStep::loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t& position)
{
    // The record carries no channel count: its length follows from `levels`, which must have the
    // right size before loading. A refused record leaves the step and the position as they were.
    if (!hasBytes(image, position, recordSize())) {
        logError(formatString("[VAK_CsaStep::loadFromByteArray] parse error index:%zu ,data.size:%zu", position,
                              image.size()));
        createError(VAK_ShowLoadFailed);
        return false;
    }
    fade = wordAt(image, position, byteOrder);
    wait = wordAt(image, position + 2, byteOrder);
    std::copy_n(image.begin() + position + kHeadSize, levels.size(), levels.begin());
    position += recordSize();
    return true;
}
