#include "editor/app/CapsLockIndicator.h"

#include <QCoreApplication>
#include <QKeyEvent>

namespace zephora {

CapsLockIndicator::CapsLockIndicator(QWidget* parent) : QLabel("CAP", parent)
{
    setEnabled(false);
    QCoreApplication::instance()->installEventFilter(this);
}

bool CapsLockIndicator::eventFilter(QObject*, QEvent* event)
{
    constexpr quint32 kLockMask = 2; // in X11 and Wayland
    if (event->type() == QEvent::KeyPress) {
        // The modifiers are those from before the key was pressed.
        const auto* key = static_cast<QKeyEvent*>(event);
        setEnabled(bool(key->nativeModifiers() & kLockMask) != (key->key() == Qt::Key_CapsLock));
    }
    return false;
}

} // namespace zephora
