// Maps a beam's dimmer, 0 to 255, to the levels of its dimmer channel: over the range of the channel's linear preset,
// or over both bytes of a 16-bit pair.
#pragma once

#include <QtGlobal>

class CZFLChannel;

class DimmerScale
{
public:
    explicit DimmerScale(const CZFLChannel& dimmerChannel);

    // False for a channel without a linear preset, which cannot be dimmed.
    bool isValid() const { return valid_; }
    // The channel of the low byte, -1 when there is none.
    int fineChannel() const { return fineChannel_; }

    uchar coarseLevel(int dimmer) const;
    // 257 steps of 16 bits to one of the dimmer: both bytes have the same level.
    uchar fineLevel(int dimmer) const { return coarseLevel(dimmer); }
    int dimmer(int coarseLevel, int fineLevel) const;

private:
    bool valid_ = false;
    int fineChannel_ = -1;
    int start_ = 0;
    int end_ = 255;
};
