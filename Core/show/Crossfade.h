// Fades the channels of a show whose settings say so, from one set of levels to another. Which channels these are is
// collected once for each fade: asking thousands of channels in every tick takes longer than fading them. The memory of
// an interface is told the same ones.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <vector>

class CDmxUniverses;
class CORVShow;

class Crossfade
{
public:
    struct Pair
    {
        CDmxAddr coarse;
        CDmxAddr fine;
    };

    // No channel fades. The first call takes the memory for all fades.
    void reset();
    void begin(const CORVShow& show);
    // Turns `levels`, the end of the fade, into the levels at `progress`, 0 to 1.
    void apply(const CDmxUniverses& from, double progress, CDmxUniverses& levels) const;

    // What fades since `begin`: channels by themselves, and pairs as one 16-bit value.
    const std::vector<CDmxAddr>& channels() const { return channels_; }
    const std::vector<Pair>& pairs() const { return pairs_; }

private:
    std::vector<CDmxAddr> channels_;
    std::vector<Pair> pairs_;
};
