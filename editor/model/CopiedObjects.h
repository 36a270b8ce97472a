// What the Copy commands hold for Paste, across all documents. The pointers only refer: an object clears its entry
// when it is destroyed. GUI thread only.
#pragma once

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

} // namespace zephora
