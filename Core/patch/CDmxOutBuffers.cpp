/*
 * Keeps one buffer of 512 levels for each universe. Addresses count from 1 and buffers from 0, so
 * 1 is taken off on the way in, and GetBuffer's null for an unknown universe is what the other
 * methods rely on to stay in range.
 */
#include "Core/patch/CDmxOutBuffers.h"

#include "Core/patch/CDmxUniverses.h"
#include "runtime/VAK_DmxSecurisedBuffer.h"

#include <algorithm>

namespace {
constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;
}

CDmxOutBuffers::CDmxOutBuffers()
{
    Resize(CDmxUniverses::kInitialCount);
}

CDmxOutBuffers::~CDmxOutBuffers() = default;

void CDmxOutBuffers::Resize(int count)
{
    // Only grows: a smaller count leaves the buffers as they are.
    while (GetCount() < count)
        buffers_.push_back(std::make_unique<VAK_DmxSecurisedBuffer>(kChannels));
}

VAK_DmxSecurisedBuffer* CDmxOutBuffers::GetBuffer(int universe) const
{
    return universe >= 0 && universe < GetCount() ? buffers_[static_cast<size_t>(universe)].get() : nullptr;
}

uchar CDmxOutBuffers::GetValue(const CDmxAddr& address) const
{
    const VAK_DmxSecurisedBuffer* buffer = GetBuffer(address.GetUniverse() - 1);
    return buffer ? buffer->getValue(static_cast<unsigned>(address.GetAddress() - 1)) : 0;
}

void CDmxOutBuffers::SetValues(const CDmxAddr& address, const uchar* levels, int count)
{
    int universe = address.GetUniverse() - 1;
    int slot = address.GetAddress() - 1;
    // Levels run on into the next universe: six from address 510 fill slots 509 to 511, then 0 to
    // 2 of the next buffer. What lies past the last buffer is dropped.
    while (count > 0 && GetBuffer(universe)) {
        const int here = std::min(count, kChannels - slot);
        GetBuffer(universe)->setValues(static_cast<unsigned>(slot), levels, static_cast<unsigned>(here));
        levels += here;
        count -= here;
        slot = 0;
        ++universe;
    }
}

void CDmxOutBuffers::SetFromUniverses(const CDmxUniverses& universes)
{
    for (int i = 0; i < std::min(GetCount(), universes.GetCount()); ++i)
        GetBuffer(i)->setValues(universes.GetUniverse(i), kChannels);
}
