#include "editor/support/PictureReader.h"

#include "editor/support/WholeFile.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>
#include <QtEndian>

#include <algorithm>
#include <tuple>

namespace zephora {
namespace {

constexpr int kLargestSide = 8192;

bool isReadableSize(const QImageReader& reader)
{
    const QSize size = reader.size();
    return std::max(size.width(), size.height()) <= kLargestSide;
}

// For PNG pictures inside an icon file the reader tells the size that the icon's header claims.
bool holdsHugePng(const QByteArray& bytes)
{
    constexpr char kMark[] = "\x89PNG\r\n\x1a\n";
    constexpr int kWidthOffset = 16;
    constexpr int kHeightOffset = 20;
    const auto side = [&bytes](int at) { return qFromBigEndian<quint32>(bytes.mid(at, 4).leftJustified(4).data()); };
    for (int at = bytes.indexOf(kMark); at >= 0; at = bytes.indexOf(kMark, at + 1))
        if (std::max(side(at + kWidthOffset), side(at + kHeightOffset)) > kLargestSide) return true;
    return false;
}

// The bits of a pixel as they were in an icon file, which Qt notes in the picture.
int depthOf(const QImage& picture)
{
    constexpr int kDepthOfPng = 32;
    const QString depth = picture.text(QStringLiteral("_q_icoOrigDepth"));
    return depth.isEmpty() ? kDepthOfPng : depth.toInt();
}

QByteArray suffixOf(const QString& path)
{
    return QFileInfo(path).suffix().toLower().toLatin1();
}

} // namespace

QImage readPicture(QByteArray bytes, const QByteArray& format)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, format);
    const QImage picture = isReadableSize(reader) && !holdsHugePng(bytes) ? reader.read() : QImage();
    return picture.isNull() && !format.isEmpty() ? readPicture(bytes) : picture;
}

QImage readPictureFile(const QString& path)
{
    return readPicture(readFileContent(path).value_or(QByteArray()), suffixOf(path));
}

QImage readBestPicture(QByteArray bytes, const QByteArray& format, int width)
{
    if (holdsHugePng(bytes)) return {};
    const auto fitness = [width](const QImage& image) {
        const bool isWideEnough = image.width() >= width;
        return std::tuple(isWideEnough, isWideEnough ? -image.width() : image.width(), depthOf(image));
    };
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, format);
    QImage best;
    do {
        if (!isReadableSize(reader)) return {};
        if (const QImage image = reader.read(); fitness(image) > fitness(best)) best = image;
    } while (reader.jumpToNextImage());
    return best.isNull() && !format.isEmpty() ? readBestPicture(bytes, {}, width) : best;
}

QImage readIconFile(const QString& path)
{
    return readBestPicture(readFileContent(path).value_or(QByteArray()), suffixOf(path), kLargestSide);
}

} // namespace zephora
