// Mouse gestures on a control, in its own coordinates.
#pragma once

#include <QApplication>
#include <QMouseEvent>
#include <QWidget>

// Qt keeps the button that caused an event apart from the buttons that are down. A press reports
// the button as both, a move only as held, and a release only as the cause. The event is delivered
// synchronously, so the widget has handled it when this returns.
inline void sendMouse(QWidget& widget, QEvent::Type type, const QPoint& point, Qt::MouseButton button = Qt::LeftButton)
{
    const bool isMove = type == QEvent::MouseMove;
    const Qt::MouseButtons held = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::MouseButtons(button);
    QMouseEvent event(type, point, widget.mapToGlobal(point), isMove ? Qt::NoButton : button, held, Qt::NoModifier);
    QApplication::sendEvent(&widget, &event);
}

inline void press(QWidget& widget, const QPoint& point)
{
    sendMouse(widget, QEvent::MouseButtonPress, point);
}

inline void moveTo(QWidget& widget, const QPoint& point)
{
    sendMouse(widget, QEvent::MouseMove, point);
}

inline void release(QWidget& widget, const QPoint& point)
{
    sendMouse(widget, QEvent::MouseButtonRelease, point);
}

inline void click(QWidget& widget, const QPoint& point)
{
    moveTo(widget, point);
    press(widget, point);
    release(widget, point);
}

// The pointer jumps to `to` in a single move, so a control under test sees no positions in
// between.
inline void drag(QWidget& widget, const QPoint& from, const QPoint& to)
{
    moveTo(widget, from);
    press(widget, from);
    moveTo(widget, to);
    release(widget, to);
}
