#include "support/dialogs/WindowPlacement.h"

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

} // namespace

QRect roomOnScreen(const QWidget& dialog)
{
    // A window gets its frame after its show event; until then its parent's tells what to expect.
    QMargins frame = frameOf(dialog);
    if (frame.isNull() && dialog.parentWidget()) frame = frameOf(*dialog.parentWidget()->window());
    return dialog.screen()->availableGeometry().marginsRemoved(frame);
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
