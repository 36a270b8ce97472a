// The lock of the effects, and the one way in which the GUI thread takes it.
#pragma once

#include "Core/show/QORVTimerLocker.h"

#include <mutex>

// Guards every effect and what it is applied to. Whoever needs the playback mutex as well takes that first.
extern std::recursive_mutex effectMutex;

// Holds the playback mutex and then the effect mutex. No dialog may be opened while one lives: the dialog would release
// only the playback mutex, and the tick would take that and wait for the other.
class EffectLocker
{
public:
    explicit EffectLocker(const char* holder) : playback_(holder), effects_(effectMutex) {}

private:
    QORVTimerLocker playback_;
    std::lock_guard<std::recursive_mutex> effects_;
};
