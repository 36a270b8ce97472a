/*
 * Packs two flags into a byte and copies settings without shortcuts.
 */
#include "Core/patch/CPatchChannel.h"

namespace {
constexpr uchar kFadeBit = 0x80;
constexpr uchar kIntensityBit = 0x40;
} // namespace

CPatchChannel::CPatchChannel(const CPatchChannel& other)
    : address(other.address), color(other.color), outMode(other.outMode), fade(other.fade), intensity(other.intensity),
      owner(other.owner)
{
}

uchar CPatchChannel::GetFlag() const
{
    return static_cast<uchar>((fade ? kFadeBit : 0) | (intensity ? kIntensityBit : 0));
}

void CPatchChannel::SetFlag(uchar flag)
{
    // Other bits are dropped: 0xC1 sets both flags, and GetFlag then returns 0xC0.
    fade = flag & kFadeBit;
    intensity = flag & kIntensityBit;
}
