/*
 * Connects a widget that paints itself to Qt: mouse and wheel events go to the shared MouseRouter,
 * which calls the handlers back, and painting is split into a kept picture and a live layer.
 * Subclasses renew the picture with dropCachedPicture() when their data changes, and the live
 * layer alone with update(). The capture is stored in the router and not here, so that one control
 * at a time can hold it.
 */
#include "editor/controls/basic/DrawnControl.h"

#include "editor/controls/basic/MouseRouter.h"

#include <QHelpEvent>
#include <QPainter>
#include <QToolTip>

namespace zephora {

DrawnControl::DrawnControl(QWidget* parent) : QWidget(parent)
{
    setMouseTracking(true);
    // Controls open their menus from the mouse events.
    setContextMenuPolicy(Qt::PreventContextMenu);
}

DrawnControl::~DrawnControl()
{
    // The router keeps plain pointers to controls, so this one has to be taken out before it is
    // gone.
    MouseRouter::instance().forget(*this);
}

void DrawnControl::dropCachedPicture()
{
    cachedPicture_ = QPixmap();
    update();
}

QString DrawnControl::toolTipAt(const QPoint& point) const
{
    for (const auto& [area, text] : toolTips_)
        if (area.contains(point)) return text;
    return {};
}

void DrawnControl::captureMouse()
{
    MouseRouter::instance().setCapture(this);
}

void DrawnControl::releaseCapture()
{
    if (hasCapture()) MouseRouter::instance().setCapture(nullptr);
}

bool DrawnControl::hasCapture() const
{
    return MouseRouter::instance().capture() == this;
}

void DrawnControl::addToolTip(const QRect& area, const QString& text)
{
    toolTips_.append({area, text});
}

void DrawnControl::clearToolTips()
{
    toolTips_.clear();
}

bool DrawnControl::event(QEvent* event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::MouseButtonRelease:
        // Left unhandled, so Qt offers the event to the parent.
        if (!isEnabled()) return false;
        event->accept();
        MouseRouter::instance().route(*this, *static_cast<QMouseEvent*>(event));
        return true;
    case QEvent::Wheel:
        event->setAccepted(MouseRouter::instance().routeWheel(*this, *static_cast<QWheelEvent*>(event)));
        return event->isAccepted();
    case QEvent::Leave:
        MouseRouter::instance().pointerLeft(*this);
        break;
    case QEvent::Hide:
    case QEvent::WindowBlocked:
    case QEvent::WindowDeactivate:
        MouseRouter::instance().interrupt(*this);
        break;
    case QEvent::ToolTip:
        // A tip set on the widget itself wins over the rectangles.
        if (!toolTip().isEmpty()) break;
        showToolTip(static_cast<QHelpEvent*>(event)->pos());
        return true;
    default:
        break;
    }
    return QWidget::event(event);
}

void DrawnControl::paintEvent(QPaintEvent*)
{
    const qreal density = devicePixelRatioF();
    // Sizes are compared in device pixels: 100 x 50 at a density of 1.5 needs 150 x 75. A dropped
    // picture measures 0 x 0 and so is drawn again.
    if (usesCache_ && cachedPicture_.size() != size() * density) {
        QPixmap picture(size() * density);
        picture.setDevicePixelRatio(density);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.setFont(font());
        paintCached(painter);
        painter.end();
        // The default paintCached has just cleared the flag; then nothing is kept, and later
        // paints skip this block.
        if (usesCache_) cachedPicture_ = picture;
    }
    QPainter painter(this);
    painter.drawPixmap(0, 0, cachedPicture_);
    paintLive(painter);
}

void DrawnControl::showToolTip(const QPoint& point)
{
    const QString text = toolTipAt(point);
    if (text.isEmpty()) return QToolTip::hideText();
    // Names come from files: nothing in them may count as markup.
    QToolTip::showText(mapToGlobal(point),
                       "<p style='white-space:pre'>" + text.trimmed().replace('\t', "    ").toHtmlEscaped() + "</p>",
                       this);
}

} // namespace zephora
