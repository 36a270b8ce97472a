// The application-wide rule for the mouse wheel: what began as scrolling goes on scrolling, whatever comes under the
// pointer, and a slider, field or row of tabs turns only if the user has chosen it before. Nothing gets the keyboard
// from it. Both programs install it.
#pragma once

#include <QElapsedTimer>
#include <QEvent>
#include <QObject>
#include <QPointer>
#include <QWidget>

class WheelFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void noteFocus(QWidget* widget, const QEvent& event);
    bool mayTurn(QWidget* widget) const;

    QPointer<QWidget> openedWindow_; // until a key or a button is pressed in it
    QElapsedTimer sinceLastStep_;
    bool isFirstStep_ = false;
    QPointer<QWidget> turned_; // what the movement turns; null when it scrolls
};
