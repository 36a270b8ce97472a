/*
 * Keeps the 256 values of a master channel as a row of adjoining segments and maintains two views
 * of each boundary, the value where a segment ends and the pixel where it is drawn. Changes of the
 * values run through layoutSegments, which derives the pixels; dragging goes the other way, from
 * the pixel to the value in updateBoundary. Changes of the assignment run through
 * normaliseRangeIndexes, which may alter a segment other than the one that was assigned.
 */
#include "editor/controls/channels/DmxSegments.h"

namespace zephora {
namespace {

constexpr int kLastValue = 255;
constexpr int kEndHandleWidth = 4;
// The nearest that a boundary comes to either end of the control.
constexpr int kEndDistance = kEndHandleWidth + DmxSegments::kMinimumWidth;

} // namespace

// The ranges must be in ascending order and must not overlap. For example, 0-99 and 150-255 give
// three segments, with an empty one for 100-149.
void DmxSegments::setRanges(const QVector<zflDmxRange>& ranges)
{
    segments_.clear();
    // An int, because after a range that ends at 255 this becomes 256, which a quint8 couldn't
    // hold.
    int next = 0;
    for (const zflDmxRange& range : ranges) {
        if (range.rangeMin > next) segments_ += Segment{next, range.rangeMin - 1};
        segments_ += Segment{range.rangeMin, range.rangeMax, qBound(kEmpty, range.rangeIndex, 1)};
        next = range.rangeMax + 1;
    }
    if (ranges.isEmpty())
        segments_ = {{0, 127, 0}, {128, kLastValue, 1}};
    else if (next <= kLastValue)
        segments_ += Segment{next, kLastValue};
    normaliseRangeIndexes();
    layoutSegments();
}

QVector<zflDmxRange> DmxSegments::ranges() const
{
    QVector<zflDmxRange> ranges;
    // The second condition drops a segment that was opened and assigned but never widened, whose
    // end is still below its start.
    for (const Segment& segment : segments_)
        if (!segment.isEmpty() && segment.start <= segment.end)
            ranges += zflDmxRange{quint8(segment.start), quint8(segment.end), segment.rangeIndex};
    return ranges;
}

void DmxSegments::setSegmentCount(int count)
{
    if (count < 2 || count > kLastValue) return;
    const int step = kLastValue / count;
    // Rounds the size up if the last segment still gets a value, and else down. Three segments get
    // 86 values: 0-85, 86-171 and 172-255. For 100 segments, 99 * 3 is beyond 255, so the size is
    // 2 and the last one takes 198-255.
    const int size = (count - 1) * (step + 1) > kLastValue ? step : step + 1;
    segments_.resize(count);
    for (int i = 0; i < count; ++i)
        segments_[i] = {i * size, (i + 1) * size - 1, qMax(0, segments_[i].rangeIndex)};
    segments_.last().end = kLastValue;
    layoutSegments();
}

void DmxSegments::setVisibleWidth(int width)
{
    visibleWidth_ = width;
    layoutSegments();
}

int DmxSegments::left(int index) const
{
    return index == 0 ? kEndHandleWidth : segments_[index - 1].right;
}

void DmxSegments::layoutSegments()
{
    const int width = contentWidth();
    int previous = 0;
    for (int i = 0; i < count(); ++i) {
        // Ends from 1 to 254 are spread over the width between the two end distances, hence 253
        // steps. With a width of 668, an end of 127 lies at 34 + 126 * 600 / 253 = 332.
        const int wanted = kEndDistance + (segments_[i].end - 1) * (width - 2 * kEndDistance) / 253;
        const int roomForTheRest = (count() - 1 - i) * kMinimumWidth;
        // Leaves the minimum width to this segment and to each one behind it. The limits can't
        // cross, because contentWidth() is at least the minimum width times the count.
        previous = segments_[i].right = qBound(previous + kMinimumWidth, wanted, width - roomForTheRest);
    }
    segments_.last().right = width - kEndHandleWidth;
}

int DmxSegments::openEmptySegment(int handle)
{
    // At an end, one segment is on both sides.
    Segment& before = segments_[qMax(0, handle - 1)];
    Segment& behind = segments_[qMin(handle, count() - 1)];
    // Empty segments never get an empty neighbour here, and the values around the handle must
    // number at least three.
    if (before.isEmpty() || behind.isEmpty() || behind.end - before.start <= 1) return -1;

    // An inner segment starts without values; the first drag of its edge gives it one through the
    // limits in updateBoundary. At an end it takes 0 or 255 from its neighbour at once.
    Segment opened{before.end + 1, before.end};
    int widening = handle + 1;
    if (handle == 0) {
        opened = {0, 0};
        ++behind.start;
    } else if (handle == count()) {
        opened = {kLastValue, kLastValue};
        --before.end;
        widening = handle;
    }
    // Inserting may move the array, so `before` and `behind` must not be used from here on.
    segments_.insert(handle, opened);
    layoutSegments();
    return widening;
}

void DmxSegments::moveHandle(int handle, int x, bool movingLeft)
{
    if (x > left(handle - 1) + kMinimumWidth && x < segments_[handle].right - kMinimumWidth)
        segments_[handle - 1].right = x;
    // Runs even if the pixel was refused, since narrow segments change by single steps.
    updateBoundary(handle - 1, movingLeft);
}

void DmxSegments::updateBoundary(int upper, bool movingLeft)
{
    Segment& before = segments_[upper];
    Segment& behind = segments_[upper + 1];
    if (behind.end <= before.start) return;
    const int from = left(upper) + kMinimumWidth;
    const int to = behind.right - kMinimumWidth;
    // Scales the pixel between the two outermost places of the handle. With 0-127 and 128-255
    // between the pixels 4 and 664, a handle at 334 gives 255 * 300 / 600 = 127.
    const int end = to > from ? before.start + (behind.end - before.start) * (before.right - from) / (to - from)
                              : before.end + (movingLeft ? -1 : 1);
    // Leaves at least one value on each side.
    before.end = qBound(before.start, end, behind.end - 1);
    behind.start = before.end + 1;
}

QVector<int> DmxSegments::choicesFor(int index) const
{
    const bool isFirst = index == 0;
    const bool isLast = index == count() - 1;
    // The first and the last segment have one neighbour, which then counts as both. This needs at
    // least two segments.
    const int before = segments_[isFirst ? 1 : index - 1].rangeIndex;
    const int behind = segments_[isLast ? index - 1 : index + 1].rangeIndex;
    if (segments_[index].isEmpty()) {
        if (before == behind && before != kEmpty) return {1 - before};
        return isFirst || isLast ? QVector<int>{0, 1} : QVector<int>();
    }
    const bool hasAssignedNeighbours = before != kEmpty && behind != kEmpty;
    const bool mayBeEmpty = isLast || (isFirst ? count() > 3 : before != behind);
    return hasAssignedNeighbours && mayBeEmpty ? QVector<int>{kEmpty} : QVector<int>();
}

void DmxSegments::assign(int index, int rangeIndex)
{
    segments_[index].rangeIndex = rangeIndex;
    normaliseRangeIndexes();
}

void DmxSegments::removeSegment(int index)
{
    segments_.remove(index);
    // Only the ends are kept and the starts follow from them: without the middle one of 0-85,
    // 86-171 and 172-255, the last becomes 86-255.
    for (int i = 0; i < count(); ++i)
        segments_[i].start = i == 0 ? 0 : segments_[i - 1].end + 1;
    segments_.last().end = kLastValue;
    normaliseRangeIndexes();
    layoutSegments();
}

// Two segments must differ, and one of three or more must select the second preset group.
void DmxSegments::normaliseRangeIndexes()
{
    if (count() == 2) {
        int& first = segments_[0].rangeIndex;
        int& second = segments_[1].rangeIndex;
        // Differing is enough, except for group 1 followed by an empty segment, where the first
        // group would not be selected at all.
        if (first != second && (first != 1 || second != kEmpty)) return;
        first = 0;
        second = 1;
    } else if (count() > 2) {
        int lastOfFirstGroup = 0;
        for (int i = 0; i < count(); ++i) {
            if (segments_[i].rangeIndex == 1) return;
            if (segments_[i].rangeIndex == 0) lastOfFirstGroup = i;
        }
        // Emptying the last of 0, 0, 1 leaves 0, 0, empty, which becomes 0, 1, empty. If all are
        // empty, the first segment is taken.
        segments_[lastOfFirstGroup].rangeIndex = 1;
    }
}

} // namespace zephora
