// The scene builder in the real main window.
#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "Core/commands/steps/AddStepCommand.h"
#include "Core/file/ShowFile.h"
#include "Core/library/CZFLChannel.h"
#include "Core/show/QORVTimerLocker.h"
#include "scenebuilder/panels/presets/QControlPresetsDimmer.h"
#include "support/TerminationSignals.h"
#include "support/dialogs/Dialogs.h"
#include "support/dialogs/WindowPlacement.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/scenebuilder/BuilderUser.h"
#include "tests/widgets/MouseHelp.h"
#include "tests/window/RandomUser.h"
#include "tests/window/WindowTest.h"
#include "views/channels/QViewChannel.h"
#include "widgets/faders/QControlChannel.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"

#include <QUndoStack>

#include <csignal>

namespace {

// Works the scene builder in the real main window and reads the result from the show, the
// fixtures, the undo stack and the window's modified flag. A test patches lamps with newShow,
// opens the builder through menuEntry, adds effects or moves a picker, and then lets time pass by
// calling tick. Nothing is previewed or put out between ticks, which is what makes single levels
// comparable. Answers to message boxes are registered with expectMessage before the step that
// asks. The last test differs: there a RandomUser ticks in a second thread while the main thread
// works.
class SceneBuilder : public WindowTest, protected BuilderUser
{
protected:
    // The window has to be open before it can be searched. The menu entry is found by its visible
    // text, so a changed text leaves menuEntry null and the tests that trigger it crash.
    SceneBuilder()
    {
        openWindow();
        builder = window->findChild<QView2D*>();
        for (QAction* each : window->findChildren<QAction*>())
            if (each->text() == "Scene builder") menuEntry = each;
    }

    // Replaces the show by one with a lamp of each given type. Lamp i starts at channel 1 + 30 *
    // i, so three lamps stand at 1, 31 and 61, and a type with more than 30 channels would reach
    // into the next lamp.
    void newShow(const QStringList& types)
    {
        // With no unsaved changes there is nothing to save, so newFile doesn't stop at that
        // question.
        window->setModified(false);
        window->newFile();
        // Held to the end of the method, because the random user's test also calls this while its
        // playback thread is ticking.
        const QORVTimerLocker locker("SceneBuilder::newShow ");
        for (int i = 0; i < types.size(); ++i)
            ShowBuilder::patchFixture(
                show(), show().GetZFLFixture(ORV::getLibraryFolder() + "Generic/" + types[i] + ".zfl2", 0),
                CDmxAddr(1 + 30 * i));
        window->refreshAll();
    }

    // One step of playback under the timer lock, the same step that RandomUser::play repeats in
    // its thread.
    static void tick()
    {
        const QORVTimerLocker locker("SceneBuilder::tick ");
        theApp()->processTask();
    }

