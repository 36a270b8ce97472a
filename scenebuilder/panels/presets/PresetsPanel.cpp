/*
 * Turns what the user does with the pickers, the toolbar and the plan into changes of beam levels.
 * A picker's running reports pass from its page through changing() to a fresh BeamEditor on the
 * plan's selection; the final report goes through changed(), which records the gesture and, with a
 * drawing tool, fills the checked slot. The plan's pen and paint signals apply those slots. In the
 * other direction, updateView() compares the selected step with shown_ and has the current page
 * show new values, but waits while a mouse button is down.
 */
#include "scenebuilder/panels/presets/PresetsPanel.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/ShowEdit.h"
#include "app/UserOptions.h"
#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/generate/EffectStack.h"
#include "scenebuilder/panels/presets/BeamEditor.h"
#include "scenebuilder/panels/presets/PresetsPage.h"
#include "scenebuilder/plan/BuilderToolBar.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "support/QtTralex.h"
#include "widgets/basic/HandleDrag.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/basic/QAnimateTabWidget.h"

#include <QActionGroup>
#include <QGraphicsOpacityEffect>
#include <QMenu>
#include <QSet>
#include <QVBoxLayout>

namespace {

constexpr int kTitleLength = 8;
constexpr qreal kDisabledOpacity = 0.35;

struct FanShape
{
    const char* icon;
    const char* text;
    RampShape shape;
};
// The first row gives the button its look at the start, so it must be the shape that fanShape_
// starts with. The table is static, which lets the menu's lambdas keep references to its rows.
constexpr FanShape kFanShapes[] = {{":/fanStart.png", "Linear fan from start", RampShape::Rising},
                                   {":/fanEnd.png", "Linear fan from end", RampShape::Falling},
                                   {":/fanCentre.png", "Linear fan from center", RampShape::UpAndDown},
                                   {":/fanInvCentre.png", "Linear fan from both ends", RampShape::DownAndUp}};

bool isPlaying()
{
    return theApp()->currentShow() && theApp()->currentShow()->IsPlaying();
}

// The cast is unchecked: the plan's pen and paint signals must carry beam items.
CORVFixtureBeam* beamOf(QGraphicsItem* item)
{
    return static_cast<QViewItemFixtureBeam*>(item)->beam();
}

} // namespace

PresetsPanel::PresetsPanel(QViewScene2D* plan, EffectStack& effects)
    : plan_(plan), effects_(effects), categories_(new QAnimateTabWidget), pale_(new QGraphicsOpacityEffect)
{
    categories_->setObjectName("tabPreset");
    categories_->setTabPosition(QTabWidget::West);
    categories_->setElideMode(Qt::ElideRight);
    // The page has to exist before updatePresetIcons() asks for page(). Adding the first tab must
    // also come before currentChanged is connected, as OnTabChanged() uses fan_ and slotActions_,
    // which createToolBar() sets.
    addPage(nullptr, QtTralex::tr("All"));
    // The pickers draw themselves and look the same when disabled.
    pale_->setOpacity(kDisabledOpacity);
    pale_->setEnabled(false);
    categories_->setGraphicsEffect(pale_);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 3, 0, 0);
    layout->addWidget(createToolBar());
    layout->addWidget(categories_);
    updatePresetIcons();

    connect(categories_, &QTabWidget::currentChanged, this, &PresetsPanel::OnTabChanged);
    connect(plan, &QViewScene2D::itemDrawedWithPen, this, &PresetsPanel::itemDrawedWithPen);
    connect(plan, &QViewScene2D::itemDrawedWithPaint, this, &PresetsPanel::itemDrawedWithPaint);
}

QToolBar* PresetsPanel::createToolBar()
{
    auto* bar = new BuilderToolBar;
    beamOn_ = bar->addCommand(":/beamOn.png", "Beam On");
    connect(beamOn_, &QAction::triggered, this, &PresetsPanel::beamOn);
    bar->addSeparator();
    // Each action's data is used as an index into slots_, so it has to be 0 or 1.
    slotActions_ = new QActionGroup(this);
    bar->addChoice(slotActions_, ":/preset.png", "Preset 1");
    bar->addChoice(slotActions_, ":/preset.png", "Preset 2");
    slotActions_->setEnabled(false);
    connect(bar->addCommand(":/reset.png", "Reset"), &QAction::triggered, this, &PresetsPanel::reset);
    bar->addStretch();
    bar->addSeparator();
    addFanButton(bar);
    return bar;
}

