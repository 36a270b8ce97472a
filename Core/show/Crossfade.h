// Fades the channels of some fixtures from one set of levels to another. Which channels fade is collected once for each
// fade: asking thousands of channels in every tick takes longer than fading them.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <QList>

#include <vector>

class CDmxUniverses;
class CORVFixture;

class Crossfade
{
public:
    // The next `apply` starts a new fade. The first call takes the memory for all fades.
    void reset();
    // Turns `levels`, the end of the fade, into the levels at `progress`, 0 to 1.
    void apply(const QList<CORVFixture*>& fixtures, const CDmxUniverses& from, double progress, CDmxUniverses& levels);

private:
    struct Pair
    {
        CDmxAddr coarse;
        CDmxAddr fine;
    };

    void collect(const QList<CORVFixture*>& fixtures);

    bool isCollected_ = false;
    std::vector<CDmxAddr> channels_;
    std::vector<Pair> pairs_;
};
