#include "editor/controls/basic/PanelTabBar.h"

#include "editor/controls/basic/Painting.h"

#include <QPainter>
#include <QWheelEvent>

namespace zephora {
namespace {

constexpr Gradient kHeader = {{253, 253, 253}, {246, 246, 246}};
constexpr Gradient kPanel = {{228, 234, 226}, {246, 246, 246}};

} // namespace

PanelTabBar::PanelTabBar(QWidget* parent) : QTabBar(parent)
{
    setDrawBase(false);
    setExpanding(false);
    setFocusPolicy(Qt::NoFocus);
}

void PanelTabBar::setFillBackground(bool fill)
{
    fillBackground_ = fill;
    update();
}

void PanelTabBar::paintControl(QPainter& painter, const QRect& rect)
{
    fillVerticalGradient(painter, rect, kHeader);
    const QRect panel = rect.adjusted(0, kHeaderHeight, 0, 0);
    fillVerticalGradient(painter, panel, kPanel);
    drawFrame(painter, panel, kNeutralFrame);
}

QSize PanelTabBar::tabSizeHint(int index) const
{
    // One row more, so that the current tab opens the panel's frame.
    return {QTabBar::tabSizeHint(index).width(), kHeaderHeight + 1};
}

void PanelTabBar::paintEvent(QPaintEvent* event)
{
    if (fillBackground_) {
        QPainter painter(this);
        paintControl(painter, rect());
    }
    QTabBar::paintEvent(event);
}

// The wheel scrolls the control around the tabs; it doesn't choose another tab.
void PanelTabBar::wheelEvent(QWheelEvent* event)
{
    event->ignore();
}

} // namespace zephora