// The button switches the fan on and off, and shows the shape that was chosen in its menu.
void PresetsPanel::addFanButton(BuilderToolBar* bar)
{
    fan_ = bar->addCommand(kFanShapes[0].icon, kFanShapes[0].text);
    fan_->setCheckable(true);
    connect(fan_, &QAction::triggered, this, &PresetsPanel::setFan);

    auto* menu = new QMenu(this);
    auto* shapes = new QActionGroup(this);
    for (const FanShape& shape : kFanShapes) {
        QAction* action = shapes->addAction(menu->addAction(QIcon(shape.icon), QtTralex::tr(shape.text)));
        action->setCheckable(true);
        action->setChecked(shape.shape == fanShape_);
        // Choosing a shape neither switches the fan on nor moves a beam; the next change reads
        // fanShape_ through editor().
        connect(action, &QAction::triggered, this, [this, action, &shape] {
            fanShape_ = shape.shape;
            fan_->setIcon(action->icon());
            fan_->setText(action->text());
        });
    }
    bar->addMenu(fan_, menu, QToolButton::MenuButtonPopup);
}

// --- The pages ---

void PresetsPanel::addPages(const QList<CORVFixture*>& fixtures)
{
    QSet<const CZFLFixture*> types;
    for (const CORVFixture* fixture : fixtures) {
        CZFLFixture* type = fixture->GetZFLFixture();
        if (types.contains(type)) continue;
        types.insert(type);
        const QString name = type->GetName();
        // A name of up to eight characters stays whole, while "Spot & Wash" becomes "Spot & W...".
        // The ampersands are doubled after the cut, giving "Spot && W...", because a tab takes a
        // single one as the mark of a shortcut.
        QString title = name.size() > kTitleLength ? name.left(kTitleLength) + "..." : name;
        addPage(type, title.replace('&', "&&"));
        categories_->setTabToolTip(categories_->count() - 1, plainToolTip(name));
    }
}

void PresetsPanel::addPage(CZFLFixture* type, const QString& title)
{
    auto* page = new PresetsPage(type);
    categories_->addTab(page, title);

    connect(page, &PresetsPage::colorChanging, this, [this](const RangeColor& color, ColorPart part) {
        changing([&](const BeamEditor& beams) { beams.setColor(color, part); });
    });
    connect(page, &PresetsPage::colorsTried, this, &PresetsPanel::beginTrial);
    connect(page, &PresetsPage::colorsDropped, this, &PresetsPanel::dropColors);
    connect(page, &PresetsPage::touched, this, &PresetsPanel::updateClearedPage);
    connect(page, &PresetsPage::colorChanged, this, [this, type](const RangeColor& color) {
        gesture_.endTrial();
        // A slot holds single values, so it takes just the end of a range, here and in the final
        // reports below.
        changed([&](PresetSlot& slot) { slot.setColor(type, color.end); });
    });
    connect(page, &PresetsPage::dimmerChanging, this, [this](CZFLPreset*, const RangeValue& value) {
        changing([&](const BeamEditor& beams) { beams.setDimmer(value); });
    });
    connect(page, &PresetsPage::dimmerChanged, this, [this, type](CZFLPreset*, const RangeValue& value) {
        changed([&](PresetSlot& slot) { slot.setDimmer(type, value.end); });
    });
    connect(page, &PresetsPage::panTiltChanging, this, [this](const RangePoint& position, PositionPart part) {
        changing([&](const BeamEditor& beams) { beams.setPanTilt(position, part); });
    });
    connect(page, &PresetsPage::panTiltChanged, this, [this, type](const RangePoint& position) {
        changed([&](PresetSlot& slot) { slot.setPanTilt(type, position.end); });
    });
    connect(page, &PresetsPage::presetChanging, this,
            [this](CZFLChannel* channel, CZFLPreset* preset, const RangeValue& value) {
                changing([&](const BeamEditor& beams) { beams.setPreset(*channel, preset, value); });
            });
    connect(page, &PresetsPage::presetChanged, this,
            [this, type](CZFLChannel* channel, CZFLPreset* preset, const RangeValue& value) {
                changed([&](PresetSlot& slot) { slot.setPreset(type, channel, preset, value.end); });
            });
}