    // Opens the builder and, triggered again, closes it. Its check mark has to agree with the
    // builder's visibility.
    QAction* menuEntry = nullptr;
};

TEST_F(SceneBuilder, MakesASceneThatPlaysWhatWasPreviewed)
{
    // Each call moves time on by one tick and returns the dimmers of both lamps. The dimmer is the
    // 15th channel of a Moving Spot, and the lamps start at 1 and 31, hence 15 and 45.
    const auto dimmers = [] {
        tick();
        return std::pair<int, int>(show().GetOutputValue(CDmxAddr(15)), show().GetOutputValue(CDmxAddr(45)));
    };
    newShow({"Moving Spot", "Moving Spot"});
    const CDmxAddr freeChannel(300);
    // Channel 300 belongs to neither lamp. Its level shows later that generated steps also carry
    // what the effects don't touch.
    show().GetScene(0)->GetStep(0)->SetDmxValue(freeChannel, 77, nullptr);
    menuEntry->trigger();
    setDuration(25);
    // Phasing sets the two lamps apart on the curve, as 127 and 94 in the first tick, so mixed-up
    // lamps would be noticed.
    setSlider(addCurve("All - Dimmer"), "Phasing", 100);
    setSlider(*builder, "Compression", 0);
    // What a tick previews is put out by the next.
    tick();
    std::vector<std::pair<int, int>> previewed(25);
    std::generate(previewed.begin(), previewed.end(), dimmers);
    EXPECT_EQ(previewed[0], std::pair(127, 94));

    expectMessage(QMessageBox::Yes);
    trigger("Generate");
    CORVScene& scene = *show().GetScene(1);
    EXPECT_EQ(scene.GetName(), "New Scene (2)");
    ASSERT_EQ(scene.GetNumberofStep(), 25);
    // 25 steps with a fade of 40 ms and no wait make a scene of 1000 ms, with one step for each
    // previewed tick.
    EXPECT_EQ(scene.GetStep(0)->GetFadeTime().toMSecs(), 40);
    EXPECT_EQ(scene.GetStep(0)->GetWaitTime().toMSecs(), 0);
    EXPECT_EQ(scene.GetStep(24)->GetDmxValue(freeChannel), 77);

    // The mode and the scene are set before Play. No extra tick comes first here, unlike in the
    // preview: the first one played is already compared with previewed[0].
    show().SetMode(CORVShow::Editor);
    show().SetCurrentScene(&scene);
    show().Play();
    std::vector<std::pair<int, int>> played(25);
    std::generate(played.begin(), played.end(), dimmers);
    EXPECT_EQ(played, previewed);

    // One undo takes back the whole scene with its 25 steps, so Generate has to be a single
    // command.
    theApp()->undoStack()->undo();
    EXPECT_EQ(show().GetNumberofScene(), 1);
}

TEST_F(SceneBuilder, GoesOnWithAStepOfTheCurrentSceneInTheSetupTab)
{
    // True if exactly one step is selected and it is the current step of the current scene.
    const auto hasCurrentStep = [] {
        return show().GetSelectedSteps() == QList{show().GetCurrentScene()->GetCurrentStep()};
    };
    newShow({"Dimmer"});
    menuEntry->trigger();
    // The undo at the end of a round takes back what was generated, so the second answer doesn't
    // start from the result of the first.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        addCurve("All - Dimmer");
        expectMessage(answer);
        trigger("Generate");
        EXPECT_TRUE(hasCurrentStep());
        theApp()->undoStack()->undo();
        EXPECT_TRUE(hasCurrentStep());
    }
}

// The remote-control app may hold a picker while somebody works on at the screen.
TEST_F(SceneBuilder, APickerRecordsIntoTheStepThatWasSelectedWhenItMoved)
{
    newShow({"LED Par RGB"});
    menuEntry->trigger();
    trigger("Select all fixtures");
    auto& wheel = *builder->findChild<QControlColorWheel*>();
    const RangeColor red{Qt::red, Qt::red};
    // The wheel is held from here on: colorChanging comes while it moves, colorChanged when it is
    // let go.
    emit wheel.colorChanging(red);
    CORVScene& scene = *show().GetScene(0);
    // The new step goes in at index 0 and pushes the one being recorded to index 1. The red must
    // follow that step to index 1 and leave the newly selected step 0 at 0.
    theApp()->undoStack()->push(new AddStepCommand(&scene, 0, 1));
    show().SelectStep(scene.GetStep(0), false);
    emit wheel.colorChanged(red);
    EXPECT_EQ(scene.GetStep(0)->GetDmxValue(CDmxAddr(1)), 0);
    EXPECT_EQ(scene.GetStep(1)->GetDmxValue(CDmxAddr(1)), 255);
}

TEST_F(SceneBuilder, ADimmerOverTheSceneIsSavedAndEndsWithTheOutModes)
{
    newShow({"LED Par RGB"});
    show().GetScene(0)->GetStep(0)->SetDmxValue(CDmxAddr(1), 200, &fixture(0));
    window->centralWidget()->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    menuEntry->trigger();
    trigger("Select all fixtures");
    const auto output = [] {
        tick();
        return int(show().GetOutputValue(CDmxAddr(1)));
    };
    EXPECT_EQ(output(), 200);
    // Cleared after the set-up, so that only the dimmer can set the flag again.
    window->setModified(false);
    emit builder->findChild<QControlPresetsDimmer*>()->dimmerChanging(nullptr, {0, 0});
    EXPECT_EQ(output(), 0);
    EXPECT_TRUE(window->isWindowModified());
    // The step still holds 200. Once the out modes end, the scene comes through again.
    for (QAction* each : window->findChildren<QAction*>())
        if (each->text() == "Automatic mode") each->trigger();
    EXPECT_EQ(output(), 200);
}

