// How much of an interface's stand-alone memory a show takes. A plain value.
#pragma once

#include <cstdint>

class CORVShow;
class VAK_DmxComputedStandAloneInterface;

// What the memory takes, as far as the user has to mind it.
struct MemoryLimits
{
    // Doesn't ask the device, which may take its time; it has told its size before. Without a memory (null), the limits
    // are the show's own channels and these defaults.
    static MemoryLimits of(VAK_DmxComputedStandAloneInterface* memory, std::uint64_t size, const CORVShow& show);

    std::uint64_t bytes = 65535;
    int channels = 0;
    int portScenes = 0;
    int timeTriggers = 0;
    int scenes = 255;
    bool keepsImage = false; // rather than files
};

struct MemoryUse
{
    struct Count
    {
        int used;
        int maximum;

        bool fits() const { return used <= maximum; }
    };

    // With steps of so many channels. Needs the playback mutex.
    MemoryUse(const CORVShow& show, const MemoryLimits& limits, int channels);

    // Why the show can't be written: a text of MemoryTexts, null when it can.
    const char* obstacle() const;
    // Of the steps that the memory holds, 100 at most.
    int percent() const;

    Count channels; // those beyond play only with the computer
    Count portScenes;
    Count timeTriggers;
    Count scenes;
    Count steps;
    const char* fault; // of the memory itself, null when it can be used
};