void PresetsPanel::removePages()
{
    // With the tab widget's signals blocked, OnTabChanged() doesn't run while pages go away, so
    // the fan and the icons are seen to here. The fan goes first, since setFan() reaches just the
    // current page.
    const QSignalBlocker blocker(categories_);
    setFan(false);
    showAllFixtures();
    // Page 0, for all fixtures, stays. removeTab() doesn't delete the page, so that is done here;
    // the next one then moves to index 1, until there is none.
    while (const QWidget* typePage = categories_->widget(1)) {
        categories_->removeTab(1);
        delete typePage;
    }
    for (PresetSlot& slot : slots_)
        slot.forgetTypes();
    updatePresetIcons();
    // A picker that was being dragged will report no end.
    effects_.setPaused(EffectStack::ChannelsChanged, false);
}

void PresetsPanel::showAllFixtures()
{
    categories_->setCurrentIndex(0);
}

PresetsPage* PresetsPanel::page() const
{
    return static_cast<PresetsPage*>(categories_->currentWidget());
}

void PresetsPanel::OnTabChanged()
{
    plan_->setCategory(page()->type());
    updatePresetIcons();
    selectionChanged();
}

void PresetsPanel::selectionChanged()
{
    // This also covers a change of page: the new page may still be in range mode from its last
    // visit.
    setFan(false);
    slotActions_->setEnabled(plan_->tool() != QViewScene2D::Tool::Select);
    updatePresetsPanel();
}

void PresetsPanel::updatePresetsPanel()
{
    const QList<CORVFixtureBeam*> beams = plan_->selection();
    // With a picker in hand the update is put off: isOutdated_ stays true, and updateView() tries
    // again once no mouse button is down. With nothing selected, the pickers keep what they
    // showed.
    isOutdated_ = isInHand();
    if (beams.isEmpty() || isOutdated_) return;
    const EffectLocker locker("PresetsPanel::updatePresetsPanel ");
    effects_.withdrawPreview();
    // Null clears the pickers while a scene plays; a press then brings the live values through
    // updateClearedPage().
    page()->showValues(isPlaying() ? nullptr : beams.last());
    shown_ = selectedValues();
}

bool PresetsPanel::isInHand() const
{
    return page()->isInHand();
}

// A picker that shows nothing would move the lamps from nowhere.
void PresetsPanel::updateClearedPage()
{
    const QList<CORVFixtureBeam*> beams = plan_->selection();
    const QORVTimerLocker locker("PresetsPanel::updateClearedPage ");
    if (!beams.isEmpty()) page()->showValues(beams.last());
}

PresetsPanel::StepValues PresetsPanel::selectedValues() const
{
    const CORVShow* show = theApp()->currentShow();
    const QList<CORVFixtureBeam*> beams = plan_->selection();
    // During playback the result is empty, so new levels in the selected step don't bring updates
    // then.
    if (!show || isPlaying() || beams.isEmpty() || show->GetSelectedSteps().isEmpty()) return {};
    const CORVStep* step = show->GetSelectedSteps().last();
    return {step, step->GetFixtureDmx(beams.last()->GetFixture())};
}

void PresetsPanel::setFan(bool on)
{
    // setChecked() doesn't emit triggered, so this doesn't call setFan() again.
    fan_->setChecked(on);
    page()->setRangeMode(on);
}

void PresetsPanel::updatePresetIcons()
{
    for (QAction* action : slotActions_->actions())
        action->setIcon(slots_[action->data().toInt()].icon(page()->type()));
}

