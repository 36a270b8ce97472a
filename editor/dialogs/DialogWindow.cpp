/*
 * Paints the ground before the band, because the fill covers the whole dialog and would hide a
 * band painted earlier.
 */
#include "editor/dialogs/DialogWindow.h"

#include "editor/controls/basic/Painting.h"

#include <QPainter>
#include <QWidget>

namespace zephora {

void paintPaletteGround(QWidget& dialog, const QColor& bandStart)
{
    constexpr int kBandHeight = 10;
    QPainter painter(&dialog);
    painter.fillRect(dialog.rect(), kViewGround);
    fillHorizontalGradient(painter, {0, 0, dialog.width(), kBandHeight}, {bandStart, kViewGround});
}

} // namespace zephora
