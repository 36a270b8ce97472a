#include "widgets/pickers/QControlPopup.h"

#include "Core/show/QORVTimerLocker.h"
#include "support/Compositor.h"

#include <QActionGroup>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QPropertyAnimation>
#include <QScreen>
#include <QWindow>
#include <cmath>
#include <utility>

namespace {

constexpr int kAnimationTime = 200;
constexpr int kShortAnimationTime = 50;

double angleOf(const QPointF& offset)
{
    if (offset.isNull()) return 0;
    const double angle = std::acos(qBound(-1.0, offset.x() / std::hypot(offset.x(), offset.y()), 1.0));
    return offset.y() >= 0 ? 2 * M_PI - angle : angle;
}

} // namespace

QControlPopup::QControlPopup(QWidget* parent) : QWidget(parent), QRemoteItem(this) {}

void QControlPopup::popup(const QPoint& globalPos, bool animate)
{
    setWindowFlags(Qt::Popup | Qt::FramelessWindowHint | Qt::NoDropShadowWindowHint);
    // A child takes over its parent's state, and a fader that its bank paints has its updates off.
    setUpdatesEnabled(true);
    poppedUp_ = true;
    closing_ = pressed_ = false;

    QScreen* screen = QGuiApplication::screenAt(globalPos);
    if (!screen) screen = QGuiApplication::primaryScreen();
    const QRect area = screen->geometry();
    const int x = qMin(globalPos.x() - width() / 2, area.left() + area.width() - width());
    const int y = qMin(globalPos.y() - height() / 2, area.top() + area.height() - height());
    move(qMax(x, area.left()), qMax(y, area.top()));

    backdrop_ = Compositor::isRunning()
                    ? QPixmap()
                    : screen->grabWindow(0, this->x() - area.x(), this->y() - area.y(), width(), height());

    setScale(0);
    animateScale(1, animate ? kAnimationTime : kShortAnimationTime);
    setVisible(true);
}

void QControlPopup::showNow()
{
    setScale(1);
    show();
}

void QControlPopup::OnHide()
{
    if (closing_ || !poppedUp_) return;
    closing_ = true;
    // While it shrinks, presses already belong to what lies below. A pop-up window would take them all.
    setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    show();
    // Set before, it would be lost: under X11, show() makes a new window.
    windowHandle()->setFlag(Qt::WindowTransparentForInput);
    connect(animateScale(0, kAnimationTime), &QPropertyAnimation::finished, this, &QControlPopup::onClosed);
}

QPropertyAnimation* QControlPopup::animateScale(double end, int duration)
{
    delete animation_;
    animation_ = new QPropertyAnimation(this, "scale", this);
    animation_->setStartValue(scale_);
    animation_->setEndValue(end);
    animation_->setDuration(duration);
    animation_->setEasingCurve(QEasingCurve::OutQuad);
    animation_->start(QAbstractAnimation::DeleteWhenStopped);
    return animation_;
}

void QControlPopup::onClosed()
{
    close();
}

bool QControlPopup::event(QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::MouseButtonRelease:
        return mouseEvent(*static_cast<QMouseEvent*>(event));
    case QEvent::ContextMenu:
        // A menu would take the release of what is being dragged.
        return buttonHeld_ || QWidget::event(event);
    default:
        return QWidget::event(event);
    }
}

bool QControlPopup::mouseEvent(QMouseEvent& event)
{
    const bool isDoubleClick = event.type() == QEvent::MouseButtonDblClick;
    // The pad that a fixture's key opens takes the release of a picker in a panel.
    if (!poppedUp_ && event.type() == QEvent::MouseMove && !event.buttons()) endGesture();
    if (!isDoubleClick && event.type() != QEvent::MouseButtonPress) {
        const QPoint way = event.globalPos() - pressPoint_;
        hasPulled_ = hasPulled_ || (buttonHeld_ && std::hypot(way.x(), way.y()) > HandleDrag::kShortDistance);
        return QWidget::event(&event);
    }
    // The second click of those who double-click what a single click opens, chooses or closes must not change anything.
    const bool isFirst = !std::exchange(pressed_, true);
    if (closing_ || (poppedUp_ && isFirst && isDoubleClick)) return true;
    // Two short pulls, one after the other, are no double-click.
    const bool isSecondPull = std::exchange(hasPulled_, false) && isDoubleClick;
    pressPoint_ = event.globalPos();
    if (!isSecondPull) return QWidget::event(&event);
    mousePressEvent(&event);
    return true;
}