TEST_F(SceneBuilder, APenOverTheSceneIsSaved)
{
    newShow({"LED Par RGB"});
    menuEntry->trigger();
    settle();
    trigger("Pen");
    emit categories().currentWidget()->findChild<QControlColorWheel*>()->colorChanged({Qt::green, Qt::green});
    window->centralWidget()->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    // Choosing the pen, its colour and the tab must not count, so the flag is cleared just before
    // the stroke.
    window->setModified(false);
    dragOnPlan({centreOf(0)});
    EXPECT_TRUE(fixture(0).HasOutMode());
    EXPECT_TRUE(window->isWindowModified());
}

// One hand on the mouse, the other on a MIDI fader.
TEST_F(SceneBuilder, APickerThatIsHeldKeepsItsLightWhenAFaderComesToRest)
{
    newShow({"LED Par RGB"});
    menuEntry->trigger();
    trigger("Select all fixtures");
    const RangeColor red{Qt::red, Qt::red};
    emit builder->findChild<QControlColorWheel*>()->colorChanging(red);
    // The list counts from 0, so entry 99 is the fader of channel 100, which lies outside the lamp
    // at channel 1.
    QControlChannel& fader = *window->findChildren<QControlChannel*>().at(99);
    fader.changeValue(50);
    // The fader's change ends while the wheel is still held. Recording channel 100 must not take
    // the red off the lamp.
    fader.finishChange();
    EXPECT_EQ(show().GetScene(0)->GetStep(0)->GetDmxValue(CDmxAddr(100)), 50);
    EXPECT_EQ(fixture(0).GetDmxValue(0), 255);
}

TEST_F(SceneBuilder, FollowsAnotherShowWithAsManyFixtures)
{
    newShow({"LED Par RGB", "LED Bar 4"});
    menuEntry->trigger();
    settle();
    const QPoint saved = fixture(0).GetPosition();
    QByteArray text;
    ASSERT_TRUE(show().SaveFile(text));
    // An effect that is still pending when the show is replaced. It has to go with the old show,
    // after which Cancel is disabled.
    addCurve("All - Hue");
    // The same show comes back, so neither the number of fixtures nor their positions tell the
    // builder that it was replaced.
    ASSERT_TRUE(window->loadShowData(ShowFile::scramble(text)));
    window->refreshAll();
    settle();
    tick();

    EXPECT_FALSE(action("Cancel").isEnabled());
    EXPECT_EQ(fixture(1).GetBeam(1)->GetPosition(), QPointF(52, 0));
    // Dragging must move the fixture of the loaded show. The y axis points down, so 40 upwards is
    // y - 40, give or take 2 for rounding to pixels.
    dragOnPlan({centreOf(0), centreOf(0) + QPointF(0, -40)});
    EXPECT_NEAR(fixture(0).GetPosition().y(), saved.y() - 40, 2);
    EXPECT_TRUE(window->isWindowModified());
}

// The screen of the offscreen platform is 800 x 600.
TEST_F(SceneBuilder, ItFitsASmallScreen)
{
    newShow({"Moving Spot"});
    menuEntry->trigger();
    EXPECT_LE(builder->width(), 900);
    // The left edge stays on the screen even if the builder is wider than the room, so any excess
    // is on the right. The height has to fit completely.
    EXPECT_EQ(builder->geometry().left(), roomOnScreen(*builder).left());
    EXPECT_GE(builder->geometry().top(), 0);
    EXPECT_LE(builder->geometry().bottom(), roomOnScreen(*builder).bottom());
}

