#include "app/input/KeyPressEater.h"

#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "support/HeldKeyFilter.h"
#include "support/dialogs/BusyDialog.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QComboBox>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <QWindow>

#include <utility>

namespace {

bool isModifier(int key)
{
    return key == Qt::Key_Shift || key == Qt::Key_Control || key == Qt::Key_Meta || key == Qt::Key_Alt ||
           key == Qt::Key_AltGr;
}

// Whatever edits a list's cell, Enter and Escape end it.
bool editsCell(const QObject* object)
{
    const auto* view =
        object && object->parent() ? qobject_cast<const QAbstractItemView*>(object->parent()->parent()) : nullptr;
    return view && view->viewport() == object->parent();
}

// Widgets that use letters and digits themselves, and menus, which Enter and Escape have to reach.
bool takesKeys(const QObject* object)
{
    return qobject_cast<const QLineEdit*>(object) || qobject_cast<const QAbstractSpinBox*>(object) ||
           qobject_cast<const QComboBox*>(object) || qobject_cast<const QTextEdit*>(object) ||
           qobject_cast<const QPlainTextEdit*>(object) || qobject_cast<const QMenu*>(object) ||
           (object && object->inherits("QComboBoxListView")) || (object && object->inherits("QControlFixtureList")) ||
           editsCell(object);
}

// Escape closes a window like that of the DMX output, and leaves the menu bar, which keeps the focus after its menu.
bool endsWithEscape(const QObject* focus)
{
    const auto* widget = qobject_cast<const QWidget*>(focus);
    return widget && (qobject_cast<const QDialog*>(widget->window()) || qobject_cast<const QMenuBar*>(widget));
}

bool isLive()
{
    return theApp()->getCurrentTab() == LiveTab;
}

// They change the scene. In the other tabs they scroll.
bool isPageKey(int key)
{
    return isLive() && (key == Qt::Key_PageUp || key == Qt::Key_PageDown);
}

// Enter, Escape, Space and a letter with Alt answer a question. A letter alone would, too, but in the dark it is the
// key of a scene. So may be Delete, which has a text as well.
bool answers(const QKeyEvent& press)
{
    const bool isTyped = press.text() > QLatin1String(" ") && !(press.modifiers() & Qt::AltModifier);
    return !isTyped && !isPageKey(press.key());
}

// The show goes on while a file is saved, and so it does under a question, or while a command is waited for.
bool asksUser(const QWidget* dialog, bool isUnexpected, const QKeyEvent& press)
{
    if (!dialog || (isLive() && dynamic_cast<const BusyDialog*>(dialog))) return false;
    const bool isQuestion = (isLive() || isUnexpected) && qobject_cast<const QMessageBox*>(dialog);
    const bool isWaiting = theApp()->isLearning() && qobject_cast<const QProgressDialog*>(dialog);
    return !(isQuestion || isWaiting) || answers(press);
}

} // namespace

KeyPressEater::KeyPressEater(QObject* parent) : QObject(parent)
{
    constexpr int kReleaseDelay = 20;
    releaseTimer_.setSingleShot(true);
    releaseTimer_.setInterval(kReleaseDelay);
    connect(&releaseTimer_, &QTimer::timeout, this, &KeyPressEater::deliverReleases);
}

bool KeyPressEater::eventFilter(QObject* object, QEvent* event)
{
    if (event->type() == QEvent::WindowBlocked && theApp()->isLearning(CControlMessage::Keyboard))
        unexpected_ = QApplication::activeModalWidget();
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
    // A key reaches the window first and its widgets after that; the first time decides.
    const auto* window = qobject_cast<QWindow*>(object);
    auto* key = static_cast<QKeyEvent*>(event);
    if (!window || !theApp()->mainWindow() || isModifier(key->key())) return false;
    const QObject* focus = window->focusObject();
    return event->type() == QEvent::KeyPress ? takePress(*key, focus) : takeRelease(*key, focus);
}

bool KeyPressEater::takePress(QKeyEvent& press, const QObject* focus)
{
    if (press.text().isEmpty() && !isPageKey(press.key())) return false;
    if (isRepeat(press)) {
        held_.insert(physicalKey(press));
        return true;
    }
    // It selects a whole list. When Ctrl comes to an "a" that is held, that repeats as the same.
    if (press.matches(QKeySequence::SelectAll) && !press.isAutoRepeat()) return false;
    // It closes an open picker.
    const bool isEscape = press.key() == Qt::Key_Escape;
    const QWidget* popup = QApplication::activePopupWidget();
    if (isEscape && popup) return false;
    const bool endsSomething = isEscape && endsWithEscape(focus);
    // The menu of a popped-up picker doesn't get the focus. A picker's colour dialog is a pop-up window, too.
    const bool isTaken = takesKeys(focus) || takesKeys(popup) || qobject_cast<const QDialog*>(popup);
    const QWidget* dialog = QApplication::activeModalWidget();
    const bool isForDialog = endsSomething || asksUser(dialog, dialog == unexpected_, press);
    if (isForDialog || (isTaken && !theApp()->isLearning(CControlMessage::Keyboard))) return false;
    // On the keypad, 9 and 3 are page keys without Num Lock, but digits are meant. With Ctrl, Alt or Super a page key
    // is a shortcut of the desktop.
    if (isPageKey(press.key()) && press.modifiers() & ~Qt::ShiftModifier) return true;
    // Still held from a window that it has closed.
    if (HeldKeyFilter::isRepeat(press)) return true;
    held_.insert(physicalKey(press));
    theApp()->mainWindow()->onKeyPressed(&press);
    return true;
}

bool KeyPressEater::takeRelease(const QKeyEvent& release, const QObject* focus)
{
    // The press was a shortcut, maybe of the desktop. The Live tab would take the release for a page key.
    if (!held_.contains(physicalKey(release))) return isPageKey(release.key()) && !takesKeys(focus);
    if (release.isAutoRepeat()) return true;
    held_.remove(physicalKey(release));
    releases_.emplace(physicalKey(release), release);
    releaseTimer_.start();
    return true;
}

bool KeyPressEater::isRepeat(const QKeyEvent& press)
{
    const auto release = releases_.find(physicalKey(press));
    if (release == releases_.end()) return false;
    if (release->second.timestamp() == press.timestamp()) {
        releases_.erase(release);
        return true;
    }
    deliverReleases();
    return false;
}

void KeyPressEater::deliverReleases()
{
    for (auto& [physical, event] : std::exchange(releases_, {}))
        if (MainWindowInterface* window = theApp()->mainWindow()) window->onKeyReleased(&event);
}
