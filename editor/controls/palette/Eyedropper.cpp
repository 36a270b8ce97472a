/*
 * Picks a colour by holding the mouse capture between two presses. The first press takes the
 * capture, shows the pipette and emits armed; the second reads the pixel under the pointer,
 * releases the capture and emits picked. Being armed isn't stored but read from hasCapture(), and
 * the cursor set on arming is taken back in onCaptureLost().
 */
#include "editor/controls/palette/Eyedropper.h"

#include "editor/controls/basic/Pictures.h"
#include "editor/controls/palette/CellGrid.h"
#include "support/Pointer.h"

#include <QApplication>
#include <QPainter>
#include <QScreen>

#include <utility>

namespace zephora {
namespace {

// Only a real X server lets a program read the whole screen. Elsewhere the colour is invalid outside our own windows.
QColor colorOnScreen(const QPoint& point)
{
    const bool isReadable = QGuiApplication::platformName() == "xcb" && !Pointer::isOnXWayland();
    QPixmap pixel;
    if (QScreen* screen = QGuiApplication::screenAt(point); screen && isReadable) {
        // grabWindow() counts from the screen's own corner: on a screen that starts at x 1920,
        // 2000 becomes 80.
        const QPoint local = point - screen->geometry().topLeft();
        pixel = screen->grabWindow(0, local.x(), local.y(), 1, 1);
    } else if (QWidget* window = QApplication::topLevelAt(point)) {
        pixel = window->grab({window->mapFromGlobal(point), QSize(1, 1)});
    }
    return pixel.isNull() ? QColor() : pixel.toImage().pixelColor(0, 0);
}

} // namespace

Eyedropper::Eyedropper(QWidget* parent) : DrawnControl(parent)
{
    setFixedSize(30, 26);
}

Eyedropper::~Eyedropper()
{
    releaseCapture();
}

void Eyedropper::paintLive(QPainter& painter)
{
    if (hot_ || hasCapture())
        drawHighlight(painter, rect(), hasCapture());
    else
        drawNeutralButton(painter, rect());
    painter.drawPixmap(3, 1, editorPicture("cursors/pipette"));
}

void Eyedropper::hideEvent(QHideEvent*)
{
    releaseCapture();
}

void Eyedropper::onMousePress(const MouseInput& mouse)
{
    // Once armed, any button picks. A colour that can't be read still disarms, but emits nothing.
    if (hasCapture()) {
        const QColor color = colorOnScreen(mouse.globalPoint);
        releaseCapture();
        if (color.isValid()) emit picked(color);
    } else if (mouse.isLeft() || (mouse.isRight() && acceptsRightButton)) {
        captureMouse();
        // Qt stacks override cursors, so each one set needs its own restore.
        QApplication::setOverrideCursor(pipetteCursor());
        update();
        emit armed(mouse.button);
    }
}

void Eyedropper::onMouseMove(const MouseInput& mouse)
{
    const bool isOver = rect().contains(mouse.point);
    if (std::exchange(hot_, isOver) != isOver) update();
}

void Eyedropper::onMouseLeave()
{
    hot_ = false;
    update();
}

void Eyedropper::onCaptureLost()
{
    QApplication::restoreOverrideCursor();
    update();
}

} // namespace zephora
