#pragma once

#include "runtime/VAK_ByteOrder.h"

#include <array>
#include <cstdint>

// What a memory that keeps a sampled file set accepts, beyond the limits of every stand-alone memory.
struct SampledLimits
{
    using Frequencies = std::array<int, 4>; // in hertz; unused places are 0
    static constexpr Frequencies kAllFrequencies{25, 30, 35, 40};

    unsigned scenesPerPage = 0;
    unsigned maxPages = 0;
    unsigned maxZones = 0;
    int fileSetVersion = 0;
    Frequencies frequencies{};
    bool emptyPageOrSceneAllowed = false;
    unsigned pageStride = 0; // from the first scene number of a page to that of the next
};

// What the stand-alone memory of a model accepts. Stands in the model's row; all 0 for a model without such a memory.
struct StandAloneLimits
{
    enum Format : int { NoMemory = 0, ComputedImage = 1, SampledFiles = 2 };

    Format format = NoMemory;
    unsigned maxScenes = 0;
    unsigned maxTimeTriggers = 0;
    unsigned maxChannels = 0;
    unsigned maxPortScenes = 0; // the highest port that can start a scene
    std::uint64_t nominalMemorySize = 0;
    VAK_ByteOrder byteOrder = HighByteFirst;
    SampledLimits sampled{};

    static constexpr std::uint64_t kCardSize = 2147483648;

    static constexpr StandAloneLimits image(unsigned scenes, unsigned timeTriggers, unsigned channels, unsigned ports,
                                            std::uint64_t bytes, VAK_ByteOrder order = HighByteFirst)
    {
        return {ComputedImage, scenes, timeTriggers, channels, ports, bytes, order, {}};
    }

    static constexpr StandAloneLimits files(unsigned scenes, unsigned timeTriggers, unsigned channels,
                                            const SampledLimits& sampled)
    {
        return {SampledFiles, scenes, timeTriggers, channels, 255, kCardSize, HighByteFirst, sampled};
    }
};
