#include "support/HeldKeyFilter.h"

#include <QApplication>
#include <QKeyEvent>

#include <utility>

namespace {

// Which key was released last, or seemed so, and when.
std::pair<int, ulong> lastRelease;

std::pair<int, ulong> keyAndTime(const QKeyEvent& event)
{
    return {physicalKey(event), event.timestamp()};
}

// The window that a key works on. An open list or menu is one only for the keys that close it: arrow keys lead through
// several menus, and while somebody types, lists come and go by themselves.
QWidget* windowFor(QObject* receiver, int key)
{
    // Escape has closed the list by the time that the list gets the key.
    QWidget* const list = receiver->isWidgetType() ? static_cast<QWidget*>(receiver)->window() : nullptr;
    const bool closesLists = key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter;
    if (closesLists && list && list->windowType() == Qt::Popup) return list;
    QWidget* const dialog = QApplication::activeModalWidget();
    return dialog ? dialog : QApplication::activeWindow();
}

// KDE gives the keyboard to a window that is clicked behind a dialog, and Qt doesn't learn of it: after the dialog no
// window is active, and no shortcut works. But the window gets the keys.
void noteKeyboard(QWidget& window)
{
    QApplication::setActiveWindow(&window); // for this key
    window.activateWindow();
}

} // namespace

int physicalKey(const QKeyEvent& event)
{
    // Made events have no scan code.
    return event.nativeScanCode() != 0 ? static_cast<int>(event.nativeScanCode()) : event.key();
}

bool HeldKeyFilter::isRepeat(const QKeyEvent& press)
{
    // X tells of a key that repeats as released and pressed again in the same moment, and Qt often doesn't see that the
    // two belong together. Made events have no time, nor has what an input method passes on.
    return press.isAutoRepeat() || (press.timestamp() != 0 && keyAndTime(press) == lastRelease);
}

bool HeldKeyFilter::eventFilter(QObject* object, QEvent* event)
{
    // This event comes before every key press.
    if (event->type() == QEvent::ShortcutOverride && object->isWidgetType() && !QApplication::activeWindow() &&
        !QApplication::activePopupWidget())
        noteKeyboard(*static_cast<QWidget*>(object)->window());
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
    const auto& key = *static_cast<QKeyEvent*>(event);
    if (event->type() == QEvent::KeyRelease) {
        lastRelease = keyAndTime(key);
        return false;
    }
    QWidget* const window = windowFor(object, key.key());
    if (!isRepeat(key)) pressedWindow_ = window;
    // Keys reach a window first, where they may play the show.
    return object->isWidgetType() && window != pressedWindow_;
}
