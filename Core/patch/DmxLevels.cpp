/*
 * Compares rows of levels and generates ramps. The vector overload checks the lengths first,
 * because the pointer one reads `count` levels from both rows. A ramp consists of one or two
 * straight pieces from the same helper, with both halves of a double ramp twice as steep.
 */
#include "Core/patch/DmxLevels.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

bool isSimilarLevels(const uchar* a, const uchar* b, int count, uchar tolerance)
{
    // memcmp() may not get null pointers even for no bytes, so empty rows are settled before it.
    if (tolerance == 0) return count == 0 || std::memcmp(a, b, static_cast<size_t>(count)) == 0;
    return std::equal(a, a + count, b, [tolerance](int x, int y) { return std::abs(x - y) <= tolerance; });
}

bool isSimilarLevels(const QVector<uchar>& a, const QVector<uchar>& b, uchar tolerance)
{
    return a.size() == b.size() && isSimilarLevels(a.constData(), b.constData(), a.size(), tolerance);
}

QVector<short> generateRamp(ushort start, ushort end, int count, RampShape shape)
{
    if (count <= 0) return {};
    if (start == end) return QVector<short>(count, static_cast<short>(start));

    // One place alone would divide by zero.
    const double step = double(end - start) / std::max(count - 1, 1);
    QVector<short> values(count, 0);
    // Goes from one value to another over the places from `first` on; 16-bit positions above 32767 keep their bits.
    const auto fill = [&values](int first, int last, double from, double slope) {
        for (int i = first; i < last; ++i)
            values[i] = static_cast<short>(static_cast<int>(from + (i - first) * slope));
    };
    const int half = count / 2;
    switch (shape) {
    case RampShape::Rising:
        fill(0, count, start, step);
        break;
    case RampShape::Falling:
        fill(0, count, start, step);
        std::reverse(values.begin(), values.end());
        break;
    case RampShape::UpAndDown:
        // From 0 to 100 over 5 places: 0, 50, then 100, 50, 0.
        fill(0, half, start, 2 * step);
        fill(half, count, end, -2 * step);
        break;
    case RampShape::DownAndUp:
        fill(0, half, end, -2 * step);
        fill(half, count, start, 2 * step);
        break;
    }
    return values;
}
