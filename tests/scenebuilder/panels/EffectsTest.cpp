/*
 * Drives the effects page of the scene builder as a user would: effects are added, given lamps by
 * selecting on the plan, previewed by window.tick() and written into a scene by "Generate". The
 * tests hold the generated steps against the preview, and check which effect owns a selection when
 * focus, pages or tools change. Beams belong to the selected effect, so the order of adding,
 * clicking and selecting decides what a test means. Answers to dialogs are queued before the
 * action that opens them.
 */
#include "scenebuilder/effects/position/QEffectPosition.h"
#include "tests/scenebuilder/BuilderTest.h"
#include "tests/support/dialogs/DialogUser.h"
#include "tests/widgets/MouseHelp.h"
#include "widgets/pickers/QControlColorPalette.h"
#include "widgets/pickers/QControlPositionEffect.h"

#include <QButtonGroup>
#include <QProgressDialog>
#include <QTest>

#include <optional>

namespace {

// Adds the answering of dialogs to the builder's fixture, so that a test can line up replies and
// then trigger an action that would otherwise wait for a user.
class Effects : public BuilderTest, protected DialogUser
{
protected:
    // Generates from the effects at hand. Yes to the question puts the steps into a new scene, No
    // replaces those of the current one. The answer is queued first, because the message opens
    // while the action is still running.
    void generate(QMessageBox::StandardButton newScene, int compression = 0)
    {
        setSlider(*builder, "Compression", compression);
        expectMessage(newScene);
        trigger("Generate");
    }
};

TEST_F(Effects, GeneratedStepsAreWhatThePreviewShowed)
{
    open({kSpot, kPar, kBar});
    setDuration(10);
    setSlider(addCurve("All - Dimmer"), "Phasing", 70);
    setSlider(addEffect("Position effect"), "Phasing", 100);
    addMatrix("Plasma", {155, 90, 200, 70});
    // The bar's channel moves the par's as well.
    addCurve("led - Red 1");
    std::vector<CFixtureDmxList> previewed(10);
    for (CFixtureDmxList& values : previewed) {
        // One tick of the window moves the preview by one tick of the effects, so entry n is what
        // step n must hold.
        window.tick();
        for (const CORVFixture* each : show().GetFixtures())
            values.SetFixtureDmx(each->GetDmx());
    }
    // If the preview stood still, the comparison below would pass with ten equal steps and prove
    // little.
    ASSERT_FALSE(previewed[1].At(0).IsSameOutput(previewed[2].At(0)));

    CORVScene& scene = *show().GetCurrentScene();
    // Kept as a pointer: undo must bring back this very step, not one with equal levels.
    const CORVStep* replaced = scene.GetCurrentStep();
    generate(QMessageBox::No);
    ASSERT_EQ(scene.GetNumberofStep(), 10);
    // Compared by fixture and not by position in the list, since a step may hold its fixtures in
    // another order.
    for (int tick = 0; tick < 10; ++tick)
        for (const CFixtureDmx& values : previewed[tick])
            EXPECT_EQ(scene.GetStep(tick)->GetFixtureDmx(values.GetFixture()).GetOutput(), values.GetOutput()) << tick;
    // Once generated, the effects are gone from the plan and the lamps can be moved again.
    EXPECT_TRUE(plan().boxes().isEmpty());
    EXPECT_TRUE(action("Enable move fixture(s)").isEnabled());
    theApp()->undoStack()->undo();
    EXPECT_EQ(scene.GetSteps(), QList{const_cast<CORVStep*>(replaced)});
}

TEST_F(Effects, AChannelOfTheFirstBeamStandsForThatOfEveryBeam)
{
    open({kBar});
    // At full offset the curve is cut off at the top throughout, so its 125 ticks are alike and
    // can merge into one step that lasts as long as all of them.
    setSlider(addCurve("led - Red 1"), "Offset", 100);
    generate(QMessageBox::Yes, 50);
    ASSERT_EQ(show().GetScene(1)->GetNumberofStep(), 1) << "all steps are equal";
    EXPECT_EQ(show().GetScene(1)->GetTotalTicks(), 125);
    EXPECT_EQ(show().GetScene(1)->GetStep(0)->GetDmxValue(CDmxAddr(12)), 255) << "Red 4";
}

TEST_F(Effects, CompressionMergesAsTheFinishedSceneWould)
{
    open({kSpot, kPar});
    // The curve is added anew in each round, so scene 1 gets the plain steps and scene 2 those
    // compressed while generating.
    for (const int compression : {0, 50}) {
        setSlider(addCurve("All - Dimmer"), "Size", 150);
        generate(QMessageBox::Yes, compression);
    }
    CORVScene& whole = *show().GetScene(1);
    const CORVScene& compressed = *show().GetScene(2);
    ASSERT_EQ(whole.GetNumberofStep(), 125);
    // The plain scene is compressed afterwards and serves as the yardstick. It must have been
    // counted before, since this changes it in place.
    whole.OptimizeSteps(50);
    ASSERT_EQ(compressed.GetNumberofStep(), whole.GetNumberofStep());
    for (int i = 0; i < whole.GetNumberofStep(); ++i) {
        EXPECT_EQ(compressed.GetStep(i)->GetFadeTime(), whole.GetStep(i)->GetFadeTime()) << i;
        EXPECT_EQ(compressed.GetStep(i)->GetWaitTime(), whole.GetStep(i)->GetWaitTime()) << i;
        // With a tolerance of 0 the levels must match exactly, not just look alike.
        EXPECT_TRUE(compressed.GetStep(i)->GetDmxData().IsSimilar(whole.GetStep(i)->GetDmxData(), 0)) << i;
    }
}

TEST_F(Effects, TransparentPixelsLeaveTheLampAsItIs)
{
    open({kPar});
    trigger("Select all fixtures");
    trigger("Beam On");
    setDuration(1);
    // A small hotspot leaves the fire transparent where the lamp stands. Drawn as black, it would
    // put out the white that "Beam On" has set.
    setSlider(addMatrix("Fire", {100, 120, 100, 200}), "Hotspot", 10);
    window.tick();
    EXPECT_EQ(beam(0).GetColor().rgb(), qRgb(255, 255, 255));
    generate(QMessageBox::Yes);
    EXPECT_EQ(show().GetScene(1)->GetStep(0)->GetDmxValue(CDmxAddr(1)), 255);
}

TEST_F(Effects, ALampAtTheEdgeOfTheBoxTakesPart)
{
    open({kPar});
    const QPointF centre = plan().beamItems().first()->scenePos() + QViewItemFixtureBeam::kCentre;
    // The box begins 99.7 before the centre of the lamp and is 100 wide, so the centre lies just
    // 0.3 inside its far corner. Rounding to whole pixels could lose it.
    addMatrix("Plasma", {centre - QPointF(99.7, 99.7), QSizeF(100, 100)});
    ASSERT_EQ(beam(0).GetColor(), QColor(Qt::black));
    window.tick();
    EXPECT_NE(beam(0).GetColor(), QColor(Qt::black));
}

TEST_F(Effects, AbortLeavesTheShowAsItWas)
{
    open({kSpot});
    setDuration(3000);
    addCurve("All - Dimmer");
    // The question is answered with Yes, so that the work starts and its progress dialog is there
    // to be cancelled. 3000 ticks give it enough to do.
    expectMessage(QMessageBox::Yes);
    expectDialog<QProgressDialog>([](QProgressDialog& progress) { progress.cancel(); });
    trigger("Generate");
    EXPECT_EQ(theApp()->undoStack()->count(), 0);
    EXPECT_FALSE(action("Cancel").isEnabled());
}

TEST_F(Effects, ThePreviewGivesWay)
{
    open({kSpot});
    // Plants a dimmer level and sees whether a tick overwrites it. This tells a running preview
    // from a resting one as long as the curve does not itself give 7 at that tick.
    const auto isPreviewing = [this] {
        beam(0).SetDimmer(7);
        window.tick();
        return beam(0).GetDimmer() != 7;
    };
    EXPECT_FALSE(isPreviewing());
    addCurve("All - Dimmer");
    EXPECT_TRUE(isPreviewing());
    builder->setChannelsChanged(true);
    EXPECT_FALSE(isPreviewing());
    builder->setChannelsChanged(false);
    EXPECT_TRUE(isPreviewing());

    // The returned pointer is held to the end of the test, so the step stays alive after it has
    // left the scene. The preview can do without a step; "Generate" cannot.
    const std::shared_ptr<CORVStep> onlyStep = show().GetCurrentScene()->DeleteStep(&step());
    EXPECT_TRUE(isPreviewing());
    EXPECT_FALSE(action("Generate").isEnabled());
    builder->setLiveMode(true);
    EXPECT_FALSE(isPreviewing());
    EXPECT_FALSE(pages().isTabEnabled(1));
}

TEST_F(Effects, AnEffectKeepsItsBeamsWhileOthersAreEdited)
{
    open({kSpot, kSpot, kSpot});
    trigger("Select odd fixtures");
    // The odd fixtures are those at index 0 and 2; inverted, the effect gets 2 before 0. The order
    // is part of what it must keep.
    trigger("Invert index");
    QWidgetEffect& movement = addEffect("Position effect");
    addMatrix("Line", {0, 0, 90, 90});
    trigger("Select all fixtures");

    // Sent by hand to the box around the panel, with the mouse as the reason, as a click on it
    // would do. The movement then shows its own beams again, not all three.
    QFocusEvent focus(QEvent::FocusIn, Qt::MouseFocusReason);
    QCoreApplication::sendEvent(movement.parent(), &focus);
    EXPECT_EQ(selected(), (std::vector{2, 0}));
    // Dragging the box of the matrix makes that effect the selected one, so "Delete effect" below
    // removes it and not the movement.
    dragOnPlan({{45, 45}, {40, 40}});
    EXPECT_EQ(movement.fixtureBeams(), (QList{&beam(2), &beam(0)}));

    trigger("Delete effect");
    EXPECT_TRUE(plan().boxes().isEmpty());
    EXPECT_FALSE(action("Delete effect").isEnabled());
    window.tick();
    // The movement is still there and has turned the heads in the tick before; cancelling must put
    // them back.
    trigger("Cancel");
    EXPECT_EQ(beam(0).GetPan(), 0);
}

TEST_F(Effects, OnlyAChoiceMadeWithTheEffectInSightMovesItToOtherLamps)
{
    open({kPar, kSpot, kPar, kSpot});
    const auto showPage = [this](int page) { pages().setCurrentIndex(page); };
    const auto showSpots = [this] { categories().setCurrentIndex(2); };
    // One way of getting away from the effect and back. Without a value, selectedAfter stands for
    // the effect's own lamps; an empty list says that nothing may be selected.
    struct Way
    {
        const char* name;
        std::function<void()> go;
        std::optional<std::vector<int>> selectedAfter = {}; // else the effect's
    };
    const Way ways[] = {{"the spots' page in Live",
                         [&] {
                             builder->setLiveMode(true);
                             showSpots();
                             trigger("Select all fixtures");
                             builder->setLiveMode(false);
                         }},
                        {"the spots' page", [&] { showPage(0), showSpots(), showPage(1); }},
                        {"the pen", [&] { trigger("Pen"), trigger("Select fixture(s)"); }, std::vector<int>{}},
                        {"a drag that was given up",
                         [&] {
                             // Starts on lamp 1 and would move the selection, but Escape comes
                             // before the button is released, so the choice does not count.
                             dragOnPlan({centreOf(1), centreOf(1) + QPointF(0, 30)}, Qt::LeftButton, {},
                                        [this] { QTest::keyClick(builder, Qt::Key_Escape); });
                         }},
                        {"a choice for the presets",
                         [&] {
                             // Selecting a lamp on the presets page changes the selection for
                             // good, but not the beams of the effect left on the other page.
                             showPage(0), dragOnPlan({centreOf(1), centreOf(1)}), showPage(1);
                         },
                         std::vector{1}}};
    const std::vector<int> kChosen[] = {{0}, {2, 0}, {3, 2, 0}};
    for (const Way& way : ways)
        for (const std::vector<int>& lamps : kChosen) {
            SCOPED_TRACE(way.name);
            QWidgetEffect& effect = addEffect("Position effect");
            // Selecting inside chooseBeams() counts as a choice by the user, which the effect
            // takes over. The lists run from high to low, so a loss of order would show.
            plan().chooseBeams([&] {
                QList<CORVFixtureBeam*> beams;
                for (const int lamp : lamps)
                    beams.append(&beam(lamp));
                plan().selectBeams(beams);
            });
            const QList<CORVFixtureBeam*> beams = effect.fixtureBeams();
            EXPECT_EQ(beams.size(), int(lamps.size()));
            way.go();
            builder->OnUpdate(); // a step was added
            EXPECT_EQ(effect.fixtureBeams(), beams);
            EXPECT_EQ(selected(), way.selectedAfter.value_or(lamps));

            // The next effect is for what is selected.
            EXPECT_EQ(addEffect("Position effect").fixtureBeams(), plan().selection());
            // By now the second effect is the selected one, so this choice goes to it and must
            // leave the first alone.
            trigger("Select all fixtures");
            EXPECT_EQ(effect.fixtureBeams(), beams);
            // Clears the effects, so the next combination starts from an empty page.
            trigger("Cancel");
        }
}

TEST_F(Effects, OnlyTheChoiceOfAnotherGeneratorEndsTheSettings)
{
    open({kPar});
    const QWidgetEffect& panel = addMatrix("Spiral", {0, 0, 90, 90});
    const QList<QAbstractButton*> generators = panel.findChild<QButtonGroup*>()->buttons();
    const QEffect* spiral = panel.effect();
    // Button 1 is the spiral's own. Choosing it again must keep the effect object, and with it the
    // settings.
    QTest::mouseClick(generators[1], Qt::LeftButton);
    EXPECT_EQ(panel.effect(), spiral);
    // The last generator asks for a file. An empty answer gives up the choice, so both the effect
    // and the checked button stay as they were.
    expectFileDialog({});
    QTest::mouseClick(generators.last(), Qt::LeftButton);
    EXPECT_EQ(panel.effect(), spiral);
    EXPECT_TRUE(generators[1]->isChecked());
}

TEST_F(Effects, TheFocusThatComesBackSelectsNoOtherEffect)
{
    open({kSpot, kSpot});
    const auto click = [this](QWidgetEffect& effect) {
        settle();
        QTest::mouseClick(effect.parentWidget(), Qt::LeftButton);
    };
    // When a window becomes active again, Qt gives the focus back to the widget that had it. That
    // must not look like a user's choice of an effect.
    const auto comeBack = [this] {
        QApplication::setActiveWindow(nullptr);
        QApplication::setActiveWindow(builder);
    };
    comeBack();
    QWidgetEffect& first = addEffect("Position effect");
    click(first);
    QWidgetEffect& second = addEffect("Position effect");
    comeBack();
    // The first effect was clicked last, but the second was added after it. The selection must go
    // to the second, even though the window has been left in between.
    trigger("Select all fixtures");
    EXPECT_TRUE(first.fixtureBeams().isEmpty());
    EXPECT_EQ(second.fixtureBeams().size(), 2);
    click(first);
    EXPECT_TRUE(selected().empty());
}

TEST_F(Effects, TheEffectInUseIsTheSelectedOne)
{
    open({kSpot, kSpot, kSpot});
    QWidgetEffect& first = addEffect("Position effect");
    QWidgetEffect& second = addEffect("Position effect");
    settle();
    auto* slider = first.findChild<QControlSliderParameter*>();
    // Using a control inside a panel is enough to select its effect. The click on the plan then
    // gives lamp 1 to the first effect, although the second was added later.
    QTest::mouseClick(slider->findChild<QSlider*>(), Qt::LeftButton);
    dragOnPlan({centreOf(1), centreOf(1)});
    EXPECT_EQ(first.fixtureBeams(), QList{&beam(1)});
    EXPECT_TRUE(second.fixtureBeams().isEmpty());
    trigger("Delete effect");
    EXPECT_EQ(builder->findChildren<QWidgetEffect*>(), QList{&second});
}

// The buttons are made anew, and Qt would pass the focus on to the next effect.
TEST_F(Effects, DeletingAColorSelectsNoOtherEffect)
{
    open({kPar});
    QApplication::setActiveWindow(builder);
    QWidgetEffect& first = addEffect("Color matrix effects");
    auto* palette = first.findChild<QControlColorPalette*>();
    palette->setColors({Qt::red, Qt::green, Qt::blue});
    QWidgetEffect& second = addEffect("Color matrix effects");
    settle();
    auto* buttons = palette->findChild<QButtonGroup*>();
    // The click takes one of the three colours away and the space bar another, which leaves one.
    // In between, the focus must be on the new button at the same place, or the key would reach
    // something else.
    QTest::mouseClick(buttons->button(1), Qt::LeftButton);
    settle();
    EXPECT_EQ(QApplication::focusWidget(), buttons->button(1));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
    EXPECT_EQ(palette->colors().size(), 1);
    trigger("Delete effect");
    EXPECT_EQ(builder->findChildren<QWidgetEffect*>(), QList{&second});
}

TEST_F(Effects, ControlPointsAreDraggedAloneOrTogether)
{
    open({kSpot});
    QWidgetEffect& panel = addEffect("Position effect");
    // A reference, so it follows the drags below; atFirst is the copy to compare with.
    const QVector<QPoint>& points = static_cast<QEffectPosition*>(panel.effect())->points();
    auto& path = *panel.findChild<QControlPositionEffect*>();
    const QVector<QPoint> atFirst = points;
    const auto pull = [&](const QPoint& from, const QPoint& to, Qt::MouseButton button = Qt::LeftButton) {
        sendMouse(path, QEvent::MouseButtonPress, from, button);
        sendMouse(path, QEvent::MouseMove, to, button);
        sendMouse(path, QEvent::MouseButtonRelease, to, button);
    };
    pull({51, 101}, {53, 102});
    pull({100, 100}, {98, 101});
    pull({100, 100}, {60, 100}, Qt::RightButton);
    EXPECT_EQ(points, atFirst) << "a click that trembles, and the right button, move nothing";
    // The pad is 200 pixels wide for 65535 steps: pixel 20 becomes 6553. The press lands a pixel
    // beside the point and still grips it.
    drag(path, {51, 101}, {20, 100});
    EXPECT_EQ(points[0], QPoint(6553, 32768));
    // The middle holds no point, so all are moved, by 40 pixels or 13107 steps. Point 0 would land
    // below zero and stops at 0; point 1 goes from 32767 to 19660.
    drag(path, {100, 100}, {60, 100});
    EXPECT_EQ(points[0], QPoint(0, 32768));
    EXPECT_EQ(points[1], QPoint(19660, 49151));
}

} // namespace
