// The pictures that are built into the editor, listed in the tables of artwork/editor. GUI thread only.
#pragma once

#include <QCursor>
#include <QIcon>
#include <QPixmap>

namespace zephora {

// The picture that a table calls "editor/NAME.png", in the density of the screen; null if there is none. Cached.
QPixmap editorPicture(const QString& name);
// The same in both densities, for buttons and menus.
QIcon editorIcon(const QString& name);

// The picture of an icon file in that size, in the density of the screen; null if it can't be read.
QPixmap loadIcon(const QString& path, int size);

// The size in which a picture is drawn, whatever its density.
QSize logicalSize(const QPixmap& picture);

// The cursor of the eyedroppers.
QCursor pipetteCursor();

// Tints an icon: each colour channel becomes max(0, pixel + colour - 255), and the result is opaque.
QPixmap colorizeIcon(const QPixmap& icon, const QColor& color);

} // namespace zephora
