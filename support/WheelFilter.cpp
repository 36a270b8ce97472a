#include "support/WheelFilter.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QEvent>
#include <QScrollBar>
#include <QSlider>
#include <QWindow>

namespace {

// A longer pause ends a movement of the wheel.
constexpr int kPause = 400; // milliseconds

bool isFader(const QObject* object)
{
    return object->inherits("QControlChannel");
}

// Whether the wheel changes a value of it.
bool isTurnable(const QObject* object)
{
    return isFader(object) || qobject_cast<const QAbstractSpinBox*>(object) || qobject_cast<const QComboBox*>(object) ||
           (qobject_cast<const QAbstractSlider*>(object) && !qobject_cast<const QScrollBar*>(object));
}

} // namespace

bool WheelFilter::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() != QEvent::Wheel) return false;
    // A step reaches the window first, then the widget under the pointer, and its parents until one takes it.
    if (qobject_cast<QWindow*>(object)) {
        isFirstStep_ = !sinceLastStep_.isValid() || sinceLastStep_.elapsed() > kPause;
        sinceLastStep_.start();
        if (isFirstStep_) {
            focus_ = QApplication::focusWidget();
            turned_ = nullptr;
        }
        return false;
    }
    if (!isTurnable(object)) return false;
    auto* widget = static_cast<QWidget*>(object);
    if (isFirstStep_ && mayTurn(widget)) turned_ = widget;
    if (widget == turned_) return false;
    event->ignore();
    return true;
}

bool WheelFilter::mayTurn(QWidget* widget) const
{
    // Faders know themselves whether they are selected.
    return isFader(widget) || widget == focus_ || widget->isAncestorOf(focus_);
}
