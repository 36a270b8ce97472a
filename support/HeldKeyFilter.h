// The application-wide rule for a key that is held a little too long: it does nothing in a dialog that it has opened,
// nor in the window behind a dialog or list that it has closed. Both programs install it. A window that gets a key is
// the active one from then on, if Qt knows of none.
#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

class QKeyEvent;

// Which key of the keyboard it was. A code alone doesn't tell: with Shift in between, "1" is released as "!".
int physicalKey(const QKeyEvent& event);

class HeldKeyFilter : public QObject
{
public:
    using QObject::QObject;

    // Whether the press comes from a key that is still held. Under X, Qt itself misses most of these.
    static bool isRepeat(const QKeyEvent& press);

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QPointer<QWidget> pressedWindow_; // in which the last key was pressed
};
