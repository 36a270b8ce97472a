// A picture of palette indexes or plain pixels, whose colours change by rewriting the palette alone.
#pragma once

#include <QImage>

namespace zephora {

class CDIB
{
public:
    struct Header
    {
        int width = 0;
        int height = 0;
        int bitsPerPixel = 8; // 1, 4, 8, 24 or 32
    };

    // With 8 bits for each pixel.
    bool create(int width, int height) { return initFromHeader({width, height, 8}); }
    // All pixels start as 0. Returns false, and holds no picture, for an impossible size or depth.
    bool initFromHeader(const Header& header);
    // Reads red, green and blue for each entry of the palette; null changes nothing.
    void setPalette(const quint8* triples);

    int width() const { return header_.width; }
    int height() const { return header_.height; }
    int stride() const { return stride_; }
    int paletteSize() const { return palette_.size(); }
    // Row 0 is the top one.
    quint8* row(int y) { return pixels_.data() + y * stride_; }

    // A copy that QPainter can draw.
    QImage toImage() const;

private:
    QRgb pixel(int x, int y) const;

    Header header_;
    int stride_ = 0;
    QVector<QRgb> palette_;
    QVector<quint8> pixels_;
};

} // namespace zephora
