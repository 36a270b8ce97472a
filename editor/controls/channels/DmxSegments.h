// The values 0 to 255 of a master channel, divided into segments that select the first preset group of a two-presets
// channel, the second or none; and where the segments lie in the range editor.
//
// Handle i is the left edge of segment i; handle count() is the right end.
#pragma once

#include "editor/model/CZFLChannel.h"

namespace zephora {

class DmxSegments
{
public:
    static constexpr int kEmpty = -1;
    static constexpr int kMinimumWidth = 30;

    struct Segment
    {
        int start = 0;
        int end = 0;             // one below the start in a segment that was just opened
        int rangeIndex = kEmpty; // else 0 or 1, the preset group
        int right = 0;           // in pixels

        bool isEmpty() const { return rangeIndex < 0; }
    };

    DmxSegments() { setRanges({}); }

    // Gaps become empty segments. Without ranges there are two halves.
    void setRanges(const QVector<zflDmxRange>& ranges);
    // The segments that aren't empty.
    QVector<zflDmxRange> ranges() const;
    // Divides the values equally. Ignored outside 2 to 255.
    void setSegmentCount(int count);

    int count() const { return segments_.size(); }
    const Segment& operator[](int index) const { return segments_[index]; }

    void setVisibleWidth(int width);
    // More than the visible width if the segments don't fit.
    int contentWidth() const { return qMax(visibleWidth_, count() * kMinimumWidth); }
    int left(int index) const;

    // Opens an empty segment at a handle. Returns the handle that widens it, or -1 if there is no room.
    int openEmptySegment(int handle);
    // Drags an inner handle. Between two segments of the minimum width, each call moves the boundary by one value.
    void moveHandle(int handle, int x, bool movingLeft);

    // The range indexes, or kEmpty, that a segment can be given. Neighbours must differ.
    QVector<int> choicesFor(int index) const;
    void assign(int index, int rangeIndex);
    // The next segment takes over its values. Needs more than two segments.
    void removeSegment(int index);

private:
    void layoutSegments();
    void updateBoundary(int upper, bool movingLeft);
    void normaliseRangeIndexes();

    QVector<Segment> segments_;
    int visibleWidth_ = 0;
};

} // namespace zephora
