// The application-wide rule for a key that is held a little too long: it answers no dialog that has opened, or come to
// light, since it was pressed. Both programs install it.
#pragma once

#include <QObject>
#include <QPointer>
#include <QWidget>

class HeldKeyFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    QPointer<QWidget> pressedDialog_; // in which the last key was pressed; null in a window
    ulong released_ = 0;              // when the last key was released, or seemed so
};
