#include "support/ClickFilter.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QContextMenuEvent>
#include <QDragEnterEvent>
#include <QHeaderView>
#include <QLineEdit>
#include <QMouseEvent>
#include <QScreen>
#include <QSlider>
#include <QSplitterHandle>
#include <QWidget>
#include <QWindow>

#include <utility>

namespace {

constexpr char kCountsOnce[] = "countsOnce";

// How far a hand slips in any direction while it clicks. It is less than a letter, which can still be selected.
constexpr int kSlip = 3; // pixels

bool countsOnce(const QWidget& widget)
{
    // Qt makes the crosses of tabs.
    return widget.property(kCountsOnce).toBool() || widget.inherits("CloseButton");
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
    return qobject_cast<const QLineEdit*>(&widget) || qobject_cast<const QSlider*>(&widget) ||
           qobject_cast<const QSplitterHandle*>(&widget);
}

void sendPress(QWidget& widget, const QMouseEvent& event)
{
    QMouseEvent press(QEvent::MouseButtonPress, event.localPos(), event.windowPos(), event.screenPos(), event.button(),
                      event.buttons(), event.modifiers(), event.source());
    QApplication::sendEvent(&widget, &press);
}

} // namespace

void ClickFilter::countOnce(QWidget* button)
{
    button->setProperty(kCountsOnce, true);
}

bool ClickFilter::eventFilter(QObject* object, QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
        if (object->isWindowType()) return filterWindow(object, *static_cast<QMouseEvent*>(event));
        return object->isWidgetType() &&
               filterWidget(*static_cast<QWidget*>(object), *static_cast<QMouseEvent*>(event));
    case QEvent::ContextMenu:
        return static_cast<QContextMenuEvent*>(event)->reason() == QContextMenuEvent::Mouse &&
               (QApplication::mouseButtons() & ~Qt::RightButton);
    case QEvent::DragEnter:
        // Qt drops what is dragged with the release of any button, unless a filter that came later takes it.
        if (!std::exchange(isCarrying_, static_cast<QDragEnterEvent*>(event)->source() != nullptr))
            qApp->installEventFilter(this);
        return false;
    case QEvent::Show:
        if (auto* widget = qobject_cast<QWidget*>(object);
            widget && widget->isWindow() && widget->windowType() != Qt::ToolTip)
            openedWindow_ = widget;
        return false;
    default:
        return false;
    }
}

bool ClickFilter::filterWindow(QObject* window, const QMouseEvent& event)
{
    // A second button changes nothing about what the first one does.
    if (event.type() == QEvent::MouseButtonPress && event.buttons() == event.button()) {
        // Before a double-click comes a press that says so.
        const bool isSecond = event.flags() & Qt::MouseEventCreatedDoubleClick;
        // An open menu or list takes every press, whatever lies under the pointer.
        const QWidget* const popup = QApplication::activePopupWidget();
        if (popup) window = QGuiApplication::topLevelAt(event.globalPos());
        isStray_ = isSecond && (window != pressedWindow_ || (popup && popup == openedWindow_));
        isFirstHere_ = isSecond && isTaken_ && !popup;
        isTaken_ = popup;
        openedWindow_ = nullptr;
        pressedWindow_ = window;
        pressPoint_ = event.globalPos();
        isTrembling_ = isSlipping_ = true;
    }
    isCarrying_ = isCarrying_ && event.buttons();
    if (isCarrying_ && event.type() == QEvent::MouseButtonRelease) return true;
    const QPoint way = event.globalPos() - pressPoint_;
    // The release may never arrive, if another window has opened meanwhile.
    const bool isHeld = event.buttons() || event.type() == QEvent::MouseButtonRelease;
    isStray_ = isStray_ && isHeld;
    isTrembling_ = isTrembling_ && isHeld && way.manhattanLength() < QApplication::startDragDistance();
    isSlipping_ = isSlipping_ && isHeld && qMax(qAbs(way.x()), qAbs(way.y())) <= kSlip;
    return event.type() == QEvent::MouseButtonRelease ? std::exchange(isStray_, false) : isStray_;
}

bool ClickFilter::filterWidget(QWidget& widget, const QMouseEvent& event)
{
    const QRect window = widget.window()->geometry();
    const QRect screens = QGuiApplication::primaryScreen()->virtualGeometry();
    if (event.type() != QEvent::MouseMove && event.buttons() == event.button()) {
        windowAtPress_ = window;
        screensAtPress_ = screens;
    }
    switch (event.type()) {
    case QEvent::MouseMove:
        if (event.buttons() && screens != screensAtPress_) return true;
        if (event.buttons() && qobject_cast<const QSlider*>(&widget) && window != windowAtPress_) return true;
        return (isTrembling_ && isInList(widget)) || (isSlipping_ && isDraggedFinely(widget));
    case QEvent::MouseButtonRelease:
        // A splitter may move only with the release.
        if (qobject_cast<const QSplitterHandle*>(&widget)) return isSlipping_;
        return isTrembling_ && openedWindow_ && widget.window() == openedWindow_;
    case QEvent::MouseButtonDblClick:
        if (!isFirstHere_) return countsOnce(widget);
        sendPress(widget, event);
        return true;
    default:
        return false;
    }
}
