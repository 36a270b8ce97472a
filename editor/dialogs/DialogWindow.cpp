#include "editor/dialogs/DialogWindow.h"

#include "editor/controls/basic/Painting.h"

#include <QPainter>
#include <QScreen>
#include <QWidget>

namespace zephora {

void keepOnScreen(QWidget& dialog)
{
    if (!dialog.isVisible()) return;
    const QRect screen = dialog.screen()->availableGeometry();
    const QRect frame = dialog.frameGeometry();
    const int top = qMax(screen.top(), bottomEdge(screen) - frame.height());
    if (top < frame.top()) dialog.move(frame.left(), top);
}

void paintPaletteGround(QWidget& dialog, const QColor& bandStart)
{
    constexpr int kBandHeight = 10;
    QPainter painter(&dialog);
    painter.fillRect(dialog.rect(), kViewGround);
    fillHorizontalGradient(painter, {0, 0, dialog.width(), kBandHeight}, {bandStart, kViewGround});
}

} // namespace zephora
