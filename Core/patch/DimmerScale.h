// Maps a beam's dimmer, 0 to 255, to the levels of its dimmer channel: over the range of the channel's linear preset,
// or over both bytes of a 16-bit pair. Many channels strobe as well. The linear preset then often begins with the
// weakest light, and a range beside it is dark; or there is none, and the lamp can only be switched off.
#pragma once

#include <QtGlobal>

class CZFLChannel;
class CZFLPreset;

class DimmerScale
{
public:
    explicit DimmerScale(const CZFLChannel& dimmerChannel);

    // False for a channel that can neither be dimmed nor switched off.
    bool isValid() const { return linear_ || dark_; }
    // The channel of the low byte, -1 when there is none.
    int fineChannel() const { return fineChannel_; }

    // `now` is the channel's level, which a lamp that can only be switched off keeps while it is on.
    uchar coarseLevel(int dimmer, uchar now) const;
    // 257 steps of 16 bits to one of the dimmer: both bytes have the same level.
    uchar fineLevel(int dimmer) const { return coarseLevel(dimmer, 0); }
    int dimmer(int coarseLevel, int fineLevel) const;

private:
    bool isDark(const CZFLPreset& preset) const;

    const CZFLChannel& channel_;
    const CZFLPreset* linear_;
    const CZFLPreset* dark_ = nullptr;
    int fineChannel_ = -1;
    int start_ = 0;
    int end_ = 255;
};
