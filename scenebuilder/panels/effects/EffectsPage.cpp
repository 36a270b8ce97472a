/*
 * Keeps three views of the same effects in step: the panels in the list, their layers on the stack
 * and their boxes or beams on the plan. A new panel gets the common duration, goes onto the stack
 * and becomes the selected one; on deletion its layer leaves the stack before the panel is
 * destroyed. Selecting an effect in the list selects its beams on the plan, and a new selection on
 * the plan goes to the selected effect unless that one has a box. Generating runs the stack over
 * the duration, clears the effects and only then commits the result.
 */
#include "scenebuilder/panels/effects/EffectsPage.h"

#include "app/ORV.h"
#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/generate/EffectStack.h"
#include "scenebuilder/generate/Generation.h"
#include "scenebuilder/generate/StepGenerator.h"
#include "scenebuilder/panels/effects/QWidgetColorEffect.h"
#include "scenebuilder/panels/effects/QWidgetCurveEffect.h"
#include "scenebuilder/panels/effects/QWidgetPosEffect.h"
#include "scenebuilder/plan/BuilderToolBar.h"
#include "scenebuilder/plan/QGraphicsView2D.h"
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "support/QtTralex.h"
#include "widgets/basic/QControlCollapsibleGroupBox.h"
#include "widgets/basic/QControlTimeEditor.h"
#include "widgets/faders/QControlSliderParameter.h"

#include <QLabel>
#include <QMenu>
#include <QScrollArea>
#include <QToolButton>
#include <QVBoxLayout>
#include <QWidgetAction>

namespace {

// Where a new box appears in the view.
constexpr QPoint kNewBoxCorner(25, 25);

// The cast holds only for panels that went through addEffect: its layout makes the group the
// parent of the panel.
QControlCollapsibleGroupBox* groupOf(const QWidgetEffect* panel)
{
    return static_cast<QControlCollapsibleGroupBox*>(panel->parentWidget());
}

// Null for a panel without a box, which the callers also use as the test for a colour effect.
QViewItemBox* boxOf(const QWidgetEffect* panel)
{
    const auto* colorPanel = qobject_cast<const QWidgetColorEffect*>(panel);
    return colorPanel ? colorPanel->box() : nullptr;
}

} // namespace

EffectsPage::EffectsPage(QGraphicsView2D* view, EffectStack& stack) : view_(view), plan_(view->plan()), stack_(stack)
{
    auto* effects = new QWidget;
    effects->setObjectName("transparent");
    list_ = new QVBoxLayout(effects);
    list_->setContentsMargins(0, 0, 0, 0);
    // Groups are inserted at index 0, so this stretch stays last and keeps them together at the
    // top.
    list_->addStretch();
    auto* scrollArea = new QScrollArea;
    scrollArea->setObjectName("transparent");
    scrollArea->setWidgetResizable(true);
    scrollArea->setWidget(effects);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 3, 0, 0);
    layout->addWidget(createToolBar());
    layout->addWidget(scrollArea);
    connect(plan_, &QViewScene2D::boxPressed, this, &EffectsPage::OnBoxPressed);
    updateActions();
}

QToolBar* EffectsPage::createToolBar()
{
    auto* bar = new BuilderToolBar;
    auto* kinds = new QMenu(this);
    kinds->addAction(QIcon(":/fxChasing.png"), QtTralex::tr("Color matrix effects"), this,
                     &EffectsPage::addColorEffect);
    kinds->addAction(QIcon(":/fxCircle.png"), QtTralex::tr("Position effect"), this, &EffectsPage::addPositionEffect);
    kinds->addAction(QIcon(":/fxSine.png"), QtTralex::tr("Curve effect"), this, &EffectsPage::addCurveEffect);
    bar->addMenu(bar->addCommand(":/effect.png", "New effect"), kinds, QToolButton::InstantPopup);
    delete_ = bar->addCommand(":/deleteFx.png", "Delete effect");
    connect(delete_, &QAction::triggered, this, &EffectsPage::deleteEffect);
    bar->addSeparator();

    auto* label = new QLabel(QtTralex::tr("Duration"));
    label->setObjectName("labelTime");
    bar->addWidget(label);
    duration_ = new QControlTimeEditor(nullptr, ORVTime(1), ORVTime(2, 0, 0));
    duration_->setTime(ORVTime(0, 5, 0));
    duration_->setMaximumWidth(120);
    connect(duration_, &QControlTimeEditor::timeChanged, this, &EffectsPage::OnTimeEffectChanged);
    bar->addWidget(duration_);
    bar->addSeparator();

    cancel_ = bar->addCommand(":/cancel.png", "Cancel");
    connect(cancel_, &QAction::triggered, this, &EffectsPage::clearEffects);
    generate_ = bar->addCommand(":/ok.png", "Generate");
    connect(generate_, &QAction::triggered, this, &EffectsPage::generateEffect);

    compression_ = new QControlSliderParameter;
    compression_->setText(QtTralex::tr("Compression"));
    compression_->setMaximum(200);
    compression_->setValue(50);
    compression_->setContentsMargins(8, 4, 8, 4);
    compression_->setMinimumWidth(280);
    auto* options = new QMenu(this);
    auto* option = new QWidgetAction(options);
    option->setDefaultWidget(compression_);
    options->addAction(option);
    bar->addMenu(generate_, options, QToolButton::MenuButtonPopup);
    bar->addStretch();
    return bar;
}

