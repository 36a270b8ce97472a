#include "editor/support/PictureReader.h"

#include "editor/support/WholeFile.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>
#include <QtEndian>

#include <algorithm>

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

QByteArray suffixOf(const QString& path)
{
    return QFileInfo(path).suffix().toLower().toLatin1();
}

} // namespace

QImage readPicture(QByteArray bytes, const QByteArray& format)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, format);
    return isReadableSize(reader) && !holdsHugePng(bytes) ? reader.read() : QImage();
}

QImage readPictureFile(const QString& path)
{
    return readPicture(readFileContent(path).value_or(QByteArray()), suffixOf(path));
}

QImage readIconFile(const QString& path)
{
    QByteArray bytes = readFileContent(path).value_or(QByteArray());
    if (holdsHugePng(bytes)) return {};
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, suffixOf(path));
    QImage largest;
    do {
        if (!isReadableSize(reader)) return {};
        if (const QImage image = reader.read(); image.width() > largest.width()) largest = image;
    } while (reader.jumpToNextImage());
    return largest;
}

} // namespace zephora
