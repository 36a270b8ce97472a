#include "widgets/pickers/QControlCurve.h"

#include "scenebuilder/effects/curve/QEffectCurve.h"
#include "widgets/basic/WidgetPainting.h"

#include <QPainter>
#include <QPainterPath>

namespace {

const QColor kLineColor(146, 146, 146);
const QColor kMiddleColor(88, 88, 88, 100);
// The curve keeps this distance from the top and the bottom.
constexpr int kMargin = 5;

} // namespace

QControlCurve::QControlCurve(QWidget* parent) : QWidget(parent)
{
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    setMinimumHeight(100);
}

void QControlCurve::setEffect(const QEffectCurve* effect)
{
    effect_ = effect;
    update();
}

void QControlCurve::paintEvent(QPaintEvent*)
{
    if (!effect_) return;

    QPainter painter(this);
    paintStyledBackground(painter, *this);

    painter.setPen(kLineColor);
    painter.drawRect(0, 0, width() - 1, height() - 1);

    const int range = height() - 2 * kMargin;
    const auto yAt = [&](int tick) { return range - effect_->value(tick) * range / 100 + kMargin; };
    const int periodTicks = effect_->period().toTicks();
    // A point where a tick begins, and lines between them: a wide view shows a curve and no stairs.
    QPainterPath path(QPointF(0, yAt(0)));
    int lastTick = 0;
    for (int x = 0; x < width(); ++x) {
        const int tick = periodTicks * x / width();
        if (std::exchange(lastTick, tick) != tick) path.lineTo(x, yAt(tick));
    }
    path.lineTo(width() - 1, yAt(lastTick));
    painter.setRenderHint(QPainter::Antialiasing);
    // Through the middle of the pixels: what is level is sharp.
    painter.drawPath(path.translated(0.5, 0.5));
    painter.setRenderHint(QPainter::Antialiasing, false);

    painter.setPen(QPen(kMiddleColor, 1, Qt::DashLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, height() / 2, width(), height() / 2);
}
