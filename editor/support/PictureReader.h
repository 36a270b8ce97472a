// Reads pictures from files that anybody may have made: a small one can announce a picture for which there is no
// memory.
#pragma once

#include <QImage>

class QImageReader;

namespace zephora {

// Whether the reader's next picture is of a size that we read.
bool isReadableSize(const QImageReader& reader);

// The content tells the format, except for those without a mark of their own. A null image on failure.
QImage readPicture(QByteArray bytes, const QByteArray& format = {});
QImage readPictureFile(const QString& path);

} // namespace zephora
