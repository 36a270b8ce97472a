#include "support/Pointer.h"

#include <QCursor>
#include <QGuiApplication>

bool Pointer::isOnXWayland()
{
    return QGuiApplication::platformName() == "xcb" && !qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY");
}

void Pointer::moveTo(const QPoint& globalPosition)
{
    // A Wayland desktop moves only a hidden one. The program alone would believe that a visible one has moved.
    QGuiApplication::setOverrideCursor(Qt::BlankCursor);
    QCursor::setPos(globalPosition);
    QGuiApplication::restoreOverrideCursor();
}
