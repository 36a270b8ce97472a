/*
 * Keeps one tab for each universe and, while the patch can grow, a "+" behind them whose index is
 * held in addTab_. setUniverses builds all tabs anew; the drag and wheel handlers ask isAddTab, so
 * that neither of them lands on the "+". A drag only changes the tab here.
 */
#include "widgets/patch/QTabBarPatch.h"

#include "support/QtTralex.h"
#include "widgets/patch/QControlFixtureList.h"
#include "widgets/patch/QControlPatch.h"

#include <QDragEnterEvent>
#include <QSignalBlocker>
#include <QWheelEvent>

namespace {

// The style decides on which side the close button sits, so both sides are cleared.
void removeCloseButton(QTabBar& tabs, int index)
{
    for (const QTabBar::ButtonPosition side : {QTabBar::LeftSide, QTabBar::RightSide})
        tabs.setTabButton(index, side, nullptr);
}

} // namespace

QTabBarPatch::QTabBarPatch(QWidget* parent) : QTabBar(parent)
{
    setAcceptDrops(true);
    setTabsClosable(true);
    setFocusPolicy(Qt::ClickFocus); // never because another widget goes
}

void QTabBarPatch::setUniverses(int count, int current, bool canGrow)
{
    // Removing and adding tabs moves the current one, and each step would send currentChanged.
    const QSignalBlocker blocker(this);
    while (this->count() > 0)
        removeTab(this->count() - 1);
    for (int universe = 1; universe <= count; ++universe)
        addTab(QtTralex::tr("Universe") + QStringLiteral(" %1").arg(universe));
    removeCloseButton(*this, 0);
    // Tabs count from 0, so with 3 universes the "+" has index 3. Without it, -1 matches no tab.
    addTab_ = canGrow ? addTab(QStringLiteral("+")) : -1;
    if (canGrow) removeCloseButton(*this, addTab_);
    setCurrentIndex(current);
}

QSize QTabBarPatch::tabSizeHint(int index) const
{
    // A close button makes no tab higher: the patch below would jump with the second universe.
    return {QTabBar::tabSizeHint(index).width(), QTabBar::tabSizeHint(0).height()};
}

void QTabBarPatch::dragEnterEvent(QDragEnterEvent* event)
{
    // Accepting here is what lets the move events come; they decide about the place.
    event->setAccepted(QControlFixtureList::draggedFixture(event->mimeData()) ||
                       QControlPatch::isSelection(event->mimeData()));
}

void QTabBarPatch::dragMoveEvent(QDragMoveEvent* event)
{
    const int tab = tabAt(event->pos());
    const bool isUniverse = tab >= 0 && !isAddTab(tab);
    // Moves keep coming during the drag, but choosing the tab that is already current does
    // nothing.
    if (isUniverse) setCurrentIndex(tab);
    event->setAccepted(isUniverse);
}

void QTabBarPatch::wheelEvent(QWheelEvent* event)
{
    // The wheel walks through the universes; it doesn't add one.
    const bool isForward = event->angleDelta().x() < 0 || event->angleDelta().y() < 0;
    // Accepted without a step, so that the event doesn't go on to the parent either.
    if (isForward && isAddTab(currentIndex() + 1))
        event->accept();
    else
        QTabBar::wheelEvent(event);
}
