/*
 * Turns mouse, wheel and remote input into one pair of pan and tilt positions, range_, and paints
 * it. A press picks a zone, made of an area and a grip, which decides whether mouseMoveEvent
 * passes the drag to dragFree or to dragPoint. Both report through positionChanging while the drag
 * lasts; its end, by release or by closing, reports through positionChanged. The grid is painted
 * into background_ once and reused until setPanRange drops it.
 */
#include "widgets/pickers/QControlPanTilt.h"

#include "support/dialogs/Dialogs.h"
#include "widgets/basic/WidgetPainting.h"

#include <QActionGroup>
#include <QGuiApplication>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <cmath>

namespace {

constexpr int kMaximum = 65535;
constexpr int kMinimumPrecision = 1;
constexpr int kMaximumPrecision = 100;
constexpr int kPrecisionTextTime = 500;
// How near to a point, in values, the mouse takes hold of it.
constexpr int kGrabDistance = 3000;
constexpr int kTextHeight = 10;

const QColor kOutline(88, 88, 88, 190);
const QColor kFineGrid(170, 170, 170, 70);
const QColor kStrongGrid(170, 170, 170, 180);
const QColor kPointOutline(0, 155, 196, 100);

// Cuts off the fraction, so only 65535 gives 100, and 32767 gives 49.
int percent(int value)
{
    return value * 100 / kMaximum;
}

QPoint clamped(const QPoint& value)
{
    return {qBound(0, value.x(), kMaximum), qBound(0, value.y(), kMaximum)};
}

} // namespace

QControlPanTilt::QControlPanTilt(QWidget* parent, int halfSize, int)
    : QControlRemotePopup(parent, CControlMessage::Point)
{
    setMouseTracking(true);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_DeleteOnClose);

    precisionTimer_.setSingleShot(true);
    connect(&precisionTimer_, &QTimer::timeout, this, &QControlPanTilt::stopDrawingPrecision);

    // With halfSize 100 the widget is 201 pixels wide, and the pad starts at x = 13 and measures
    // 188 by 188. The narrow gaps between pad and bars belong to no area, so a press there holds
    // nothing.
    const int size = 2 * halfSize + 1;
    const int bar = halfSize / 10;
    setFixedSize(size, size);
    tiltBar_ = {0, 0, bar, size - 10};
    panBar_ = {bar + 4, size - 1 - bar, size - (bar + 3), bar + 1};
    pad_ = {bar + 3, 0, size - (bar + 3), size - (bar + 3)};
}

// A start that is negative on both axes means a single position. It is stored as start equal to
// end, which the drags and the painting test for.
void QControlPanTilt::setPositions(const QPoint& end, const QPoint& start)
{
    range_ = {start.x() < 0 && start.y() < 0 ? end : start, end};
    update();
}

void QControlPanTilt::setPanRange(int degrees)
{
    panRange_ = degrees;
    background_ = {};
}

void QControlPanTilt::stopDrawingPrecision()
{
    showingPrecision_ = false;
    update();
}

// Only dragFree reads the locks, and only for the pad: the bars and a gripped point move
// regardless.
void QControlPanTilt::lockX(bool lock)
{
    lockX_ = lock;
}

void QControlPanTilt::lockY(bool lock)
{
    lockY_ = lock;
}

void QControlPanTilt::unlock(bool)
{
    lockX_ = lockY_ = false;
}

// Each call starts the timer afresh, so the text stays until 500 ms after the last change. The
// value is taken as it comes; wheelEvent applies the limits of 1 and 100.
void QControlPanTilt::setPrecision(int precision, bool emitSignal)
{
    precision_ = precision;
    showingPrecision_ = true;
    precisionTimer_.start(kPrecisionTextTime);
    if (emitSignal) emit precisionChanged(precision_);
    update();
}

// Pixels beyond the pad count as its border, so a drag may leave the widget and stops at 0 or
// 65535. Dividing by right minus left, one less than the width, lets the last pixel reach the
// maximum: on a pad from 13 to 200, x = 113 gives 100 * 65535 / 187 = 35045.
QPoint QControlPanTilt::toValue(const QPointF& pixel) const
{
    const double x = qBound<double>(pad_.left(), pixel.x(), pad_.right());
    const double y = qBound<double>(pad_.top(), pixel.y(), pad_.bottom());
    return {int((x - pad_.left()) * kMaximum / (pad_.right() - pad_.left())),
            int((pad_.bottom() - y) * kMaximum / (pad_.bottom() - pad_.top()))};
}

