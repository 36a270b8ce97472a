#include "support/HeldKeyFilter.h"

#include <QApplication>
#include <QKeyEvent>

namespace {

// When the last key was released, or seemed so.
ulong lastRelease = 0;

} // namespace

bool HeldKeyFilter::isRepeat(const QKeyEvent& press)
{
    // X tells of a key that repeats as released and pressed again in the same moment, and Qt often doesn't see that the
    // two belong together. Made events have no time.
    return press.isAutoRepeat() || (press.timestamp() != 0 && press.timestamp() == lastRelease);
}

bool HeldKeyFilter::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
    const auto& key = *static_cast<QKeyEvent*>(event);
    if (event->type() == QEvent::KeyRelease) {
        lastRelease = key.timestamp();
        return false;
    }
    QWidget* const dialog = QApplication::activeModalWidget();
    QWidget* const window = dialog ? dialog : QApplication::activeWindow();
    if (!isRepeat(key)) pressedWindow_ = window;
    // Keys reach a window first, where they may play the show.
    return object->isWidgetType() && window != pressedWindow_;
}
