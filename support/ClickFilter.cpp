#include "support/ClickFilter.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QHeaderView>
#include <QLineEdit>
#include <QMouseEvent>
#include <QSlider>
#include <QSplitterHandle>
#include <QWidget>

#include <utility>

namespace {

constexpr char kDeletes[] = "deletes";

// How far a hand slips in any direction while it clicks. It is less than a letter, which can still be selected.
constexpr int kSlip = 3; // pixels

bool isDeleting(const QWidget& widget)
{
    // Qt makes the crosses of tabs.
    return widget.property(kDeletes).toBool() || widget.inherits("CloseButton");
}

// The header of a table is a list as well, and its columns are dragged by the pixel.
bool isInList(const QWidget& widget)
{
    return qobject_cast<const QAbstractItemView*>(widget.parent()) &&
           !qobject_cast<const QHeaderView*>(widget.parent());
}

// What is made for movements of a few pixels.
bool isDraggedFinely(const QWidget& widget)
{
    return qobject_cast<const QLineEdit*>(&widget) || qobject_cast<const QSlider*>(&widget);
}

} // namespace

void ClickFilter::markDeleting(QWidget* button)
{
    button->setProperty(kDeletes, true);
}

bool ClickFilter::eventFilter(QObject* object, QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
        if (object->isWindowType()) return filterWindow(object, *static_cast<QMouseEvent*>(event));
        return object->isWidgetType() && filterWidget(*static_cast<QWidget*>(object), event->type());
    case QEvent::Show:
    case QEvent::Hide:
        if (auto* widget = qobject_cast<QWidget*>(object);
            widget && widget->isWindow() && widget->windowType() != Qt::ToolTip)
            noteWindow(*widget, event->type() == QEvent::Show);
        return false;
    default:
        return false;
    }
}

void ClickFilter::noteWindow(QWidget& window, bool isOpen)
{
    if (isOpen)
        openedWindow_ = &window;
    else if (openedWindow_ == &window)
        openedWindow_ = nullptr;
    else
        hasClosedWindow_ = true;
}

bool ClickFilter::filterWindow(QObject* window, const QMouseEvent& event)
{
    if (event.type() == QEvent::MouseButtonPress) {
        // Before a double-click comes a press that says so.
        const bool isSecond = event.flags() & Qt::MouseEventCreatedDoubleClick;
        // An open menu or list takes every press, wherever it is.
        QObject* const popup = QApplication::activePopupWidget();
        QObject* const receiver = popup ? popup : window;
        isStray_ = isSecond && (openedWindow_ || hasClosedWindow_ || receiver != pressedWindow_);
        if (!isSecond) {
            openedWindow_ = nullptr;
            hasClosedWindow_ = false;
        }
        pressedWindow_ = receiver;
        pressPoint_ = event.globalPos();
        isTrembling_ = isSlipping_ = true;
    }
    const QPoint way = event.globalPos() - pressPoint_;
    const bool isHeld = event.buttons() || event.type() == QEvent::MouseButtonRelease;
    isTrembling_ = isTrembling_ && isHeld && way.manhattanLength() < QApplication::startDragDistance();
    isSlipping_ = isSlipping_ && isHeld && qMax(qAbs(way.x()), qAbs(way.y())) <= kSlip;
    return event.type() == QEvent::MouseButtonRelease ? std::exchange(isStray_, false) : isStray_;
}

bool ClickFilter::filterWidget(const QWidget& widget, QEvent::Type event) const
{
    const bool isRelease = event == QEvent::MouseButtonRelease;
    // A splitter may move only with the release.
    if (qobject_cast<const QSplitterHandle*>(&widget)) return isTrembling_ && (isRelease || event == QEvent::MouseMove);
    if (isRelease) return isTrembling_ && openedWindow_ && widget.window() == openedWindow_;
    if (event == QEvent::MouseButtonDblClick) return isDeleting(widget);
    if (event != QEvent::MouseMove) return false;
    return (isTrembling_ && isInList(widget)) || (isSlipping_ && isDraggedFinely(widget));
}
