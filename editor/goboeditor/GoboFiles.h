// The files of the gobo editor. A gobo is a scrambled PNG, "G<name>.evg", with an icon "G<name>.ico" beside it. Every
// file is complete in memory before it replaces the old one.
#pragma once

#include "editor/goboeditor/CAlphaBitmap.h"

namespace zephora {

// The path with a "G" before the file's name, unless it begins with one.
QString goboPathFor(const QString& chosen);

// These return false if nothing was written: there is no picture, the format can't be written here, or the disk fails.
// A gobo must show something. One that lets all light through is a white disc.
bool writeGoboFile(const CAlphaBitmap& picture, const QString& path);
bool writeGoboIcon(const CAlphaBitmap& picture, const QString& goboPath);
// Whether the path's extension is that of a format that can be written.
bool namesPictureFormat(const QString& path);
// In the format that the extension names.
bool exportPicture(const CAlphaBitmap& picture, const QString& path);

// These return a null picture for a file that can't be read.
CAlphaBitmap readGoboFile(const QString& path);
// A BMP file keeps its size and is cut off; all others are scaled to the picture.
CAlphaBitmap importPicture(const QString& path);

} // namespace zephora