TEST_F(SceneBuilder, NoEffectIsLostWithoutAQuestion)
{
    newShow({"Moving Spot"});
    menuEntry->trigger();
    addCurve("All - Dimmer");
    // Ticks first, because a preview that has stopped or resumed shows on the beam only after the
    // next tick.
    const auto isPreviewing = [this] {
        tick();
        return beam(0).GetDimmer() > 0;
    };
    QTest::keyClick(builder, Qt::Key_Escape);
    EXPECT_TRUE(isPreviewing());

    auto* tabs = window->centralWidget()->findChild<QTabWidget*>();
    // The live tab only suspends the preview. Back in the editor tab the effects page is still
    // open and the same effects play on.
    tabs->setCurrentIndex(LiveTab);
    EXPECT_FALSE(isPreviewing());
    tabs->setCurrentIndex(EditorTab);
    EXPECT_EQ(pages().currentIndex(), 1);
    EXPECT_TRUE(isPreviewing());

    window->setModified(false);
    // Tries to leave and checks that nothing was closed or lost. The answers have to be registered
    // before the call, since the questions come up inside it.
    const auto staysAfter = [&](const std::function<void()>& leave) {
        leave();
        EXPECT_TRUE(window->isVisible() && builder->isVisible() && menuEntry->isChecked());
        EXPECT_TRUE(isPreviewing());
    };
    expectMessage(QMessageBox::No);
    staysAfter([this] { menuEntry->trigger(); });

    // Without this handler the SIGTERM raised below would end the test program. With it the signal
    // becomes a question, which appears once events are processed.
    const TerminationSignals termination(false);
    const auto use = [this](const QString& text) {
        for (QAction* each : window->findChildren<QAction*>())
            if (each->text() == text) each->trigger();
    };
    const std::function<void()> waysToLeave[] = {[&] { use("New"); },
                                                 [&] { use("Open..."); },
                                                 [&] { window->document()->openRecent(path("other.kwm")); },
                                                 [&] { window->close(); },
                                                 [&] { use("E&xit"); },
                                                 [] { std::raise(SIGTERM), QCoreApplication::processEvents(); }};
    // Each way is tried three times. An unmodified show leaves only the question about the
    // effects. A modified one asks about saving first, where Cancel ends the matter. If saving is
    // declined, the effects question follows, and lastMessage shows that it was the last.
    for (const auto& leave : waysToLeave) {
        window->setModified(false);
        expectMessage(QMessageBox::No);
        staysAfter(leave);
        // The show comes first, always.
        window->setModified(true);
        expectMessage(QMessageBox::Cancel);
        staysAfter(leave);
        expectMessage(QMessageBox::No);
        expectMessage(QMessageBox::No);
        staysAfter(leave);
        EXPECT_TRUE(lastMessage.startsWith("Effects that are not generated"));
    }
    // Gives SIGTERM its usual effect back for the rest of the run.
    std::signal(SIGTERM, SIG_DFL);
    // A desktop that logs out asks, and another program may keep the session.
    window->setModified(false);
    expectMessage(QMessageBox::Yes);
    // Even after a Yes the effects play on, because this call only asks and closes nothing.
    staysAfter([] { EXPECT_TRUE(Dialogs::mayCloseMainWindow()); });
    // The same answer to the menu entry does close the builder. The next tick takes the preview
    // off the lamp.
    expectMessage(QMessageBox::Yes);
    menuEntry->trigger();
    tick();
    EXPECT_FALSE(builder->isVisible() || menuEntry->isChecked());
    EXPECT_EQ(beam(0).GetDimmer(), 0);
    EXPECT_TRUE(QORVGlobalIni().contains("View2D/geometry"));
}

TEST_F(SceneBuilder, EffectsKeepTheirFixturesWhenOthersArePatched)
{
    newShow({"LED Par RGB", "LED Par RGB"});
    menuEntry->trigger();
    QWidgetEffect& curve = addCurve("All - Dimmer");
    QWidgetEffect& matrix = addMatrix("Line", view().mapToScene(view().rect()).boundingRect());
    ASSERT_EQ(matrix.fixtureBeams().size(), 2);

    QUndoStack& undo = *theApp()->undoStack();
    undo.push(new AddFixtureCommand(fixture(0).GetZFLFixture(), CDmxAddr(100), 3, 1));
    EXPECT_EQ(show().GetFixtures().size(), 3);
    // The indices move up: from here on fixture(0) is the lamp that was second. The curve must
    // hold just that one and not the lamp added at 100, while the matrix need only contain it.
    undo.push(new DeleteFixtureCommand({&fixture(0)}));
    settle();
    builder->updateView();
    EXPECT_EQ(curve.fixtureBeams(), QList{&beam(0)});
    EXPECT_TRUE(matrix.fixtureBeams().contains(&beam(0)));
    EXPECT_EQ(curve.layer()->channels, QList<const CZFLChannel*>{CZFLChannel::DimmerChannel()});
}

