#include "widgets/pickers/RelativeDrag.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>

namespace {

// How far the pointer may stray from the middle of the screen before it is sent back.
constexpr int kStray = 100;

} // namespace

void RelativeDrag::begin(const QPoint& position)
{
    const QScreen* screen = QGuiApplication::screenAt(position);
    if (!screen) screen = QGuiApplication::primaryScreen();
    home_ = screen->geometry().center();
    press_ = last_ = position;
    moved_ = returning_ = false;
}

QPoint RelativeDrag::move(const QPoint& position)
{
    // Moves made before the pointer arrived home may still be on their way, and the one that tells of its arrival may
    // be merged with the next.
    if (returning_ && isNearerHome(position)) {
        last_ = home_;
        returning_ = false;
    }
    const QPoint movement = position - last_;
    last_ = position;
    moved_ = moved_ || !movement.isNull();

    if (moved_ && !returning_ && (position - home_).manhattanLength() > kStray) {
        QCursor::setPos(home_);
        returning_ = isNearerHome(QCursor::pos());
    }
    return movement;
}

bool RelativeDrag::isNearerHome(const QPoint& position) const
{
    return (position - home_).manhattanLength() < (position - last_).manhattanLength();
}

QPoint RelativeDrag::end(const QPoint& position)
{
    if (!moved_) return position;
    moved_ = returning_ = false;
    QCursor::setPos(press_);
    return QCursor::pos() == press_ ? press_ : position;
}
