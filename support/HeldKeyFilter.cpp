#include "support/HeldKeyFilter.h"

#include <QApplication>
#include <QKeyEvent>

bool HeldKeyFilter::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
    const auto& key = *static_cast<QKeyEvent*>(event);
    if (event->type() == QEvent::KeyRelease) {
        released_ = key.timestamp();
        return false;
    }
    // X tells of a key that repeats as released and pressed again in the same moment, and Qt often doesn't see that the
    // two belong together. Made events have no time.
    const bool isRepeat = key.isAutoRepeat() || (key.timestamp() != 0 && key.timestamp() == released_);
    QWidget* const dialog = QApplication::activeModalWidget();
    QWidget* const window = dialog ? dialog : QApplication::activeWindow();
    if (!isRepeat) pressedWindow_ = window;
    // Keys reach a window first, where they may play the show.
    return object->isWidgetType() && window != pressedWindow_;
}
