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
#include "support/dialogs/WindowPlacement.h"
#include "views/Margins.h"

#include <QGroupBox>
#include <QKeyEvent>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

constexpr char kGeometryKey[] = "View2D/geometry";
// Wide enough for the plan's tool bar beside the whole panel.
constexpr QRect kFirstGeometry(100, 100, 1000, 600);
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

QView2D::QView2D(QWidget* parent)
    : QDialog(parent, Qt::Tool), plan_(new QViewScene2D(this)), view_(new QGraphicsView2D(plan_))
{
    setWindowTitle(QtTralex::tr("Scene builder"));

    auto* splitter = new QSplitter;
    splitter->addWidget(createPlan());
    splitter->addWidget(createTabs());
    splitter->setSizes({1, kPanelWidth});
    splitter->setStretchFactor(0, 1);
    splitter->setHandleWidth(10);
    splitter->setMinimumHeight(300);
    (new QHBoxLayout(this))->addWidget(splitter);

    connect(plan_, &QGraphicsScene::selectionChanged, this, &QView2D::selectionChanged);
    connect(effectsPage_, &EffectsPage::moveLocked, planBar_, &PlanToolBar::setMoveLocked);
    connect(effectsPage_, &EffectsPage::beamsShown, planBar_, &PlanToolBar::updateActions);
    connect(tabs_, &QTabWidget::currentChanged, this, &QView2D::OnTabPresetsEffectsChanged);
    connect(theApp(), &ORV::showAboutToChange, this, &QView2D::clearPlan);
}

QView2D::~QView2D()
{
    clearPlan();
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
    presets_->updateAvailability();
    plan_->advance();
}

void QView2D::OnUpdate()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    groupBar_->refreshGroupButtons();
    if (show->GetFixtures().isEmpty()) view_->resetZoom();
    if (show->GetFixtures() != fixtures_) {
        clearPlan();
    }
    if (!isVisible()) return;

    if (show->GetFixtures() == fixtures_) {
        presets_->OnTabChanged();
    } else {
        fixtures_ = show->GetFixtures();
        presets_->addPages(fixtures_);
        plan_->addFixtures(fixtures_);
        view_->OnFitOnScreen();
    }
    planBar_->setMoveEnabled(!liveMode_);
}

void QView2D::clearPlan()
{
    if (fixtures_.isEmpty() && effects_.layers().isEmpty()) return;
    effectsPage_->clearEffects();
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
    liveMode_ = live;
    if (live) {
        tabs_->setCurrentWidget(presets_);
        effectsPage_->clearEffects();
    }
    tabs_->setTabEnabled(tabs_->indexOf(effectsPage_), !live);
    planBar_->setMoveEnabled(!live);
}

void QView2D::setChannelsChanged(bool changing)
{
    effects_.setChannelsChanged(changing);
}

// --- The selection ---

void QView2D::selectionChanged()
{
    plan_->updateSelectionLists();
    planBar_->updateActions();
    if (plan_->isMouseDown()) return;
    effectsPage_->takeSelection();
    presets_->selectionChanged();
}

void QView2D::OnTabPresetsEffectsChanged()
{
    if (!isVisible() || tabs_->currentWidget() != presets_) return;
    presets_->showAllFixtures();
    selectionChanged();
}

// --- Events ---

// Minimizing the main window hides and shows this one spontaneously. The preview goes on.
void QView2D::showEvent(QShowEvent* event)
{
    if (event->spontaneous()) return;
    if (!restoreGeometry(QORVGlobalIni().value(kGeometryKey).toByteArray())) setGeometry(kFirstGeometry);
    if (!isMaximized()) keepOnScreen(*this);
    OnUpdate();
    effects_.setPaused(EffectStack::Hidden, false);
}

void QView2D::hideEvent(QHideEvent* event)
{
    if (!event->spontaneous()) effects_.setPaused(EffectStack::Hidden, true);
}

void QView2D::closeEvent(QCloseEvent*)
{
    if (!isVisible()) return;
    QORVGlobalIni().setValue(kGeometryKey, saveGeometry());
    effectsPage_->clearEffects();
    accept();
}

void QView2D::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel)) return reject();
    if (!(event->modifiers() & Qt::ControlModifier) || view_->hasFocus()) return;
    ctrlHeld_ = true;
    presets_->setFan(true);
}

void QView2D::keyReleaseEvent(QKeyEvent*)
{
    if (std::exchange(ctrlHeld_, false)) presets_->setFan(false);
}
