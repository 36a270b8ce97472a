#include "support/Compositor.h"

#include "support/Pointer.h"

#include <QGuiApplication>

#include <xcb/xcb.h>

#include <cstdlib>
#include <memory>
#include <string>

namespace {

template <class Reply>
std::unique_ptr<Reply, decltype(&std::free)> owned(Reply* reply)
{
    return {reply, &std::free};
}

} // namespace

bool Compositor::isRunning()
{
    if (Pointer::isOnXWayland()) return true;
    if (QGuiApplication::platformName() != "xcb") return false;
    int screen = 0;
    const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> server(xcb_connect(nullptr, &screen),
                                                                              &xcb_disconnect);
    // It owns the selection of this name.
    const std::string name = "_NET_WM_CM_S" + std::to_string(screen);
    const auto atom = owned(
        xcb_intern_atom_reply(server.get(), xcb_intern_atom(server.get(), false, name.size(), name.data()), nullptr));
    if (!atom) return false;
    const auto selection =
        owned(xcb_get_selection_owner_reply(server.get(), xcb_get_selection_owner(server.get(), atom->atom), nullptr));
    return selection && selection->owner != XCB_NONE;
}
