#include "widgets/basic/QControlCollapsibleGroupBox.h"

#include <QApplication>
#include <QChildEvent>
#include <QEasingCurve>
#include <QFocusEvent>
#include <QPointer>
#include <QScopedValueRollback>
#include <QStyle>
#include <QVariantAnimation>

namespace {

constexpr int kCollapsedHeight = 30;
constexpr int kDuration = 200;

// On a child: false when its owner hid it. It then stays hidden when the box unfolds.
constexpr char kWantedProperty[] = "visibilityToParent";

bool isWanted(const QWidget* child)
{
    const QVariant wanted = child->property(kWantedProperty);
    return !wanted.isValid() || wanted.toBool();
}

// The focus also comes back by itself: with the window, with the page, or after a menu.
bool isChosen(const QFocusEvent& event)
{
    const QList<Qt::FocusReason> choices{Qt::MouseFocusReason, Qt::TabFocusReason, Qt::BacktabFocusReason};
    return choices.contains(event.reason());
}

} // namespace

QControlCollapsibleGroupBox::QControlCollapsibleGroupBox(QWidget* parent)
    : QControlCollapsibleGroupBox(QString(), parent)
{
}

QControlCollapsibleGroupBox::QControlCollapsibleGroupBox(const QString& title, QWidget* parent)
    : QGroupBox(title, parent), animation_(new QVariantAnimation(this)), maximumHeight_(maximumHeight())
{
    setCheckable(true);
    animation_->setDuration(kDuration);
    animation_->setEasingCurve(QEasingCurve::InOutQuad);
    connect(animation_, &QVariantAnimation::valueChanged, this, [this](const QVariant& height) {
        // Both limits: the contents would keep the box from getting lower than they are.
        setFixedHeight(height.toInt());
    });
    connect(animation_, &QVariantAnimation::finished, this, &QControlCollapsibleGroupBox::animationFinished);
    connect(this, &QGroupBox::toggled, this, &QControlCollapsibleGroupBox::expand);
    // For presses and the Tab key on what lies in the box.
    qApp->installEventFilter(this);
}

void QControlCollapsibleGroupBox::setSelected(bool selected)
{
    selected_ = selected;
    style()->unpolish(this);
    style()->polish(this);
}

void QControlCollapsibleGroupBox::expand(bool checked)
{
    // A box that is folded up while it still unfolds keeps the height that it was on its way to.
    const bool animating = animation_->state() == QAbstractAnimation::Running;
    if (!checked && !animating) expandedHeight_ = isVisible() ? height() : 0;
    if (checked && expandedHeight_ == 0) {
        // Collapsed before its first layout: the height comes from the contents.
        applyVisibilityToChildren();
        expandedHeight_ = sizeHint().height();
    }

    animation_->stop();
    animation_->setStartValue(height());
    animation_->setEndValue(checked ? expandedHeight_ : kCollapsedHeight);
    animation_->start();
    if (!isVisible()) animation_->setCurrentTime(kDuration);
}

void QControlCollapsibleGroupBox::animationFinished()
{
    if (isChecked()) {
        // The contents decide again: they may grow or shrink.
        setMinimumHeight(0);
        setMaximumHeight(maximumHeight_);
    }
    applyVisibilityToChildren();
}

void QControlCollapsibleGroupBox::setVisible(bool visible)
{
    {
        const QScopedValueRollback<bool> guard(forcingVisibility_, true);
        QGroupBox::setVisible(visible);
    }
    if (childrenInitialised_ || !testAttribute(Qt::WA_WState_Created)) return;
    childrenInitialised_ = true;
    applyVisibilityToChildren();
}

void QControlCollapsibleGroupBox::focusInEvent(QFocusEvent* event)
{
    QGroupBox::focusInEvent(event);
    if (isChosen(*event)) select();
}

void QControlCollapsibleGroupBox::select()
{
    setSelected(true);
    emit selectChanged(this);
}

// Losing the focus keeps the selection; the owner clears it.
void QControlCollapsibleGroupBox::focusOutEvent(QFocusEvent*) {}

void QControlCollapsibleGroupBox::childEvent(QChildEvent* event)
{
    if (event->type() == QEvent::ChildAdded && event->child()->isWidgetType()) {
        auto* child = static_cast<QWidget*>(event->child());
        if (child->testAttribute(Qt::WA_WState_ExplicitShowHide) && child->testAttribute(Qt::WA_WState_Hidden))
            child->setProperty(kWantedProperty, false);
        child->installEventFilter(this);
        // A child that is being constructed can't be shown.
        QMetaObject::invokeMethod(
            this,
            [this, child = QPointer<QWidget>(child)] {
                if (child && child->parentWidget() == this) applyVisibility(child);
            },
            Qt::QueuedConnection);
    }
    QGroupBox::childEvent(event);
}

bool QControlCollapsibleGroupBox::eventFilter(QObject* watched, QEvent* event)
{
    const bool isChoice =
        event->type() == QEvent::MouseButtonPress ||
        (event->type() == QEvent::FocusIn && watched != this && isChosen(*static_cast<QFocusEvent*>(event)));
    if (isChoice && !selected_ && isAncestorOf(qobject_cast<QWidget*>(watched))) select();
    if (!forcingVisibility_ && watched->parent() == this) {
        if (event->type() == QEvent::ShowToParent) {
            watched->setProperty(kWantedProperty, true);
            applyVisibility(static_cast<QWidget*>(watched));
        } else if (event->type() == QEvent::HideToParent) {
            watched->setProperty(kWantedProperty, false);
        }
    }
    return QGroupBox::eventFilter(watched, event);
}

void QControlCollapsibleGroupBox::applyVisibility(QWidget* child)
{
    if (!testAttribute(Qt::WA_WState_Created)) return;
    const QScopedValueRollback<bool> guard(forcingVisibility_, true);
    child->setVisible(isChecked() && isWanted(child));
    // Qt would ignore it when the owner hides a child that the box has hidden, and the box would never learn of it.
    if (isWanted(child)) child->setAttribute(Qt::WA_WState_ExplicitShowHide, false);
}

void QControlCollapsibleGroupBox::applyVisibilityToChildren()
{
    for (QWidget* child : findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        applyVisibility(child);
}