QPointF QControlPanTilt::toPixel(const QPoint& value) const
{
    return {double(pad_.right() - pad_.left()) * value.x() / kMaximum + pad_.left(),
            double(pad_.bottom() - pad_.top()) * (kMaximum - value.y()) / kMaximum + pad_.top()};
}

// Distances are in values, so on a 188-pixel pad a grip reaches between 8 and 9 pixels. On a bar
// only its own axis counts: with the start at 10000 and the end at 12000, the mouse at 11500 takes
// the end.
void QControlPanTilt::updateHoverZone(const QPoint& point)
{
    const QPoint value = toValue(point);
    const QPoint toStart = range_.start - value;
    const QPoint toEnd = range_.end - value;
    // On equal distances the start is taken.
    const auto grip = [](double start, double end) {
        if (start < kGrabDistance && start <= end) return Grip::Start;
        return end < kGrabDistance ? Grip::End : Grip::Free;
    };
    if (pad_.contains(point))
        setZone({Area::Pad, grip(std::hypot(toStart.x(), toStart.y()), std::hypot(toEnd.x(), toEnd.y()))});
    else if (panBar_.contains(point))
        setZone({Area::PanBar, grip(qAbs(toStart.x()), qAbs(toEnd.x()))});
    else if (tiltBar_.contains(point))
        setZone({Area::TiltBar, grip(qAbs(toStart.y()), qAbs(toEnd.y()))});
    else
        setZone({});
}

void QControlPanTilt::setZone(Zone zone)
{
    const bool free = zone.grip == Grip::Free;
    zone_ = zone;
    switch (zone.area) {
    case Area::None:
        setCursor(Qt::ArrowCursor);
        break;
    case Area::Pad:
        setCursor(free ? Qt::SizeAllCursor : Qt::PointingHandCursor);
        break;
    case Area::PanBar:
        setCursor(free ? Qt::SizeHorCursor : Qt::SplitHCursor);
        break;
    case Area::TiltBar:
        setCursor(free ? Qt::SizeVerCursor : Qt::SplitVCursor);
        break;
    }
}

void QControlPanTilt::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    if (!rect().contains(event->pos())) {
        OnHide();
        return;
    }
    buttonHeld_ = true;
    relativeDrag_.beginWithPress(event->globalPos());
    // The order matters: widenRange needs the new zone and may change both grip and range, and
    // handleDrag_ has to begin at the point that is held after that.
    updateHoverZone(event->pos());
    if (isRangeMode()) widenRange(toValue(event->pos()));
    handleDrag_.begin(event->localPos(), toPixel(zone_.grip == Grip::Start ? range_.start : range_.end),
                      HandleDrag::kShortDistance);
}

// A press outside the range pulls its nearer end there, so that the drag goes on from the mouse.
void QControlPanTilt::widenRange(const QPoint& value)
{
    QPoint& start = range_.start;
    QPoint& end = range_.end;
    const auto grab = [this](Grip grip) { setZone({zone_.area, grip}); };

    // A press near an end has gripped it already. With a pan range of 20000 to 30000, a press on
    // the bar at 40000 moves the end there, while one at 25000 stays free and the drag shifts the
    // whole range. On the pad only a single position is widened.
    if (zone_.grip != Grip::Free) return;
    if (zone_.area == Area::Pad && start == end) {
        end = value;
        grab(Grip::End);
    } else if (zone_.area == Area::PanBar && value.x() < start.x()) {
        start.setX(value.x());
        grab(Grip::Start);
    } else if (zone_.area == Area::PanBar && value.x() > end.x()) {
        end.setX(value.x());
        grab(Grip::End);
    } else if (zone_.area == Area::TiltBar && value.y() < start.y()) {
        start.setY(value.y());
        grab(Grip::Start);
    } else if (zone_.area == Area::TiltBar && value.y() > end.y()) {
        end.setY(value.y());
        grab(Grip::End);
    }
    update();
}

// The zone follows the mouse only while no button is held. A drag that crosses from the pad onto a
// bar therefore goes on as it began.
void QControlPanTilt::mouseMoveEvent(QMouseEvent* event)
{
    if (!buttonHeld_)
        updateHoverZone(event->pos());
    else if (zone_.area == Area::None)
        return;
    else if (zone_.grip == Grip::Free)
        dragFree(relativeDrag_.move(event->globalPos()));
    else if (const auto point = handleDrag_.move(event->localPos()))
        dragPoint(toValue(*point), event->globalPos());
}

