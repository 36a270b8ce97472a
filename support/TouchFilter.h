// Keeps touch screens alive. Qt makes mouse events from one finger at a time, and from no other one before it has seen
// that one lifted. It never sees this if the window that was touched has gone meanwhile, as a picker does at a tap
// beside it. One exists per process, in main; GUI thread.
#pragma once

#include <QAbstractNativeEventFilter>
#include <QObject>
#include <QPointer>

class TouchFilter : public QObject, public QAbstractNativeEventFilter
{
public:
    TouchFilter();

    bool eventFilter(QObject* object, QEvent* event) override;
    bool nativeEventFilter(const QByteArray& system, void* message, long* result) override;

private:
    QPointer<QObject> window_; // that the finger touches whose events become those of the mouse
    int finger_ = 0;
};
