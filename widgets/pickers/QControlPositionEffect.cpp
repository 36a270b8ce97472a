/*
 * Shows the path of a position effect on a small square and lets the mouse edit its points in
 * place. A press copies all points and notes the one within reach; each move works out the new
 * points from that copy and writes them into the effect under an EffectLocker; the release empties
 * the copy, which ends the drag. Painting samples one period of the effect and puts the handles on
 * top.
 */
#include "widgets/pickers/QControlPositionEffect.h"

#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/effects/position/ArcGeometry.h"
#include "scenebuilder/effects/position/QEffectPosition.h"
#include "widgets/basic/WidgetPainting.h"

#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>

namespace {

constexpr int kSize = 200;
constexpr int kMaxValue = QEffectPosition::kMaxValue;
// In pan and tilt units.
constexpr double kGrabDistance = 2000;

const QColor kLineColor(146, 146, 146);
const QColor kGridColor(88, 88, 88, 100);
const QColor kFirstHandleColor = QColor(196, 0, 185).lighter(150);

QColor faint(QColor color)
{
    color.setAlpha(100);
    return color;
}

} // namespace

QControlPositionEffect::QControlPositionEffect(QWidget* parent) : QWidget(parent)
{
    setFixedSize(kSize, kSize);
}

void QControlPositionEffect::setEffect(QEffectPosition* effect)
{
    effect_ = effect;
    update();
}

QPoint QControlPositionEffect::toPixel(const QPoint& value) const
{
    return {value.x() * width() / kMaxValue, height() - value.y() * height() / kMaxValue};
}

// The mouse may leave the widget during a drag, and its pixels would then give values outside the
// range without the clamping.
QPoint QControlPositionEffect::toValue(const QPoint& pixel) const
{
    return QEffectPosition::clamped(
        QPoint(pixel.x() * kMaxValue / width(), kMaxValue - pixel.y() * kMaxValue / height()));
}

// Returns -1 without an effect or when no point is closer than 2000 units. Of two points at the
// same distance the lower index wins, since a later one must be strictly nearer.
int QControlPositionEffect::nearestPoint(const QPoint& pixel) const
{
    int nearest = -1;
    double smallest = kGrabDistance;
    for (int i = 0; effect_ && i < effect_->points().size(); ++i) {
        const double distance = pointDistance(effect_->points().at(i), toValue(pixel));
        if (distance >= smallest) continue;
        nearest = i;
        smallest = distance;
    }
    return nearest;
}

bool QControlPositionEffect::event(QEvent* event)
{
    if (event->type() != QEvent::ToolTip) return QWidget::event(event);
    const auto* help = static_cast<QHelpEvent*>(event);
    const int point = nearestPoint(help->pos());
    // An empty text hides a tip that is still open from another point.
    QToolTip::showText(help->globalPos(), point < 0 ? QString() : QString("#%1").arg(point + 1), this);
    event->setAccepted(point >= 0);
    return true;
}

void QControlPositionEffect::mousePressEvent(QMouseEvent* event)
{
    if (!effect_ || event->button() != Qt::LeftButton) return;
    const EffectLocker locker("QControlPositionEffect::mousePressEvent ");
    grabbed_ = nearestPoint(event->pos());
    pointsAtPress_ = effect_->points();
    pressValue_ = toValue(event->pos());
    // With no point in reach the press itself serves as the handle, and the drag then moves the
    // whole figure.
    drag_.begin(event->pos(), grabbed_ < 0 ? event->pos() : toPixel(pointsAtPress_.at(grabbed_)),
                HandleDrag::kShortDistance);
}

void QControlPositionEffect::mouseMoveEvent(QMouseEvent* event)
{
    if (!effect_ || pointsAtPress_.isEmpty()) return;
    const auto pixel = drag_.move(event->pos());
    if (!pixel) return;
    const QPoint value = toValue(pixel->toPoint());

    const EffectLocker locker("QControlPositionEffect::mouseMoveEvent ");
    QVector<QPoint>& points = effect_->points();
    if (grabbed_ >= 0 && grabbed_ < points.size()) {
        points[grabbed_] = value;
    } else {
        // Starts from the points at the press, not from the last move, so that points stopped at
        // the border regain their distance when the mouse returns. Coordinates of 100 and 600
        // shifted by -300 become 0 and 300; without the shift they are 100 and 600 again.
        for (int i = 0; i < qMin(points.size(), pointsAtPress_.size()); ++i)
            points[i] = QEffectPosition::clamped(pointsAtPress_.at(i) + value - pressValue_);
    }
    update();
}

void QControlPositionEffect::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton) pointsAtPress_.clear();
}

void QControlPositionEffect::paintEvent(QPaintEvent*)
{
    // The paint helpers use effect_ without a check of their own and rely on this return.
    if (!effect_) return;
    QPainter painter(this);
    paintStyledBackground(painter, *this);
    paintGrid(painter);
    painter.setRenderHint(QPainter::Antialiasing);
    // Set after the grid, whose lines stay sharp on whole pixels.
    painter.translate(0.5, 0.5);
    paintPath(painter);
    paintHandles(painter);
}

void QControlPositionEffect::paintGrid(QPainter& painter) const
{
    constexpr int kCells = 10;
    for (int i = 1; i < kCells; ++i) {
        painter.setPen(QPen(kGridColor, 1, i == kCells / 2 ? Qt::SolidLine : Qt::DashLine));
        painter.drawLine(i * (width() / kCells), 0, i * (width() / kCells), height());
        painter.drawLine(0, i * (height() / kCells), width(), i * (height() / kCells));
    }
    painter.setPen(kLineColor);
    painter.drawRect(0, 0, width() - 1, height() - 1);
}

void QControlPositionEffect::paintPath(QPainter& painter) const
{
    QPolygon path;
    // The dots show the speed: wide gaps mean a long way per tick. Successive ticks on the same
    // pixel add one dot. drawPolygon joins the last point to the first, which closes the period.
    for (int tick = 0; tick < effect_->periodTicks(); ++tick) {
        const QPoint pixel = toPixel(effect_->point(tick));
        if (path.isEmpty() || path.last() != pixel) path.append(pixel);
    }
    painter.setPen(faint(kLineColor));
    for (const QPoint& pixel : qAsConst(path))
        painter.drawEllipse(pixel, 1, 1);
    painter.setPen(kLineColor);
    painter.drawPolygon(path);
}

void QControlPositionEffect::paintHandles(QPainter& painter) const
{
    constexpr int kRadius = 5;
    for (int i = 0; i < effect_->points().size(); ++i) {
        const QColor color = i == 0 ? kFirstHandleColor : palette().color(QPalette::Highlight);
        painter.setPen(color);
        painter.setBrush(faint(color));
        painter.drawEllipse(toPixel(effect_->points().at(i)), kRadius, kRadius);
    }
}
