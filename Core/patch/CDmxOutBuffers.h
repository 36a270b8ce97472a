// The output frame of the show: one buffer a universe, computed and sent once a tick. It belongs to the show and is
// used with the playback mutex held.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <memory>
#include <vector>

class CDmxUniverses;
class VAK_DmxSecurisedBuffer;

class CDmxOutBuffers
{
public:
    CDmxOutBuffers();
    ~CDmxOutBuffers();
    CDmxOutBuffers(const CDmxOutBuffers&) = delete;
    CDmxOutBuffers& operator=(const CDmxOutBuffers&) = delete;

    int GetCount() const { return static_cast<int>(buffers_.size()); }
    // Appends empty universes up to the number; never removes one.
    void Resize(int count);

    // The buffer of a universe, counted from 0; null beyond the last.
    VAK_DmxSecurisedBuffer* GetBuffer(int universe) const;

    // 0 beyond the last universe.
    uchar GetValue(const CDmxAddr& address) const;
    // A run of levels from an address on, which may pass into the next universe; what lies beyond the last is dropped.
    void SetValues(const CDmxAddr& address, const uchar* levels, int count);
    void SetFromUniverses(const CDmxUniverses& universes);

private:
    std::vector<std::unique_ptr<VAK_DmxSecurisedBuffer>> buffers_;
};