// Escape and a click that another popup swallows close the widget without the animation.
void QControlPopup::closeEvent(QCloseEvent* event)
{
    endGesture();
    if (poppedUp_) {
        poppedUp_ = false;
        emit closed();
    }
    QWidget::closeEvent(event);
}

void QControlPopup::endGesture()
{
    if (!buttonHeld_) return;
    buttonHeld_ = false;
    // The pointer is the window system's.
    QORVTimerLocker::afterwards(this, [this] { relativeDrag_.end(QCursor::pos()); });
    emitFinalValue();
}

void QControlPopup::setRangeMode(bool on)
{
    rangeMode_ = on;
}

void QControlPopup::setScale(double scale)
{
    scale_ = scale;
    // The compositor of MATE reads a window's shape only when it opens. With a compositor, what the picker doesn't
    // paint is transparent anyway.
    if (poppedUp_) setMask(backdrop_.isNull() ? shape() : scaledShape());
    update();
}

QRegion QControlPopup::scaledShape() const
{
    const QPointF center = paintCenter();
    QTransform grown;
    grown.translate(center.x(), center.y());
    grown.scale(scale_, scale_);
    grown.translate(-center.x(), -center.y());
    const QRegion region = grown.map(shape());
    // An empty mask would be none at all.
    return region.isEmpty() ? QRegion(QRect(rect().center(), QSize(1, 1))) : region;
}

double QControlPopup::angleAt(const QPoint& point) const
{
    return angleOf(point - rect().center());
}

QPoint QControlPopup::pointAt(double angleDegrees, double radius) const
{
    const double angle = -angleDegrees * M_PI / 180;
    const QPoint center = rect().center();
    return {int(center.x() + std::cos(angle) * radius), int(center.y() + std::sin(angle) * radius)};
}

double QControlPopup::distanceFromCenter(const QPoint& point) const
{
    const QPoint offset = point - rect().center();
    return std::hypot(offset.x(), offset.y());
}

double QControlPopup::degreesAt(const QPoint& point) const
{
    return angleAt(point) * 180 / M_PI;
}

QPointF QControlPopup::markAt(double degrees, double radius) const
{
    return paintPointAt(degrees, radius) - paintCenter() + rect().center();
}

double QControlPopup::degreesOfMark(const QPointF& mark) const
{
    return angleOf(mark - rect().center()) * 180 / M_PI;
}

QPointF QControlPopup::paintPointAt(double degrees, double radius) const
{
    const double angle = degrees * M_PI / 180;
    return paintCenter() + QPointF(std::cos(angle), -std::sin(angle)) * radius;
}

QPainterPath QControlPopup::ring(double outer, double inner) const
{
    QPainterPath path;
    path.addEllipse(paintCenter(), outer, outer);
    path.addEllipse(paintCenter(), inner, inner);
    return path;
}

QPainterPath QControlPopup::ringSector(double outer, double inner, double from, double sweep) const
{
    const auto square = [center = paintCenter()](double radius) {
        return QRectF(center.x() - radius, center.y() - radius, 2 * radius, 2 * radius);
    };
    QPainterPath path;
    path.arcMoveTo(square(outer), from);
    path.arcTo(square(outer), from, sweep);
    path.arcTo(square(inner), from + sweep, -sweep);
    path.closeSubpath();
    return path;
}

void QControlPopup::beginPainting(QPainter& painter)
{
    if (poppedUp_) {
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        painter.fillRect(rect(), Qt::transparent);
        painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        painter.drawPixmap(rect(), backdrop_);
        const QPointF center = paintCenter();
        painter.translate(center);
        painter.scale(scale_, scale_);
        painter.translate(-center);
    }
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
}

void QControlPopup::paintBody(QPainter& painter, double radius) const
{
    if (poppedUp_) painter.fillPath(ring(radius, 0), palette().brush(QPalette::Window));
}

QRegion QControlPopup::disc(int radius) const
{
    QRect square(0, 0, 2 * radius + 1, 2 * radius + 1);
    square.moveCenter(rect().center());
    return {square, QRegion::Ellipse};
}

QActionGroup* QControlPopup::learnActions(const QString& learn, const QString& clear)
{
    if (!learnActions_) {
        learnActions_ = new QActionGroup(this);
        learnActions_->addAction(learn);
        learnActions_->addAction(clear);
        connect(learnActions_, &QActionGroup::triggered, this, &QControlPopup::OnMenuRemote);
    }
    return learnActions_;
}
