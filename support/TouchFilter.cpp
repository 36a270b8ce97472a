#include "support/TouchFilter.h"

#include <QGuiApplication>
#include <QTouchEvent>
#include <QWindow>

#include <limits>

namespace {

// The number under which Qt sees that finger, whichever it is: so a new one takes the place of one that was never
// lifted. No device gives it.
constexpr int kMouseFinger = std::numeric_limits<int>::max();

// The start of what X tells about a finger.
struct XTouch
{
    quint8 type;
    quint8 extension;
    quint16 sequence;
    quint32 length;
    quint16 event;
    quint16 device;
    quint32 time;
    quint32 finger;
    quint32 root;
    quint32 window;
};

} // namespace

TouchFilter::TouchFilter()
{
    qApp->installEventFilter(this);
    qApp->installNativeEventFilter(this);
}

bool TouchFilter::nativeEventFilter(const QByteArray& system, void* message, long*)
{
    constexpr quint8 kExtensionEvent = 35;
    constexpr quint16 kTouchEnd = 20;
    auto& touch = *static_cast<XTouch*>(message);
    if (system != "xcb_generic_event_t" || touch.type != kExtensionEvent || touch.event != kTouchEnd) return false;
    // A picker or menu has taken over every finger that was down. When its window is gone, Qt would drop the end of the
    // touch, and none would count any more.
    QWindow* other = nullptr;
    for (QWindow* window : QGuiApplication::topLevelWindows()) {
        if (!window->handle()) continue;
        if (window->winId() == touch.window) return false;
        other = window;
    }
    if (other) touch.window = quint32(other->winId());
    return false;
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
