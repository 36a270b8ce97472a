#include "support/WheelFilter.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QEvent>
#include <QScrollBar>
#include <QSlider>
#include <QTabBar>
#include <QWheelEvent>
#include <QWindow>

namespace {

// A longer pause ends a movement of the wheel.
constexpr int kPause = 400; // milliseconds

// Set on a widget that has the focus from its window's opening, until the user chooses it.
constexpr char kGivenFocus[] = "givenFocus";

void setGivenFocus(QWidget* widget, bool isGiven)
{
    if (widget && widget->property(kGivenFocus).toBool() != isGiven) widget->setProperty(kGivenFocus, isGiven);
}

// Whether the focus is only back from another window or a menu.
bool isReturning(const QEvent& focusIn)
{
    const Qt::FocusReason reason = static_cast<const QFocusEvent&>(focusIn).reason();
    return reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason;
}

bool isModifier(const QEvent& press)
{
    const int key = press.type() == QEvent::KeyPress ? static_cast<const QKeyEvent&>(press).key() : 0;
    return (key >= Qt::Key_Shift && key <= Qt::Key_Alt) || key == Qt::Key_Super_L || key == Qt::Key_Super_R;
}

// The pan/tilt pad is turned like a fader.
bool isFader(const QObject* object)
{
    return object->inherits("QControlChannel") || object->inherits("QControlPanTilt");
}

// Whether the wheel changes a value of it.
bool isTurnable(const QObject* object)
{
    return isFader(object) || qobject_cast<const QAbstractSpinBox*>(object) || qobject_cast<const QComboBox*>(object) ||
           qobject_cast<const QTabBar*>(object) ||
           (qobject_cast<const QAbstractSlider*>(object) && !qobject_cast<const QScrollBar*>(object));
}

// Qt would give the keyboard to a list or field that the wheel comes upon, and the next key would change something
// there.
void keepKeyboard(const QPoint& globalPoint)
{
    for (QWidget* widget = QApplication::widgetAt(globalPoint); widget; widget = widget->parentWidget())
        if (widget->focusPolicy() == Qt::WheelFocus) widget->setFocusPolicy(Qt::StrongFocus);
}

} // namespace

bool WheelFilter::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() != QEvent::Wheel) {
        if (object->isWidgetType()) noteFocus(static_cast<QWidget*>(object), *event);
        return false;
    }
    // A step reaches the window first, then the widget under the pointer, and its parents until one takes it.
    if (qobject_cast<QWindow*>(object)) {
        keepKeyboard(static_cast<QWheelEvent*>(event)->globalPosition().toPoint());
        isFirstStep_ = !sinceLastStep_.isValid() || sinceLastStep_.elapsed() > kPause;
        sinceLastStep_.start();
        if (isFirstStep_) turned_ = nullptr;
        return false;
    }
    if (!isTurnable(object)) return false;
    auto* widget = static_cast<QWidget*>(object);
    if (isFirstStep_ && mayTurn(widget)) turned_ = widget;
    if (widget == turned_) return false;
    event->ignore();
    return true;
}

void WheelFilter::noteFocus(QWidget* widget, const QEvent& event)
{
    switch (event.type()) {
    case QEvent::Show:
        if (widget->isWindow() && widget->windowType() != Qt::ToolTip) openedWindow_ = widget;
        break;
    case QEvent::KeyPress:
    case QEvent::MouseButtonPress:
        if (widget->window() == openedWindow_) openedWindow_ = nullptr;
        // A modifier alone chooses nothing: the desktop may take the next key, as in Alt+Tab.
        if (isModifier(event)) break;
        setGivenFocus(widget, false);
        setGivenFocus(widget->parentWidget(), false); // of a field's box for typing
        break;
    case QEvent::FocusIn:
        if (const bool isOpening = widget->window() == openedWindow_; isOpening || !isReturning(event))
            setGivenFocus(widget, isOpening);
        break;
    default:
        break;
    }
}

bool WheelFilter::mayTurn(QWidget* widget) const
{
    const QWidget* const focus = QApplication::focusWidget();
    // Faders know themselves whether they are selected.
    return isFader(widget) ||
           (focus && !focus->property(kGivenFocus).toBool() && (widget == focus || widget->isAncestorOf(focus)));
}
