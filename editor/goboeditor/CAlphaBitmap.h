// The picture of the gobo editor, 120 x 120, and the drawing on it. The pixels are set directly, since they have to be
// exactly these: a line leaves out its end point, and a shape its right and bottom edge. What lies outside the picture
// is cut off.
#pragma once

#include <QImage>

namespace zephora {

constexpr int kGoboSize = 120;
// Drawing in this colour erases.
constexpr QRgb kTransparentColor = qRgb(255, 254, 255);

class CAlphaBitmap
{
public:
    // No picture at all: it shows as transparent, and can't be saved.
    CAlphaBitmap() = default;
    // The source at an offset, on a transparent ground. Without `hasAlpha` its pixels are opaque, except those of the
    // colour `transparent`.
    static CAlphaBitmap composePicture(const QImage& source, const QPoint& offset, bool hasAlpha,
                                       QRgb transparent = kTransparentColor);
    // A copy to draw on.
    CAlphaBitmap shifted(const QPoint& offset = {}) const;

    bool isNull() const { return image_.isNull(); }
    // Whether any pixel can be seen.
    bool showsAnything() const;
    // Whether the picture came with an alpha channel of its own.
    bool hasAlpha() const { return hasAlpha_; }
    const QImage& image() const { return image_; }
    // The opaque picture on a ground.
    QImage flattened(QRgb ground) const;
    // As seen on the transparent colour.
    QRgb PixelAt(const QPoint& point) const;

    void setPixel(const QPoint& point, QRgb color);
    void drawLine(const QPoint& from, const QPoint& to, QRgb color);
    void drawRectangle(const QPoint& corner, const QPoint& opposite, QRgb color);
    // The inside becomes transparent.
    void drawEllipse(const QPoint& corner, const QPoint& opposite, QRgb color);
    // Over the four neighbours.
    void floodFill(const QPoint& start, QRgb color);

private:
    template <typename Inside>
    void drawShape(Inside isInside, QRgb color, bool clearsInside);

    QImage image_;
    bool hasAlpha_ = false;
};

// A pixel with alpha on an opaque ground.
QRgb blendOnto(QRgb ground, QRgb pixel);

} // namespace zephora