void QControlPanTilt::dragFree(const QPoint& movement)
{
    if (movement.isNull()) return;
    setCursor(Qt::BlankCursor);
    // The precision is in values per pixel: at 25, ten pixels change a value by 250, while the
    // same way across a 188-pixel pad spans about 3500. Tilt grows upwards and screen y downwards,
    // hence the minus.
    QPoint delta(movement.x() * precision_, -movement.y() * precision_);
    PositionPart part = PositionPart::Both;
    if (zone_.area == Area::Pad) {
        if (lockX_) delta.setY(0);
        if (lockY_) delta.setX(0);
    } else if (zone_.area == Area::PanBar) {
        delta.setY(0);
        part = PositionPart::Pan;
    } else {
        delta.setX(0);
        part = PositionPart::Tilt;
    }
    // Clamping also keeps the start from turning negative, which setPositions would take for a
    // single position.
    setPositions(clamped(range_.end + delta), clamped(range_.start + delta));
    emit positionChanging(range_, part);
}

void QControlPanTilt::dragPoint(const QPoint& value, const QPoint& globalPoint)
{
    // Has to be read first, because dragged refers into range_ and the drag changes it. A single
    // position stays single: the other end is copied from the dragged one below.
    const bool single = range_.start == range_.end;
    QPoint& dragged = zone_.grip == Grip::Start ? range_.start : range_.end;
    QPoint& other = zone_.grip == Grip::Start ? range_.end : range_.start;
    PositionPart part = PositionPart::Both;
    QString tip;
    if (zone_.area == Area::Pad) {
        dragged = value;
        tip = QStringLiteral("Pan: %1% - Tilt: %2%").arg(percent(value.x())).arg(percent(value.y()));
    } else if (zone_.area == Area::PanBar) {
        dragged.setX(value.x());
        tip = QStringLiteral("Pan: %1%").arg(percent(value.x()));
        part = PositionPart::Pan;
    } else {
        dragged.setY(value.y());
        tip = QStringLiteral("Tilt: %1%").arg(percent(value.y()));
        part = PositionPart::Tilt;
    }
    if (single) other = dragged;
    QToolTip::showText(globalPoint, tip, this);
    update();
    emit positionChanging(range_, part);
}

void QControlPanTilt::mouseReleaseEvent(QMouseEvent* event)
{
    // When endGesture has finished the drag already, the button no longer counts as held, and the
    // late release reports nothing twice.
    if (event->button() != Qt::LeftButton || !buttonHeld_) return;
    buttonHeld_ = false;
    updateHoverZone(mapFromGlobal(relativeDrag_.end(event->globalPos())));
    emitFinalValue();
}

void QControlPanTilt::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    buttonHeld_ = true;
    relativeDrag_.begin(event->globalPos());
    // The hand slips before it lets go: that is no drag.
    setZone({});
    setPositions({0, 0}, {0, 0});
    // Who applies only what is changing has to follow, too.
    emit positionChanging(range_);
}

void QControlPanTilt::wheelEvent(QWheelEvent* event)
{
    const int turn = event->angleDelta().y();
    event->setAccepted(turn != 0);
    // Three turns of 50 make 150: one notch of 120, with 30 kept for the next event. Division and
    // remainder both cut towards zero, so turning the other way works alike.
    wheelRemainder_ += turn;
    const int notches = wheelRemainder_ / QWheelEvent::DefaultDeltasPerStep;
    wheelRemainder_ %= QWheelEvent::DefaultDeltasPerStep;
    const int precision = qBound(kMinimumPrecision, precision_ + notches, kMaximumPrecision);
    if (precision != precision_) setPrecision(precision, true);
}

void QControlPanTilt::contextMenuEvent(QContextMenuEvent* event)
{
    if (isPoppedUp()) return;
    QMenu menu;
    menu.addActions(learnMenu()->actions());
    Dialogs::exec(menu, *this, event->globalPos());
}

void QControlPanTilt::applyCommand(const CControlMessage& message)
{
    // Pan is in the upper 16 bits and tilt in the lower: 0x80004000 gives 32768 and 16384.
    // Unsigned, because a pan of 32768 or more sets the top bit, and shifting a negative number
    // would carry the sign along.
    const quint32 value = quint32(message.getValue());
    const QPoint point(int(value >> 16), int(value & 0xFFFF));
    setPositions(point, point);
    // The last point comes with the release.
    emit positionChanging(range_);
    if (message.getEvent() == CControlMessage::Up) emitFinalValue();
}

