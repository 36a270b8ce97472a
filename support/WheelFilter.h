// The application-wide rule for the mouse wheel: what began as scrolling goes on scrolling, whatever comes under the
// pointer, and a slider or field turns only if it was chosen before. Both programs install it.
#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QPointer>
#include <QWidget>

class WheelFilter : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject* object, QEvent* event) override;

private:
    bool mayTurn(QWidget* widget) const;

    QElapsedTimer sinceLastStep_;
    bool isFirstStep_ = false;
    QPointer<QWidget> focus_;  // before the movement, which may give the focus away
    QPointer<QWidget> turned_; // what the movement turns; null when it scrolls
};
