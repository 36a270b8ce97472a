#include "support/dialogs/WindowPlacement.h"

#include <QGuiApplication>
#include <QScreen>
#include <QWidget>

namespace {

QMargins frameOf(const QWidget& window)
{
    const QRect outer = window.frameGeometry();
    const QRect inner = window.geometry();
    // While KDE puts the frame around a window, Qt reports one of a single pixel.
    if (!outer.contains(inner)) return {};
    return {inner.left() - outer.left(), inner.top() - outer.top(), outer.right() - inner.right(),
            outer.bottom() - inner.bottom()};
}

// Of several screens, Qt gives the whole area, panels included. They are on the first screen, as a rule.
QRect areaWithoutPanels(const QScreen& screen)
{
    constexpr int kPanelHeight = 60;
    const bool isFirstOfSeveral = screen.virtualSiblings().size() > 1 && &screen == QGuiApplication::primaryScreen();
    return screen.availableGeometry().adjusted(0, 0, 0, isFirstOfSeveral ? -kPanelHeight : 0);
}

} // namespace

QRect roomOnScreen(const QWidget& dialog)
{
    // A window gets its frame after its show event; until then its parent's tells what to expect.
    QMargins frame = frameOf(dialog);
    // Window managers put the frame around a new window in this corner, and only then bring it to its place.
    if (!frame.isNull() && dialog.geometry().topLeft().isNull()) return {};
    if (frame.isNull() && dialog.parentWidget()) frame = frameOf(*dialog.parentWidget()->window());
    return areaWithoutPanels(*dialog.screen()).marginsRemoved(frame);
}

void keepOnScreen(QWidget& dialog)
{
    if (!dialog.isVisible()) return;
    const QRect room = roomOnScreen(dialog);
    if (room.isEmpty()) return; // while the screens change
    QRect place(dialog.geometry().topLeft(), dialog.size().boundedTo(room.size()).expandedTo(dialog.minimumSize()));
    place.moveBottomRight({qMin(place.right(), room.right()), qMin(place.bottom(), room.bottom())});
    place.moveTopLeft({qMax(place.left(), room.left()), qMax(place.top(), room.top())});
    if (place != dialog.geometry()) dialog.setGeometry(place);
}
