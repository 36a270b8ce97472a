#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_Object.h"

class VAK_Show;

// One step of a computed scene: a level for each channel of the show, the time in which the levels are reached and the
// time for which they stay. Owned by its scene.
class VAK_CsaStep : public VAK_Object
{
public:
    static constexpr unsigned kTickMilliseconds = 40;
    // In a record: fade time and wait time, before the levels.
    static constexpr std::size_t kHeadSize = 4;
    // What the interfaces budget for a step beyond its record.
    static constexpr std::size_t kSpareSize = 4;

    explicit VAK_CsaStep(const VAK_Show& show);

    const VAK_Show& show() const { return owner; }

    // In ticks. A step lasts one tick at least: with neither fade nor wait, it waits for one.
    std::uint16_t fadeTime() const { return fade; }
    std::uint16_t waitTime() const { return fade == 0 && wait == 0 ? 1 : wait; }
    unsigned durationTicks() const { return fadeTime() + waitTime(); }
    // The tick from which on the step shows its own levels: the end of the fade or, without a wait, the last tick.
    unsigned arrivalTick() const { return fadeTime() - (waitTime() == 0 ? 1 : 0); }
    unsigned fadeTimeMs() const { return fadeTime() * kTickMilliseconds; }
    unsigned durationMs() const { return durationTicks() * kTickMilliseconds; }
    void setFadeTime(unsigned milliseconds) { fade = milliseconds / kTickMilliseconds; }
    void setWaitTime(unsigned milliseconds) { wait = milliseconds / kTickMilliseconds; }

    unsigned valueCount() const { return unsigned(levels.size()); }
    std::uint8_t valueAt(unsigned channel) const { return levels[channel]; }
    void setValue(unsigned channel, std::uint8_t level) { levels[channel] = level; }
    const VAK_ByteArray& values() const { return levels; }
    void setChannelCount(unsigned count) { levels.resize(count); }

    // The level `tick` ticks into the step, coming from the levels `previous`; 0 for a channel that one of them lacks.
    std::uint8_t fadedValueAt(unsigned channel, unsigned tick, const VAK_ByteArray& previous) const;
    // The same for the first `count` channels at once, and much faster than one by one.
    void fadedValuesAt(std::uint8_t* frame, unsigned count, unsigned tick, const VAK_ByteArray& previous) const;

    std::size_t byteSize() const { return recordSize() + kSpareSize; }
    std::size_t recordSize() const { return kHeadSize + levels.size(); }
    bool exportToByteArray(VAK_ByteArray& image, int byteOrder) const;
    // Moves the position on when it succeeds.
    bool loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t& position);

private:
    unsigned knownChannels(const VAK_ByteArray& previous) const;
    unsigned faded(unsigned from, unsigned to, unsigned tick) const;
    unsigned fadedPair(unsigned coarse, unsigned fine, unsigned tick, const VAK_ByteArray& previous) const;

    const VAK_Show& owner;
    std::uint16_t fade = 0;
    std::uint16_t wait = 1;
    VAK_ByteArray levels;
};
