/*
 * Builds the window around one plan and one stack of effects, which the presets panel and the
 * effects page share. OnUpdate compares the show's fixtures with those that the plan was built
 * from and rebuilds the plan and the preset pages only if they differ. While the window is hidden
 * it only clears what is outdated, and showEvent calls it again to catch up. A new selection goes
 * from the plan through selectionChanged to the tool bar and the presets. The plan's fixtures are
 * plain pointers into the show, so leaveShow drops them when the show is about to change.
 */
#include "scenebuilder/QView2D.h"

#include "Core/file/CTimingLog.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "scenebuilder/panels/effects/EffectsPage.h"
#include "scenebuilder/panels/presets/PresetsPanel.h"
#include "scenebuilder/plan/GroupBar.h"
#include "scenebuilder/plan/PlanToolBar.h"
#include "scenebuilder/plan/QGraphicsView2D.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "scenebuilder/plan/ToolsBar.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "support/dialogs/WindowPlacement.h"
#include "views/Margins.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

constexpr char kGeometryKey[] = "View2D/geometry";
// Wide enough for the plan's tool bar beside the whole panel.
constexpr QRect kFirstGeometry(100, 100, 1000, 600);
// Both the first width of the right column and the most that it can grow to.
constexpr int kPanelWidth = 435;

QGroupBox* groupBox(const char* title, std::initializer_list<QWidget*> widgets, int bottomMargin)
{
    auto* box = new QGroupBox(QtTralex::tr(title));
    auto* layout = new QVBoxLayout(box);
    layout->setContentsMargins(kBoxMargins.left(), kBoxMargins.top(), kBoxMargins.right(), bottomMargin);
    layout->setSpacing(kBoxMargins.top());
    for (QWidget* widget : widgets)
        layout->addWidget(widget);
    return box;
}

} // namespace

// The view takes the plan as its argument, so the header has to declare plan_ before view_:
// members are initialized in the order of their declaration.
QView2D::QView2D(QWidget* parent)
    : QDialog(parent, Qt::Tool), plan_(new QViewScene2D(this)), view_(new QGraphicsView2D(plan_))
{
    setWindowTitle(QtTralex::tr("Scene builder"));

    auto* splitter = new QSplitter;
    splitter->setChildrenCollapsible(false);
    // The two create methods set planBar_, effectsPage_ and tabs_, so they must run before the
    // connections below.
    splitter->addWidget(createPlan());
    splitter->addWidget(createTabs());
    splitter->setSizes({1, kPanelWidth});
    splitter->setStretchFactor(0, 1);
    splitter->setHandleWidth(10);
    splitter->setMinimumHeight(300);
    (new QHBoxLayout(this))->addWidget(splitter);

    connect(plan_, &QGraphicsScene::selectionChanged, this, &QView2D::selectionChanged);
    connect(plan_, &QViewScene2D::beamsChosen, effectsPage_, &EffectsPage::takeSelection);
    connect(effectsPage_, &EffectsPage::moveLocked, planBar_, &PlanToolBar::setMoveLocked);
    connect(effectsPage_, &EffectsPage::beamsShown, planBar_, &PlanToolBar::updateActions);
    connect(tabs_, &QTabWidget::currentChanged, this, &QView2D::OnTabPresetsEffectsChanged);
    connect(theApp(), &ORV::showAboutToChange, this, &QView2D::leaveShow);
}

QView2D::~QView2D()
{
    leaveShow();
    // The plan and the tabs are children and are destroyed by the base class, after the members
    // here are gone. Signals that they send by then must not reach this window's slots.
    plan_->disconnect(this);
    tabs_->disconnect(this);
}

QWidget* QView2D::createPlan()
{
    planBar_ = new PlanToolBar(view_);
    return groupBox("Fixtures", {planBar_, view_}, kBoxMargins.bottom());
}

QWidget* QView2D::createTabs()
{
    groupBar_ = new GroupBar(plan_);
    presets_ = new PresetsPanel(plan_, effects_);
    effectsPage_ = new EffectsPage(view_, effects_);
    tabs_ = new QTabWidget;
    tabs_->setObjectName("small");
    tabs_->tabBar()->setObjectName("small");
    tabs_->addTab(presets_, QtTralex::tr("Presets"));
    tabs_->addTab(effectsPage_, QtTralex::tr("Effects"));
    // The first tab added is the current one, and the first switch to live mode must lead to the
    // presets as well.
    otherPage_ = presets_;

    auto* column = new QWidget;
    column->setMaximumWidth(kPanelWidth);
    auto* layout = new QVBoxLayout(column);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(groupBox("Tools", {new ToolsBar(view_)}, kBoxMargins.top()));
    layout->addWidget(groupBox("Groups", {groupBar_}, kBoxMargins.top()));
    layout->addWidget(tabs_, 1);
    return column;
}

// --- Following the show ---

void QView2D::processTask()
{
    const CTimingLog timing("QView2D::processTask()", 3);
    effects_.processTask();
}

void QView2D::updateView()
{
    if (!isVisible()) return;
    effectsPage_->updateView();
    presets_->updateView();
    plan_->advance();
}