// --- Adding and deleting ---

void EffectsPage::addColorEffect()
{
    stack_.setPaused(EffectStack::ChannelsChanged, false);
    // The corner is a point of the view, mapped to the plan, so the box appears in the visible
    // part however far the plan is scrolled or zoomed.
    addEffect(new QWidgetColorEffect(plan_, view_->mapToScene(kNewBoxCorner).toPoint()), "Color effect");
}

void EffectsPage::addCurveEffect()
{
    auto* panel = new QWidgetCurveEffect;
    // The curve panel has its own list of beams. A choice made there has to select the effect and
    // show the beams on the plan, just as a click on its group does.
    connect(panel, &QWidgetEffect::ListOfFixtureChanged, this, &EffectsPage::OnEffectSelectionChanged);
    addEffect(panel, "Curve effect");
}

void EffectsPage::addPositionEffect()
{
    auto* panel = new QWidgetPosEffect;
    // The beams are taken before addEffect, which selects the panel and sends its beams back to
    // the plan. With the order reversed, the empty list of the new panel would replace the user's
    // selection.
    panel->setFixtureBeams(plan_->selection());
    addEffect(panel, "Position effect");
}

void EffectsPage::addEffect(QWidgetEffect* panel, const char* title)
{
    auto* group = new QControlCollapsibleGroupBox(QtTralex::tr(title));
    group->setObjectName("ControlCollapsibleGroupBox");
    (new QVBoxLayout(group))->addWidget(panel);
    // The list on screen runs against the order of panels_: after adding A and then B, it shows B
    // above A, while panels_ holds A, B.
    list_->insertWidget(0, group);
    connect(group, &QControlCollapsibleGroupBox::selectChanged, this,
            [this, panel] { OnEffectSelectionChanged(panel); });

    // The panel's constructor has already chosen a generator, so there is an effect to take the
    // period.
    panel->effect()->setPeriod(ORVTime(duration_->time()));
    panels_.append(panel);
    stack_.add(panel->layer());
    updateMoveLock();
    OnEffectSelectionChanged(panel);
}

void EffectsPage::deleteEffect()
{
    // The last effect goes the way of Cancel, because the fixtures have to be restored once
    // nothing plays on them any more.
    if (panels_.size() == 1) return clearEffects();
    if (selected_) deletePanel(selected_);
    updateMoveLock();
    updateActions();
}

// The layer is part of the panel, so the stack has to let go of it first. The pointers in panels_
// and selected_ go before the panel does, too. The callers bring the move lock and the actions up
// to date afterwards.
void EffectsPage::deletePanel(QWidgetEffect* panel)
{
    stack_.remove(panel->layer());
    panels_.removeOne(panel);
    if (selected_ == panel) selected_ = nullptr;
    // The focus would go on to the next effect and select it.
    if (QWidget* focus = focusWidget()) focus->clearFocus();
    // This also deletes the panel, a child of the group, and with a colour panel its box on the
    // plan.
    delete groupOf(panel);
}

void EffectsPage::clearEffects()
{
    // Without effects the fixtures are left alone, as nothing has changed them from here.
    if (panels_.isEmpty()) return;
    while (!panels_.isEmpty())
        deletePanel(panels_.last());
    EffectStack::restoreFixtures();
    updateMoveLock();
    updateActions();
}

