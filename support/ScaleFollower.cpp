#include "support/ScaleFollower.h"

#include "support/dialogs/WindowPlacement.h"

#include <QApplication>
#include <QMoveEvent>
#include <QResizeEvent>
#include <QScreen>
#include <QTimer>
#include <QWidget>
#include <QWindow>

#include <utility>

namespace {

constexpr int kScreenChange = 1000; // milliseconds

void updateSizes()
{
    for (QWidget* widget : QApplication::topLevelWidgets()) {
        QWindow* const window = widget->windowHandle();
        if (!window || !widget->isVisible()) continue;
        // Of a picker or a menu only a part would be seen.
        if (widget->windowType() == Qt::Popup) {
            widget->close();
            continue;
        }
        QResizeEvent resized(window->size(), widget->size());
        QCoreApplication::sendEvent(window, &resized);
        QMoveEvent moved(window->position(), widget->pos());
        QCoreApplication::sendEvent(window, &moved);
        // Its contents may need more than that.
        widget->resize(widget->size());
        if (!widget->isMaximized() && !widget->isFullScreen()) keepOnScreen(*widget);
    }
}

} // namespace

ScaleFollower::ScaleFollower() : scale_(QGuiApplication::primaryScreen()->devicePixelRatio())
{
    for (QScreen* screen : QGuiApplication::screens())
        follow(screen);
    connect(qApp, &QGuiApplication::screenAdded, this, &ScaleFollower::follow);
}

void ScaleFollower::follow(QScreen* screen)
{
    // Queued, since the screen itself gets its new size after the signal.
    connect(screen, &QScreen::logicalDotsPerInchChanged, this, &ScaleFollower::update, Qt::QueuedConnection);
}

void ScaleFollower::update()
{
    // A few dots per inch more, as with a projector, don't change it.
    const QScreen& screen = *QGuiApplication::primaryScreen();
    const qreal scale = screen.devicePixelRatio();
    if (std::exchange(scale_, scale) == scale) return;
    updateSizes();
    // When a screen comes or goes as well, there is no room for a moment, and the windows stay as they are.
    if (screen.availableGeometry().isEmpty()) QTimer::singleShot(kScreenChange, this, updateSizes);
}
