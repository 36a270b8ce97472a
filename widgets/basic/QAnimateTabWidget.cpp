#include "widgets/basic/QAnimateTabWidget.h"

QAnimateTabWidget::QAnimateTabWidget(QWidget* parent) : QTabWidget(parent)
{
    slide_.setEasing(QEasingCurve::InOutQuad);
    setSizePolicy(QSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding, QSizePolicy::TabWidget));
    connect(this, &QTabWidget::currentChanged, this, &QAnimateTabWidget::slideToCurrent);
}

// The tab widget shows the new page already and has hidden the old one.
void QAnimateTabWidget::slideToCurrent()
{
    slide_.finish();
    QWidget* arriving = currentWidget();
    // It may be the one that was still leaving, which the end of the slide has hidden.
    if (arriving) arriving->show();
    QWidget* leaving = std::exchange(shown_, arriving);
    // Moving a tab changes the index and not the page; the page of a removed tab has nowhere to slide from.
    if (!isVisible() || !arriving || leaving == arriving || indexOf(leaving) < 0) return;

    const bool onwards = indexOf(leaving) < currentIndex();
    slide_.start(leaving, arriving, QPoint(onwards ? -arriving->width() : arriving->width(), 0));
}