TEST_F(SceneBuilder, ALampThatComesBackPlaysItsEffectsAgain)
{
    newShow({"LED Par RGB", "Moving Spot", "LED Par RGB"});
    menuEntry->trigger();
    settle();
    // Only the Moving Spot has this channel, so the curve's channel list is empty while that lamp
    // is deleted.
    QWidgetEffect& curve = addCurve("mov - Gobo");
    QWidgetEffect& matrix = addMatrix("Line", plan().usedRect());
    QWidgetEffect& movement = addEffect("Position effect");
    trigger("Select all fixtures");
    // With the order turned round, a list that is merely rebuilt in patch order would not equal
    // the earlier state.
    trigger("Invert index");
    // Names lamps by address and keeps their order, so states can be compared across a deletion
    // and its undo.
    const auto lampsOf = [](const QWidgetEffect& effect) {
        std::vector<std::string> names;
        for (const CORVFixtureBeam* each : effect.fixtureBeams())
            names.push_back(each->GetFixture()->GetAddress().ToString().toStdString());
        return names;
    };
    const auto state = [&] {
        settle();
        builder->updateView();
        return std::tuple(lampsOf(curve), lampsOf(matrix), lampsOf(movement), curve.layer()->channels, selected());
    };
    const auto before = state();
    ASSERT_EQ(lampsOf(movement).size(), 3u);
    ASSERT_EQ(lampsOf(matrix).size(), 3u);
    ASSERT_EQ(curve.layer()->channels.size(), 1);

    QUndoStack& undo = *theApp()->undoStack();
    // Deletes the Moving Spot, which leaves 3 - 1 = 2 lamps, then all three, which leaves 0. Both
    // lists are built before the first round, so the second relies on undo bringing back the same
    // fixture object.
    for (const QList<CORVFixture*>& deleted : {QList{&fixture(1)}, show().GetFixtures()}) {
        undo.push(new DeleteFixtureCommand(deleted));
        EXPECT_EQ(std::get<1>(state()).size(), 3u - size_t(deleted.size()));
        EXPECT_EQ(movement.fixtureBeams().size(), 3 - deleted.size());
        EXPECT_TRUE(curve.layer()->channels.isEmpty());
        // No other lamps are selected: one of them is taken hold of.
        if (!show().GetFixtures().isEmpty()) dragOnPlan({centreOf(1), centreOf(1) + QPointF(1, 1)});
        // A single undo has to return the lamps, so the tiny drag before it must not have left a
        // command of its own.
        undo.undo();
        EXPECT_EQ(state(), before);
    }
}

TEST_F(SceneBuilder, AFixtureDeletedDuringThePreviewComesBackWithoutIt)
{
    newShow({"Moving Spot"});
    menuEntry->trigger();
    addCurve("All - Dimmer");
    tick();
    ASSERT_GT(beam(0).GetDimmer(), 0);
    theApp()->undoStack()->push(new DeleteFixtureCommand({&fixture(0)}));
    settle();
    theApp()->undoStack()->undo();
    // Checked before any further tick, since the effect would light the lamp again.
    EXPECT_EQ(beam(0).GetDimmer(), 0);
}

TEST_F(SceneBuilder, APadOpenedByAKeyRecordsNeitherThePreviewNorAPlayingScene)
{
    newShow({"Moving Spot"});
    CORVFixture* head = show().GetFixtures().first();
    head->SetShortcut("q");
    // Opens the pad with the lamp's key, drags it 60 pixels to the right and closes it. The tick
    // comes while the mouse is held, so a preview or a playing scene can reach the lamp before the
    // release records.
    const auto movePad = [&] {
        QKeyEvent key(QEvent::KeyPress, Qt::Key_Q, Qt::NoModifier, "q");
        window->onKeyPressed(&key);
        // Pads inside the builder lie deeper in the tree and are left out. The last direct child
        // is the one just opened.
        QControlPanTilt* pad = window->findChildren<QControlPanTilt*>(QString(), Qt::FindDirectChildrenOnly).last();
        QTest::mousePress(pad, Qt::LeftButton, {}, pad->rect().center());
        QTest::mouseMove(pad, pad->rect().center() + QPoint(60, 0));
        tick();
        QTest::mouseRelease(pad, Qt::LeftButton);
        window->onKeyReleased(&key);
    };
    const auto recorded = [&](int channel) {
        return show().GetScene(0)->GetStep(0)->GetFixtureDmx(head).GetOutputValue(channel);
    };
    constexpr int kPan = 0;
    // Counted from 0, so this is the 15th channel.
    constexpr int kDimmer = 14;
    const int pan = recorded(kPan);
    menuEntry->trigger();
    addCurve("All - Dimmer");
    tick();
    movePad();
    EXPECT_GT(recorded(kPan), pan);
    EXPECT_EQ(recorded(kDimmer), 0);
    tick();
    EXPECT_GT(beam(0).GetDimmer(), 0) << "the preview goes on";

    window->centralWidget()->findChild<QTabWidget*>()->setCurrentIndex(EditorTab);
    // Emptied so that a count of 0 afterwards proves that the pad recorded nothing over the
    // playing scene.
    theApp()->undoStack()->clear();
    show().Play();
    movePad();
    EXPECT_EQ(theApp()->undoStack()->count(), 0);
}

