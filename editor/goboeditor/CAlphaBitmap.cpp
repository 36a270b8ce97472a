/*
 * Composes the 120 x 120 picture of the gobo editor and draws on it pixel by pixel. composePicture
 * makes the picture, for shifted as well; until then `image_` is null, reads as transparent and
 * ignores drawing. Erased pixels are stored with alpha 0, while callers pass and see
 * kTransparentColor; setPixel and PixelAt translate between the two. Lines, shapes and fills go
 * through setPixel, which drops points outside the picture.
 */
#include "editor/goboeditor/CAlphaBitmap.h"

#include <QBitArray>
#include <QVector>

#include <algorithm>
#include <cmath>

namespace zephora {
namespace {

constexpr QRect kArea(0, 0, kGoboSize, kGoboSize);
constexpr QRgb kNothing = kTransparentColor & RGB_MASK;
// Without diagonals, so that a fill can't slip through between two pixels of a line that touch
// only at a corner.
constexpr QPoint kNeighbours[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

// Without the right and bottom edge.
QRect spanned(const QPoint& a, const QPoint& b)
{
    return {qMin(a.x(), b.x()), qMin(a.y(), b.y()), qAbs(a.x() - b.x()), qAbs(a.y() - b.y())};
}

} // namespace

QRgb blendOnto(QRgb ground, QRgb pixel)
{
    // Starts from the ground, so alpha 0 gives exactly the ground and 255 exactly the pixel. From
    // 255 towards 55 at alpha 51 it gives 255 - 51 * 200 / 255 = 215.
    const auto mix = [alpha = qAlpha(pixel)](int under, int over) { return under - alpha * (under - over) / 255; };
    return qRgb(mix(qRed(ground), qRed(pixel)), mix(qGreen(ground), qGreen(pixel)), mix(qBlue(ground), qBlue(pixel)));
}

CAlphaBitmap CAlphaBitmap::composePicture(const QImage& source, const QPoint& offset, bool hasAlpha, QRgb transparent)
{
    CAlphaBitmap result;
    result.hasAlpha_ = hasAlpha;
    result.image_ = QImage(kArea.size(), QImage::Format_ARGB32);
    result.image_.fill(kNothing);
    const QImage pixels = source.convertToFormat(QImage::Format_ARGB32);
    // Only the part that lands on the picture is visited. With the offset (-10, 5), the point (0,
    // 5) takes the source pixel (10, 0).
    const QRect covered = pixels.rect().translated(offset) & kArea;
    for (int y = covered.top(); y <= covered.bottom(); ++y) {
        for (int x = covered.left(); x <= covered.right(); ++x) {
            const QRgb pixel = pixels.pixel(QPoint(x, y) - offset);
            // Without alpha, a translucent pixel is mixed to an opaque one before it is compared
            // with `transparent`. One with alpha 0 becomes kTransparentColor, which setPixel
            // stores as erased even if `transparent` is another colour.
            if (hasAlpha)
                result.image_.setPixel(x, y, pixel);
            else if (const QRgb opaque = blendOnto(kTransparentColor, pixel); opaque != transparent)
                result.setPixel({x, y}, opaque);
        }
    }
    return result;
}

CAlphaBitmap CAlphaBitmap::shifted(const QPoint& offset) const
{
    return composePicture(image_, offset, hasAlpha_);
}

bool CAlphaBitmap::showsAnything() const
{
    for (int y = 0; y < image_.height(); ++y)
        for (int x = 0; x < image_.width(); ++x)
            if (qAlpha(image_.pixel(x, y)) > 0) return true;
    return false;
}

QImage CAlphaBitmap::flattened(QRgb ground) const
{
    QImage result(kArea.size(), QImage::Format_RGB32);
    for (int y = 0; y < kGoboSize; ++y)
        for (int x = 0; x < kGoboSize; ++x)
            result.setPixel(x, y, isNull() ? ground : blendOnto(ground, image_.pixel(x, y)));
    return result;
}

QRgb CAlphaBitmap::PixelAt(const QPoint& point) const
{
    return image_.valid(point) ? blendOnto(kTransparentColor, image_.pixel(point)) : kTransparentColor;
}

void CAlphaBitmap::setPixel(const QPoint& point, QRgb color)
{
    if (image_.valid(point)) image_.setPixel(point, color == kTransparentColor ? kNothing : color);
}

void CAlphaBitmap::drawLine(const QPoint& from, const QPoint& to, QRgb color)
{
    const QPointF way = to - from;
    // One step per pixel along the longer side. From (0, 0) to (4, 2) this sets (0, 0), (1, 1),
    // (2, 1) and (3, 2). Equal points give no steps, so there is no division by 0.
    const int steps = int(qMax(qAbs(way.x()), qAbs(way.y())));
    for (int i = 0; i < steps; ++i)
        setPixel(from + (way * i / steps).toPoint(), color);
}

// The outline is what lies inside and has a neighbour outside.
template <typename Inside>
void CAlphaBitmap::drawShape(Inside isInside, QRgb color, bool clearsInside)
{
    for (int y = 0; y < kGoboSize; ++y) {
        for (int x = 0; x < kGoboSize; ++x) {
            const QPoint point(x, y);
            if (!isInside(point)) continue;
            // Neighbours are tested beyond the picture too, so a shape that is cut off gets no
            // outline along the picture's edge.
            const auto staysInside = [&](const QPoint& step) { return isInside(point + step); };
            if (!std::all_of(std::begin(kNeighbours), std::end(kNeighbours), staysInside))
                setPixel(point, color);
            else if (clearsInside)
                setPixel(point, kTransparentColor);
        }
    }
}

void CAlphaBitmap::drawRectangle(const QPoint& corner, const QPoint& opposite, QRgb color)
{
    const QRect box = spanned(corner, opposite);
    if (!box.isEmpty()) drawShape([&box](const QPoint& point) { return box.contains(point); }, color, false);
}

void CAlphaBitmap::drawEllipse(const QPoint& corner, const QPoint& opposite, QRgb color)
{
    const QRectF box = spanned(corner, opposite);
    // A box without width or height would lead to a division by 0 below.
    if (box.isEmpty()) return;
    const auto isInside = [&box](const QPoint& point) {
        // Measured from the centre of the pixel and scaled to a radius of 1. In a 4 x 4 box at the
        // origin, pixel (1, 0) lies at (-0.25, -0.75) and is inside; (0, 0) lies at (-0.75,
        // -0.75), about 1.06 from the centre, and is outside.
        const QPointF fromCentre = QPointF(point) + QPointF(0.5, 0.5) - box.center();
        return std::hypot(2 * fromCentre.x() / box.width(), 2 * fromCentre.y() / box.height()) <= 1;
    };
    drawShape(isInside, color, true);
}

void CAlphaBitmap::floodFill(const QPoint& start, QRgb color)
{
    const QRgb surface = PixelAt(start);
    QBitArray isFilled(kGoboSize * kGoboSize);
    QVector<QPoint> pending{start};
    while (!pending.isEmpty()) {
        const QPoint point = pending.takeLast();
        const int index = point.y() * kGoboSize + point.x();
        // The bounds are tested before the bit is read, since `index` means nothing outside the
        // picture. `isFilled` is what ends the fill if `color` equals the surface, because such
        // pixels still match after they are set.
        if (!kArea.contains(point) || isFilled.at(index) || PixelAt(point) != surface) continue;
        isFilled.setBit(index);
        setPixel(point, color);
        for (const QPoint& step : kNeighbours)
            pending.append(point + step);
    }
}

} // namespace zephora
