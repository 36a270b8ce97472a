/*
 * Turns global pointer positions into movements by subtracting the previous position. After
 * beginWithPress the sum of them runs through a HandleDrag, which decides how much of it counts.
 * At a screen edge move puts the pointer back to the press and notes the old place in leftAt_, so
 * that the next call can tell the jump from a movement. begin or beginWithPress comes first, end
 * last.
 */
#include "widgets/pickers/RelativeDrag.h"

#include "support/Pointer.h"

#include <QCursor>
#include <QGuiApplication>
#include <QScreen>

#include <utility>

namespace {

constexpr int kEdgeWidth = 4;
// Nearer to the press, a jump of the pointer could not be told from a movement.
constexpr int kShortestJump = 24;

int distance(const QPoint& a, const QPoint& b)
{
    return (a - b).manhattanLength();
}

bool isAtScreenEdge(const QPoint& position)
{
    const QScreen* screen = QGuiApplication::screenAt(position);
    return !screen || !screen->geometry().adjusted(kEdgeWidth, kEdgeWidth, -kEdgeWidth, -kEdgeWidth).contains(position);
}

} // namespace

void RelativeDrag::begin(const QPoint& position)
{
    press_ = last_ = position;
    screens_ = QGuiApplication::primaryScreen()->virtualGeometry();
    leftAt_.reset();
    moved_ = false;
    handle_.reset();
}

void RelativeDrag::beginWithPress(const QPoint& position)
{
    begin(position);
    way_ = handleWay_ = {};
    handle_.emplace().begin(way_, handleWay_, HandleDrag::kShortDistance);
}

QPoint RelativeDrag::move(const QPoint& position)
{
    if (screens_ != QGuiApplication::primaryScreen()->virtualGeometry()) begin(position);
    if (leftAt_) {
        // The jump itself.
        if (position == press_) return {};
        // Moves that were already on their way, and an absolute pointer, go on from the old place.
        last_ = distance(position, press_) < distance(position, *leftAt_) ? press_ : *leftAt_;
        leftAt_.reset();
    }
    QPoint movement = position - last_;
    last_ = position;
    if (handle_) {
        way_ += movement;
        // When the handle gives no position, its old way stands in, and the movement is zero.
        const QPoint handleWay = handle_->move(way_).value_or(handleWay_).toPoint();
        movement = handleWay - std::exchange(handleWay_, handleWay);
    }
    moved_ = moved_ || !movement.isNull();

    if (isAtScreenEdge(position) && distance(position, press_) >= kShortestJump && !Pointer::isOnXWayland()) {
        QCursor::setPos(press_);
        leftAt_ = position;
    }
    return movement;
}

QPoint RelativeDrag::end(const QPoint& position)
{
    // A press that moved nothing was a click, and the pointer stays where it is.
    if (!moved_) return position;
    moved_ = false;
    QCursor::setPos(press_);
    // Reading the position back shows whether the pointer really went there.
    return QCursor::pos() == press_ ? press_ : position;
}
