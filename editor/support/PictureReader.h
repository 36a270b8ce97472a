// Reads pictures from files that anybody may have made: a small one can announce a picture for which there is no
// memory.
#pragma once

#include <QImage>

namespace zephora {

// The format is that of the file's ending. If it is the wrong one, the content tells. A null image on failure.
QImage readPicture(QByteArray bytes, const QByteArray& format = {});
QImage readPictureFile(const QString& path);
// Of the pictures in an icon file, the smallest that is at least so wide, or else the largest.
QImage readBestPicture(QByteArray bytes, const QByteArray& format, int width);
// The largest.
QImage readIconFile(const QString& path);

} // namespace zephora
