#include "editor/support/PictureReader.h"

#include "editor/support/WholeFile.h"

#include <QBuffer>
#include <QFileInfo>
#include <QImageReader>

#include <algorithm>

namespace zephora {

bool isReadableSize(const QImageReader& reader)
{
    constexpr int kLargestSide = 8192;
    const QSize size = reader.size();
    return std::max(size.width(), size.height()) <= kLargestSide;
}

QImage readPicture(QByteArray bytes, const QByteArray& format)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, format);
    return isReadableSize(reader) ? reader.read() : QImage();
}

QImage readPictureFile(const QString& path)
{
    return readPicture(readFileContent(path).value_or(QByteArray()), QFileInfo(path).suffix().toLower().toLatin1());
}

} // namespace zephora
