/*
 * Finds out whether windows are blended: XWayland counts as yes, other platforms than X11 as no,
 * and on X11 the owner of a selection decides.
 */
#include "support/Compositor.h"

#include "support/Pointer.h"

#include <QByteArray>
#include <QGuiApplication>

#include <memory>

#include <X11/Xlib.h>

bool Compositor::isRunning()
{
    if (Pointer::isOnXWayland()) return true;
    if (QGuiApplication::platformName() != "xcb") return false;
    // A connection of its own, closed on every return.
    const std::unique_ptr<Display, decltype(&XCloseDisplay)> server(XOpenDisplay(nullptr), &XCloseDisplay);
    if (!server) return false;
    // It owns the selection of this name.
    const QByteArray name = "_NET_WM_CM_S" + QByteArray::number(DefaultScreen(server.get()));
    return XGetSelectionOwner(server.get(), XInternAtom(server.get(), name, False)) != None;
}