// All effects get the duration as their period, and the colour effects look up the beams under
// their boxes once more, so the run starts from what the user sees. Cancelling the question for
// the scene leaves the effects as they are. After the run they are cleared even if it was broken
// off, but only a complete one is committed, and only when the fixtures have been restored.
void EffectsPage::generateEffect()
{
    const ORVTime duration(duration_->time());
    OnTimeEffectChanged(duration);
    updateView();
    Generation generation(compression_->value());
    if (!generation.askForScene(window())) return;
    const bool isComplete = generation.run(window(), stack_, duration.toTicks());
    clearEffects();
    if (isComplete) generation.commit();
}

void EffectsPage::updateMoveLock()
{
    // One box is enough to lock: a colour and a curve effect together do, a curve effect alone
    // does not. While the effects wait, the lock is off.
    emit moveLocked(!isWaiting_ && std::any_of(panels_.begin(), panels_.end(), boxOf));
}

// --- Waiting ---

void EffectsPage::setWaiting(bool waiting)
{
    if (isWaiting_ == waiting) return;
    isWaiting_ = waiting;
    stack_.setPaused(EffectStack::ScenePlays, waiting);
    if (waiting) stack_.withdrawPreview();
    {
        // The plan keeps quiet while boxes are hidden or shown, so that this does not pass for a
        // choice by the user.
        const QSignalBlocker blocker(plan_);
        for (const QWidgetEffect* panel : qAsConst(panels_))
            if (QViewItemBox* box = boxOf(panel)) box->setVisible(!waiting);
    }
    updateMoveLock();
    // Does nothing when the waiting begins, as isWaiting_ is already set; when it ends, the plan
    // gets the selected effect's beams back.
    showBeams();
}

void EffectsPage::fixturesChanged()
{
    // The order matters: the panels first drop beams that are gone, then the colour effects find
    // theirs under the boxes, and only then are the beams selected on the plan.
    for (QWidgetEffect* panel : qAsConst(panels_))
        panel->fixturesChanged();
    updateView();
    showBeams();
}

// --- The selected effect ---

void EffectsPage::markSelected(QWidgetEffect* panel)
{
    // Changes the page only and leaves the plan's selection alone. Null selects no effect, which
    // also disables deleting.
    selected_ = panel;
    for (const QWidgetEffect* each : qAsConst(panels_))
        groupOf(each)->setSelected(each == panel);
    updateActions();
}

void EffectsPage::OnEffectSelectionChanged(QWidgetEffect* panel)
{
    markSelected(panel);
    plan_->selectBeams(panel->fixtureBeams());
    if (QViewItemBox* box = boxOf(panel)) {
        const QSignalBlocker blocker(plan_);
        box->setSelected(true);
    }
    emit beamsShown();
}

void EffectsPage::OnBoxPressed(QViewItemBox* box)
{
    // The press came from the plan, so the effect is only marked; its beams are not selected
    // there.
    for (QWidgetEffect* panel : qAsConst(panels_))
        if (boxOf(panel) == box) markSelected(panel);
}

void EffectsPage::takeSelection()
{
    // A colour effect never takes the selection, since its beams follow from where its box lies.
    if (!selected_ || isWaiting_) return;
    if (isHidden())
        markSelected(nullptr);
    else if (!boxOf(selected_))
        selected_->setFixtureBeams(plan_->selection());
}

void EffectsPage::showBeams()
{
    if (selected_ && !isWaiting_ && !isHidden()) OnEffectSelectionChanged(selected_);
}

// --- Following ---

void EffectsPage::OnTimeEffectChanged(const QTime& time)
{
    const EffectLocker locker("EffectsPage::OnTimeEffectChanged ");
    for (QWidgetEffect* panel : qAsConst(panels_)) {
        // Panels that already have this period are spared the repaint.
        if (panel->effect()->period() == time) continue;
        panel->effect()->setPeriod(ORVTime(time));
        panel->update();
    }
}

void EffectsPage::updateView()
{
    // Only colour effects depend on the plan at each tick: fixtures or the box may have moved, and
    // there is a new frame to show.
    for (QWidgetEffect* panel : qAsConst(panels_))
        if (auto* colorPanel = qobject_cast<QWidgetColorEffect*>(panel)) colorPanel->updateBox();
    updateActions();
}

void EffectsPage::updateActions()
{
    // canGenerate reads the current show, so the lock is held over the check. Its answer can
    // change without any click on this page, which is why updateView comes here too.
    const QORVTimerLocker locker("EffectsPage::updateActions ");
    delete_->setEnabled(selected_);
    cancel_->setEnabled(!panels_.isEmpty());
    generate_->setEnabled(!panels_.isEmpty() && StepGenerator::canGenerate(*theApp()->currentShow()));
}
