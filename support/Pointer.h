// The pointer, and what a program may do with it on the desktop that it runs on. GUI thread.
#pragma once

class QPoint;

namespace Pointer {

// Whether this is an X11 program on a Wayland desktop, as on GNOME. Of the screen it sees only its own windows, and a
// pointer that it moves from outside of them comes back.
bool isOnXWayland();

void moveTo(const QPoint& globalPosition);

} // namespace Pointer