TEST_F(SceneBuilder, SurvivesARandomUserWhileTheTickRuns)
{
    theApp()->init();
    const QStringList types{"Moving Spot", "Moving Wash Zoom", "LED Bar 4", "LED Par RGB", "Dimmer"};
    newShow(types);
    for (const CORVFixture* lamp : show().GetFixtures()) {
        // The app sends ids 0 and 1, so about half of its colour wheel and pad messages find these
        // controls.
        lamp->GetZFLFixture()->GetColorShortcut().setRemote(CControlMessage::ColorWheel, 0, 0);
        lamp->GetZFLFixture()->GetPanTiltShortcut().setRemote(CControlMessage::Point, 0, 0);
    }
    menuEntry->trigger();
    setDuration(10);

    // Built after the set-up because its playback thread starts at once. From here on the show is
    // shared with that thread, until the destructor joins it, also when FAIL returns early.
    RandomUser user;
    for (int round = 0; round < RandomUser::rounds(500); ++round) {
        // The user may have closed the builder in an earlier round, and most actions need it.
        if (!builder->isVisible()) menuEntry->trigger();
        const QPoint at = user.pointIn(*builder);
        QWidget* widget = builder->childAt(at);
        // The first branch that fits wins, so the order sets the mix. Round 99 makes a new show,
        // 30 switches the tab, 20 adds an effect if that page is enabled, 9 uses MIDI or the app.
        // Without a popup, 21 triggers an action, 14 turns a page, 10 types, 4 opens a context
        // menu and 2 clicks or drags.
        if (round % 100 == 99) {
            // A new show would ask about effects, and this user cancels every question.
            action("Cancel").trigger();
            newShow(types);
        } else if (round % 50 == 30) {
            auto* tabs = window->centralWidget()->findChild<QTabWidget*>();
            user.act([&] { tabs->setCurrentIndex(tabs->currentIndex() == LiveTab ? EditorTab : LiveTab); });
        } else if (round % 20 == 0 && pages().isTabEnabled(1)) {
            addEffect(QStringList{"Color matrix effects", "Position effect", "Curve effect"}.at(user.below(3)));
        } else if (round % 8 == 1) {
            user.below(2) ? user.moveMidiControl() : user.touchApp();
        } else if (user.usePopup()) {
            // That was his action.
        } else if (round % 3 == 0) {
            user.triggerOneOf(builder->findChildren<QAction*>());
        } else if (round % 7 == 0) {
            categories().setCurrentIndex(user.below(categories().count()));
            if (const int page = user.below(2); pages().isTabEnabled(page)) pages().setCurrentIndex(page);
        } else if (widget && round % 5 == 0) {
            user.typeOneOf(*widget, {Qt::Key_Space, Qt::Key_Return, Qt::Key_Up, Qt::Key_Control});
        } else if (widget && round % 4 == 0) {
            user.useMenu(widget, widget->mapFrom(builder, at));
        } else if (widget) {
            user.clickOrDrag(widget, widget->mapFrom(builder, at));
        }
        // Lets queued work finish before the rules are checked.
        QCoreApplication::processEvents();
        // Somebody may still be dragging in the app.
        window->findChild<QViewChannel*>()->finishChange();
        // The preview of effects is on the fixtures, but in no step.
        action("Cancel").isEnabled() ? user.skipRules() : user.checkRules();
        // Failed expectations don't stop a test by themselves. Ending here keeps later rounds from
        // piling errors onto a broken show, and the round together with the printed seed helps to
        // find the place again.
        if (HasFailure()) FAIL() << "in round " << round;
    }
}

} // namespace
