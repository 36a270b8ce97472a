/*
 * Does the integer arithmetic for levels and colours. Both band functions share one line formula,
 * calculated in 64 bits. Lamps add up and stop at 255, whereas filters go through passBoth(),
 * channel by channel.
 */
#include "Core/patch/ColorTools.h"

#include "Core/show/ORVTime.h"

#include <algorithm>

namespace {

// The period of a tenth of a hertz.
constexpr int kTicksOfTenthHertz = 10000 / ORVTime::kTickMSecs;

constexpr int passBoth(int a, int b)
{
    // Each filter's loss is subtracted: 200 and 155 leave 100, while 100 and 100 leave 0.
    return std::max(0, a + b - 255);
}

} // namespace

int interpolate(int x, int x0, int x1, int y0, int y1)
{
    if (y0 == y1) return y0;
    // Parameters of presets come from files and may be large.
    const qint64 rise = qint64(y1) - y0;
    // A band of one level has no slope and would divide by zero.
    if (x0 == x1) return static_cast<int>((qint64(y0) + y1) / 2);
    return static_cast<int>(y0 + (qint64(x) - x0) * rise / (qint64(x1) - x0));
}

int interpolateRange(int level, int dmxStart, int dmxEnd, int paramMin, int paramMax)
{
    const int rate = interpolate(level, dmxStart, dmxEnd, paramMin, paramMax);
    return rate <= 0 ? -1 : std::max(1, kTicksOfTenthHertz / rate);
}

QColor addColors(const QColor& a, const QColor& b)
{
    return QColor(std::min(255, a.red() + b.red()), std::min(255, a.green() + b.green()),
                  std::min(255, a.blue() + b.blue()));
}

QColor mixColors(const QColor& a, const QColor& b)
{
    return QColor(passBoth(a.red(), b.red()), passBoth(a.green(), b.green()), passBoth(a.blue(), b.blue()),
                  passBoth(a.alpha(), b.alpha()));
}

QRgb mixRgb(QRgb a, QRgb b)
{
    return qRgb(passBoth(qRed(a), qRed(b)), passBoth(qGreen(a), qGreen(b)), passBoth(qBlue(a), qBlue(b)));
}

QColor colorFromColorRef(int colorRef)
{
    return QColor(colorRef & 0xFF, colorRef >> 8 & 0xFF, colorRef >> 16 & 0xFF);
}

int colorToColorRef(const QColor& color)
{
    // Blue goes in first, so red lands in the low byte; qRgb() also fills the top byte.
    return static_cast<int>(qRgb(color.blue(), color.green(), color.red()));
}
