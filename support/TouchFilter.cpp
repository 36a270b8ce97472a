#include "support/TouchFilter.h"

#include <QCoreApplication>
#include <QTouchEvent>

#include <limits>

namespace {

// The number under which Qt sees that finger, whichever it is: so a new one takes the place of one that was never
// lifted. No device gives it.
constexpr int kMouseFinger = std::numeric_limits<int>::max();

} // namespace

TouchFilter::TouchFilter()
{
    qApp->installEventFilter(this);
}

bool TouchFilter::eventFilter(QObject* object, QEvent* event)
{
    switch (event->type()) {
    case QEvent::Hide:
    case QEvent::TouchCancel:
        if (object == window_) window_ = nullptr;
        return false;
    case QEvent::TouchBegin:
    case QEvent::TouchUpdate:
    case QEvent::TouchEnd:
        break;
    default:
        return false;
    }
    // Widgets get the events after the window, with the new number.
    if (!object->isWindowType()) return false;
    isTouched_ = event->type() != QEvent::TouchEnd;
    auto& touch = *static_cast<QTouchEvent*>(event);
    QList<QTouchEvent::TouchPoint> points = touch.touchPoints();
    if (event->type() == QEvent::TouchBegin) {
        // While that finger is down, a touch begins only in another window, and Qt 5.15.15 would give it the mouse.
        if (window_ && window_ != object) return true;
        window_ = object;
        finger_ = points.first().id();
    }
    for (QTouchEvent::TouchPoint& point : points) {
        if (point.id() != finger_) continue;
        point.setId(kMouseFinger);
        if (point.state() == Qt::TouchPointReleased) window_ = nullptr;
    }
    touch.setTouchPoints(points);
    return false;
}
