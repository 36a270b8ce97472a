/*
 * Draws a colour disc from a picture with a ring for brightness around it, and turns mouse
 * positions into HSV colours. A press settles the area, and while the button is held the moves
 * stay with it, even outside its bounds; popped up without a button, each move finds its area
 * anew. The colour is kept by the base class: picking reads colors().end and passes a new colour
 * to computeCursorPositionFromColor. valueAt and paintEvent convert between value and angle in
 * opposite directions and must change together.
 */
#include "widgets/pickers/QControlClassicColorWheel.h"

#include "support/dialogs/Dialogs.h"

#include <QActionGroup>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <cmath>

namespace {

constexpr int kHalfGap = 5;
constexpr double kMarkRadius = 3;

} // namespace

QControlClassicColorWheel::QControlClassicColorWheel(QWidget* parent, int radius)
    : QControlColorWheel(parent, radius), picture_(":/Resources/colorwheel.png")
{
    // An eighth of the diameter. Radius 100 gives 25: the disc then reaches to 70, the ring runs
    // from 75 to 100, and its mark lies at 88.
    const int unit = 2 * radius / 8;
    discRadius_ = 3 * unit - 5;
    valueMarkRadius_ = 4 * unit - unit / 2;
    // Two points on the top edge, either side of the middle. valueAt takes the angles between them
    // for the gap and expects the left one to be the larger.
    gapLeft_ = degreesAt({radius - kHalfGap, 0});
    gapRight_ = degreesAt({radius + kHalfGap, 0});

    const QPointF center = paintCenter();
    QPainterPath gap;
    // Two pixels higher than the ring is thick, so that no thin line of it is left in the gap.
    gap.addRect(center.x() - kHalfGap, -1, 2 * kHalfGap, unit + 2);
    valueRing_ = ring(4 * unit, 3 * unit).subtracted(gap);
}

// The five pixels between disc and ring belong to neither, and a press there picks nothing.
QControlClassicColorWheel::Area QControlClassicColorWheel::areaAt(const QPoint& point) const
{
    const double distance = distanceFromCenter(point);
    const int unit = 2 * radius() / 8;
    if (distance <= discRadius_) return Area::Disc;
    return distance >= 3 * unit && distance <= 4 * unit ? Area::Ring : Area::None;
}

void QControlClassicColorWheel::pickAt(const QPoint& point, Area area)
{
    const QColor old = colors().end;
    // Must be read before area_ is overwritten: it tells a mouse that goes on in an area from one
    // that has just come.
    const bool goesOn = area_ == area;
    area_ = area;
    if (area == Area::Disc) {
        // Beyond the edge the distance is held, so a drag out there keeps full saturation and
        // changes the hue only. On a disc of radius 70, a distance of 35 gives 127.
        const int saturation = int(qMin(distanceFromCenter(point), discRadius_) * 255 / discRadius_);
        // In black no hue would show, so a pick on the disc then starts from full brightness. The
        // remainder keeps the hue within 0 to 359.
        computeCursorPositionFromColor(
            QColor::fromHsv(int(degreesAt(point)) % 360, saturation, old.value() ? old.value() : 255));
    } else if (area == Area::Ring) {
        int value = valueAt(point);
        // The end of the ring is an end: a mouse that moves on over the gap doesn't come out at the other side.
        if (goesOn && qAbs(value - old.value()) > 127) value = old.value() < 128 ? 0 : 255;
        // Grey has no hue and reports -1; it is taken as 0.
        computeCursorPositionFromColor(QColor::fromHsv(qMax(0, old.hsvHue()), old.hsvSaturation(), value));
    }
}

// Value falls evenly from 255 at the left edge to 0 at the right one. With edges at 93 and 87
// degrees the ring spans 354; an angle of 270 is 177 from the left edge and gives 127. Within the
// gap the result is the end nearer to the present value.
int QControlClassicColorWheel::valueAt(const QPoint& point) const
{
    const double angle = degreesAt(point);
    if (angle > gapRight_ && angle < gapLeft_) return colors().end.value() < 128 ? 0 : 255;
    const double fromLeft = std::fmod(angle - gapLeft_ + 360, 360);
    return int(255 - fromLeft * 255 / (360 - (gapLeft_ - gapRight_)));
}

void QControlClassicColorWheel::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    if (isPoppedUp() && distanceFromCenter(event->pos()) > radius()) {
        OnHide();
        return;
    }
    buttonHeld_ = true;
    // Makes the press a fresh pick, which may jump from one end of the ring to the other.
    area_ = Area::None;
    pickAt(event->pos(), areaAt(event->pos()));
}

void QControlClassicColorWheel::mouseMoveEvent(QMouseEvent* event)
{
    // A drag keeps the area of its press. If that was none, nothing is picked until the button is
    // released.
    if (buttonHeld_)
        pickAt(event->pos(), area_);
    else if (isPoppedUp())
        pickAt(event->pos(), areaAt(event->pos()));
}

void QControlClassicColorWheel::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton || !buttonHeld_) return;
    buttonHeld_ = false;
    emitFinalValue();
}

void QControlClassicColorWheel::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    // The release after the double click reports the final value only if the button counts as
    // held.
    buttonHeld_ = true;
    const QColor old = colors().end;
    const int hue = qMax(0, old.hsvHue());
    const Area area = areaAt(event->pos());
    // The mouse rests on the point of the double click; what follows is no drag.
    area_ = Area::None;
    // A double click goes to the maximum: brightness on the ring, saturation on the disc. The
    // other parts of the colour stay.
    if (area == Area::Ring)
        computeCursorPositionFromColor(QColor::fromHsv(hue, old.hsvSaturation(), 255));
    else if (area == Area::Disc)
        computeCursorPositionFromColor(QColor::fromHsv(hue, 255, old.value()));
}

void QControlClassicColorWheel::contextMenuEvent(QContextMenuEvent* event)
{
    if (isPoppedUp()) return;
    QMenu menu;
    // addActions takes no ownership, so the actions outlive this short-lived menu.
    menu.addActions(learnMenu()->actions());
    Dialogs::exec(menu, *this, event->globalPos());
}

void QControlClassicColorWheel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    beginPainting(painter);
    const QPointF center = paintCenter();
    const QColor color = colors().end;
    const int hue = qMax(0, color.hsvHue());

    QRectF disc(0, 0, 2 * discRadius_, 2 * discRadius_);
    disc.moveCenter(center);
    painter.drawPixmap(disc, picture_, picture_.rect());
    painter.setPen(Qt::black);
    painter.drawEllipse(disc);

    // Starts at the top and runs counterclockwise, the way the value falls from the left edge of
    // the gap.
    QConicalGradient gradient(center, 90);
    gradient.setColorAt(0, QColor::fromHsv(hue, color.hsvSaturation(), 255));
    gradient.setColorAt(1, Qt::black);
    painter.fillPath(valueRing_, gradient);

    const auto drawMark = [&](double angle, double distance, const QColor& pen) {
        painter.setPen(QPen(pen, 2));
        painter.setBrush(Qt::NoBrush);
        painter.drawEllipse(paintPointAt(angle, distance), kMarkRadius, kMarkRadius);
    };
    drawMark(hue, color.hsvSaturation() * discRadius_ / 255, Qt::black);
    // The reverse of valueAt: 255 lies at gapLeft_, and 0 a full turn beyond gapRight_, which is
    // the same place. With edges at 93 and 87 that is 93 + 354 = 447 = 87 + 360.
    drawMark(gapLeft_ + (360 - (gapLeft_ - gapRight_)) * (255 - color.value()) / 255, valueMarkRadius_, Qt::white);
}
