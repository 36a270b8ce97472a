// What the Copy commands hold for Paste, across all documents. The pointers only refer: an object clears its entry
// when it is destroyed. GUI thread only.
#pragma once

#include <functional>

namespace zephora {

class CChannel;
class CMode;
class CPreset;

struct CopiedObjects
{
    CMode* copiedMode = nullptr;
    CChannel* copiedChannel = nullptr;
    CPreset* copiedPreset = nullptr;
};

inline CopiedObjects& copiedObjects()
{
    static CopiedObjects objects;
    return objects;
}

// Calls `deletion`, which deletes the mode or something in it. What was copied there stays pasteable: it lives on in a
// copy of the mode, where its links still lead to the same channels.
void deleteFromMode(CMode& mode, const std::function<void()>& deletion);

} // namespace zephora
