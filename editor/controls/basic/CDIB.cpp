/*
 * Stores palette indexes or plain colours in padded rows and looks the colours up when toImage
 * runs. A new palette therefore shows in the next image, not in one already made.
 */
#include "editor/controls/basic/CDIB.h"

namespace zephora {

bool CDIB::initFromHeader(const Header& header)
{
    constexpr qint64 kLargestSize = 1 << 30;
    *this = {};
    const int depth = header.bitsPerPixel;
    if (header.width <= 0 || header.height <= 0 || !QVector{1, 4, 8, 24, 32}.contains(depth)) return false;
    // Rows are padded to four bytes.
    const qint64 stride = (qint64(depth) * header.width + 31) / 32 * 4;
    // Dividing the limit keeps the size check from overflowing. Five pixels of 24 bits need 15
    // bytes, and the stride is (120 + 31) / 32 * 4 = 16.
    if (stride > kLargestSize / header.height) return false;

    header_ = header;
    stride_ = int(stride);
    // The size is a power of two because pixel uses the size less one as its mask.
    palette_.fill(qRgb(0, 0, 0), depth <= 8 ? 1 << depth : 0);
    pixels_.resize(stride_ * header.height);
    return true;
}

void CDIB::setPalette(const quint8* triples)
{
    if (!triples) return;
    for (QRgb& entry : palette_) {
        entry = qRgb(triples[0], triples[1], triples[2]);
        triples += 3;
    }
}

QImage CDIB::toImage() const
{
    QImage image(width(), height(), QImage::Format_RGB32);
    for (int y = 0; y < height(); ++y)
        for (int x = 0; x < width(); ++x)
            image.setPixel(x, y, pixel(x, y));
    return image;
}

QRgb CDIB::pixel(int x, int y) const
{
    const int depth = header_.bitsPerPixel;
    // At 4 bits, x = 3 starts at bit 12: byte 1, shifted by 8 - 4 - 4 = 0, so its low half.
    const qint64 bit = qint64(x) * depth;
    const quint8* bytes = pixels_.constData() + y * stride_ + bit / 8;
    if (depth > 8) return qRgb(bytes[2], bytes[1], bytes[0]);
    // The leftmost pixel lies in the highest bits.
    return palette_[bytes[0] >> (8 - depth - bit % 8) & (palette_.size() - 1)];
}

} // namespace zephora