void QView2D::OnUpdate()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    groupBar_->refreshGroupButtons();
    if (show->GetFixtures().isEmpty()) view_->resetZoom();
    const bool hasOtherFixtures = show->GetFixtures() != fixtures_;
    // This happens in a hidden window too, so that no pointers to former fixtures stay behind. It
    // leaves fixtures_ empty, so the call from showEvent finds the difference again and builds the
    // plan.
    if (hasOtherFixtures) clearPlan();
    if (!isVisible()) return;

    if (hasOtherFixtures) {
        fixtures_ = show->GetFixtures();
        presets_->addPages(fixtures_);
        plan_->addFixtures(fixtures_);
        view_->OnFitOnScreen();
        effectsPage_->fixturesChanged();
    } else {
        presets_->OnTabChanged();
    }
    planBar_->setMoveEnabled(!liveMode_);
}

void QView2D::leaveShow()
{
    effectsPage_->clearEffects();
    clearPlan();
}

void QView2D::clearPlan()
{
    // Repeated calls are normal, such as leaveShow for a change of show and again from the
    // destructor.
    if (fixtures_.isEmpty()) return;
    fixtures_.clear();
    plan_->removeFixtures();
    presets_->removePages();
    planBar_->updateActions();
}

void QView2D::OnFixtureDataChanged()
{
    if (isVisible()) presets_->updatePresetsPanel();
}

void QView2D::setLiveMode(bool live)
{
    // Only a real change swaps the pages. From the effects tab, going live shows the presets and
    // remembers the effects page; going back shows the effects again. A second call with the same
    // value would undo the swap.
    if (std::exchange(liveMode_, live) != live) {
        const int effectsTab = tabs_->indexOf(effectsPage_);
        // The effects wait during the swap in both directions, because the change of page runs
        // OnTabPresetsEffectsChanged at once. The last line of the block sets the state that
        // remains.
        effectsPage_->setWaiting(true);
        // The tab must be enabled before the swap can lead to it, and may be disabled only once it
        // isn't current: Qt would otherwise pick another tab by itself.
        tabs_->setTabEnabled(effectsTab, true);
        tabs_->setCurrentWidget(std::exchange(otherPage_, tabs_->currentWidget()));
        tabs_->setTabEnabled(effectsTab, !live);
        effectsPage_->setWaiting(live);
    }
    planBar_->setMoveEnabled(!live);
}

bool QView2D::mayLoseEffects()
{
    if (!effectsPage_->hasEffects()) return true;
    const QString text =
        QtTralex::tr("Effects that are not generated yet will be lost.") + '\n' + QtTralex::tr("Continue anyway?");
    // No is the default button, so a hasty Enter keeps the effects.
    return Dialogs::question(this, windowTitle(), text, QMessageBox::Yes | QMessageBox::No, QMessageBox::No) ==
           QMessageBox::Yes;
}

void QView2D::discardEffects()
{
    effectsPage_->clearEffects();
}

void QView2D::setChannelsChanged(bool changing)
{
    // Another hand may still be moving a picker.
    effects_.setChannelsChanged(changing || presets_->isInHand());
}

// --- The selection ---

void QView2D::selectionChanged()
{
    plan_->updateSelectionLists();
    planBar_->updateActions();
    // With the mouse button down the selection may still change, so the presets aren't told yet.
    if (!plan_->isMouseDown()) presets_->selectionChanged();
}

void QView2D::OnTabPresetsEffectsChanged()
{
    presets_->showAllFixtures();
    selectionChanged();
    effectsPage_->showBeams();
}

// --- Events ---

// Minimizing the main window hides and shows this one spontaneously. The preview goes on.
void QView2D::showEvent(QShowEvent* event)
{
    if (event->spontaneous()) return;
    // Without a saved geometry the array is empty and restoreGeometry returns false.
    if (!restoreGeometry(QORVGlobalIni().value(kGeometryKey).toByteArray())) setGeometry(kFirstGeometry);
    if (!isMaximized()) keepOnScreen(*this);
    // The window already counts as visible here, so OnUpdate does what it put off while hidden.
    OnUpdate();
    effects_.setPaused(EffectStack::Hidden, false);
}

void QView2D::hideEvent(QHideEvent* event)
{
    if (!event->spontaneous()) effects_.setPaused(EffectStack::Hidden, true);
}

void QView2D::closeEvent(QCloseEvent* event)
{
    if (!isVisible()) return;
    if (!mayLoseEffects()) return event->ignore();
    QORVGlobalIni().setValue(kGeometryKey, saveGeometry());
    effectsPage_->clearEffects();
    // This is the dialog's accept, not the event's. It hides the window, and hideEvent then pauses
    // the effects.
    accept();
}

void QView2D::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel)) return cancelGesture();
    if (!(event->modifiers() & Qt::ControlModifier) || view_->hasFocus()) return;
    ctrlHeld_ = true;
    presets_->setFan(true);
}

// Escape closes nothing here, where work would be lost.
void QView2D::cancelGesture()
{
    plan_->cancelGesture();
    if (auto* entry = qobject_cast<QLineEdit*>(focusWidget())) entry->clearFocus();
}

void QView2D::keyReleaseEvent(QKeyEvent*)
{
    // Any released key ends the fan, but only a fan that Ctrl started here. The exchange makes a
    // second call harmless, as when the window is deactivated first and the release follows.
    if (std::exchange(ctrlHeld_, false)) presets_->setFan(false);
}

bool QView2D::event(QEvent* event)
{
    // The dialog that a shortcut such as Ctrl+O opens gets the release of Ctrl.
    if (event->type() == QEvent::WindowDeactivate) keyReleaseEvent(nullptr);
    return QDialog::event(event);
}
