// Reads pictures from files that anybody may have made: a small one can announce a picture for which there is no
// memory.
#pragma once

#include <QImage>

namespace zephora {

// The content tells the format, except for those without a mark of their own. A null image on failure.
QImage readPicture(QByteArray bytes, const QByteArray& format = {});
QImage readPictureFile(const QString& path);
// An icon file may hold several sizes: this is the largest.
QImage readIconFile(const QString& path);

} // namespace zephora