void QControlPanTilt::renderBackground()
{
    background_ = emptyPicture(*this);
    QPainter painter(&background_);

    const QBrush window = palette().brush(QPalette::Window);
    if (isPoppedUp()) painter.fillRect(rect(), window.color().darker(140));
    painter.setPen(kOutline);
    painter.setBrush(window);
    painter.drawRect(pad_.adjusted(0, 0, -1, -1));
    painter.fillRect(panBar_, window);
    painter.fillRect(tiltBar_, window);

    const auto setGridPen = [&painter](const QColor& color) {
        painter.setPen(QPen(color, 1, Qt::DotLine, Qt::SquareCap, Qt::RoundJoin));
    };
    const auto drawVertical = [&](double x) { painter.drawLine(QPointF(x, pad_.bottom()), QPointF(x, pad_.top())); };
    constexpr int kCells = 10;
    // Multiplying before dividing keeps rounding errors from adding up: on 188 pixels the ninth
    // line is at 169, not at 9 * 18 = 162. The middle line is strong only for tilt, since strong
    // vertical lines mark half turns.
    for (int k = 1; k < kCells; ++k) {
        setGridPen(kFineGrid);
        drawVertical(pad_.left() + k * pad_.width() / kCells);
        setGridPen(k == kCells / 2 ? kStrongGrid : kFineGrid);
        const int y = pad_.top() + k * pad_.height() / kCells;
        painter.drawLine(pad_.right(), y, pad_.left(), y);
    }
    // Each half turn of the head.
    setGridPen(kStrongGrid);
    // At 540 degrees this is 3, so the first two lines stand at one and two thirds of the width.
    // At 0 the loop doesn't run, and nothing is divided by it.
    const double halfTurns = panRange_ / 180.0;
    for (int i = 0; i < halfTurns; ++i)
        drawVertical(pad_.left() + (i + 1) * pad_.width() / halfTurns);
}

void QControlPanTilt::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    beginPainting(painter);
    // All lines are straight: on whole pixels they are sharper.
    painter.setRenderHint(QPainter::Antialiasing, false);
    if (background_.isNull()) renderBackground();
    painter.drawPixmap(0, 0, background_);

    if (showingPrecision_) paintPrecision(painter);

    const auto truncated = [](const QPointF& pixel) { return QPoint(int(pixel.x()), int(pixel.y())); };
    const QPoint start = truncated(toPixel(range_.start));
    const QPoint end = truncated(toPixel(range_.end));
    // The cross hairs come first, the span tints them, and the squares are painted last to stay on
    // top.
    paintPosition(painter, end);
    if (range_.start != range_.end) {
        paintPosition(painter, start);
        QColor span = palette().color(QPalette::Highlight);
        span.setAlpha(80);
        // The start may lie to the right of the end or below it, which would give a negative size.
        const QRect area = QRect(start, end).normalized();
        painter.fillRect(area, span);
        painter.fillRect(QRect(area.left(), panBar_.top(), area.width(), panBar_.height()), span);
        painter.fillRect(QRect(tiltBar_.left(), area.top(), tiltBar_.width(), area.height()), span);
    }

    painter.setPen(kPointOutline);
    painter.setBrush(palette().brush(QPalette::Highlight));
    painter.drawRect(end.x() - 3, end.y() - 3, 6, 6);
    if (range_.start != range_.end) painter.drawRect(start.x() - 3, start.y() - 3, 6, 6);
}

void QControlPanTilt::paintPrecision(QPainter& painter) const
{
    QFont font = QGuiApplication::font();
    font.setPixelSize(kTextHeight);
    painter.setFont(font);
    painter.setPen(Qt::white);
    painter.drawText(QRect(5, 5, width() - 10, 15), Qt::AlignCenter, QStringLiteral("Precision = %1").arg(precision_));
}

// The cross hairs on the pad and the marks on both bars.
void QControlPanTilt::paintPosition(QPainter& painter, const QPoint& pixel) const
{
    painter.setPen(QPen(Qt::white, 1));
    painter.drawLine(pixel.x(), pad_.top() + 1, pixel.x(), pad_.bottom() - 1);
    painter.drawLine(pad_.left() + 1, pixel.y(), pad_.right() - 1, pixel.y());
    painter.setPen(QPen(Qt::white, 3, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(pixel.x(), panBar_.top(), pixel.x(), panBar_.bottom() + 1);
    painter.drawLine(tiltBar_.left(), pixel.y(), tiltBar_.right() + 1, pixel.y());
}