void PresetsPanel::updateView()
{
    if (HandleDrag::isReleaseLost()) page()->endGesture();
    // A picker that is being dragged must still hear of the end.
    if (QApplication::mouseButtons() != Qt::NoButton) return;
    // Another step was selected, or its levels changed, by undo for instance.
    if (isOutdated_ || selectedValues() != shown_) updatePresetsPanel();
    beamOn_->setEnabled(!isPlaying());
    // During playback a change reaches beams only if the gesture overrides the scene; otherwise
    // the pages are disabled and drawn pale. The return above puts this off until the mouse
    // buttons are up, so a picker isn't disabled in the middle of a drag.
    const bool actsOnBeams = !isPlaying() || LevelGesture::overridesScene();
    categories_->setEnabled(actsOnBeams);
    pale_->setEnabled(!actsOnBeams);
}

// --- Changing beams ---

BeamEditor PresetsPanel::editor()
{
    return {plan_->selection(), fanShape_, gesture_};
}

void PresetsPanel::changing(const std::function<void(const BeamEditor&)>& set)
{
    const EffectLocker locker("PresetsPanel::changing ");
    // Stays set between the reports; changed() or dropColors() takes it back, and removePages()
    // lifts the pause when neither will come.
    effects_.setChannelsChanged(true);
    const OutModeEdit edit;
    // With a drawing tool the beams stay as they are during the drag and the slot is filled at the
    // end, unless the gesture overrides the scene.
    if (LevelGesture::overridesScene() || plan_->tool() == QViewScene2D::Tool::Select) set(editor());
}

void PresetsPanel::changed(const std::function<void(PresetSlot&)>& fill)
{
    const EffectLocker locker("PresetsPanel::changed ");
    effects_.setChannelsChanged(false);
    // Comes before the return below, whatever the tool, since changing() may have reached beams
    // with a drawing tool too.
    gesture_.record();
    // The pickers show it already, and a range.
    shown_ = selectedValues();
    if (isPlaying() || plan_->tool() == QViewScene2D::Tool::Select) return;
    fill(slots_[slotActions_->checkedAction()->data().toInt()]);
    updatePresetIcons();
}

// A trial has two ways out: the page's colorChanged ends it and records, while dropColors() gives
// the colours up.
void PresetsPanel::beginTrial(QObject* dialog)
{
    const QORVTimerLocker locker("PresetsPanel::beginTrial ");
    gesture_.beginTrial(dialog);
}

// Lets the effects go on, as changed() does, but doesn't call record() and leaves the slots alone.
void PresetsPanel::dropColors()
{
    const EffectLocker locker("PresetsPanel::dropColors ");
    effects_.setChannelsChanged(false);
    const OutModeEdit edit;
    gesture_.dropColors();
}

void PresetsPanel::beamOn()
{
    const EffectLocker locker("PresetsPanel::beamOn ");
    effects_.withdrawPreview();
    editor().beamOn();
    gesture_.record();
    updatePresetsPanel();
}

void PresetsPanel::reset()
{
    const EffectLocker locker("PresetsPanel::reset ");
    const OutModeEdit edit;
    editor().reset();
    // Marks the page as cleared, so the next press has it fetch the beam's live values before the
    // picker reacts.
    page()->showValues(nullptr);
}

// Here type is not a type of fixture but the index of the slot, 0 or 1. Each item drawn is
// recorded on its own.
void PresetsPanel::itemDrawedWithPen(QGraphicsItem* item, uchar type)
{
    const EffectLocker locker("PresetsPanel::itemDrawedWithPen ");
    const OutModeEdit edit;
    effects_.withdrawPreview();
    slots_[type].drawWithPen(page()->type(), beamOf(item), gesture_);
    gesture_.record();
}

void PresetsPanel::itemDrawedWithPaint(QGraphicsItem* item, uchar type)
{
    const EffectLocker locker("PresetsPanel::itemDrawedWithPaint ");
    const OutModeEdit edit;
    effects_.withdrawPreview();
    // The clicked beam is just the pattern; the selection is what gets painted, whether or not
    // that beam is in it.
    slots_[type].fill(page()->type(), plan_->selection(), *beamOf(item), gesture_);
    gesture_.record();
}
