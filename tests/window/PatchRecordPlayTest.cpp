/*
 * Drives the program as a user would, with patching, faders, step times, saving and opening, and
 * compares the result with the frames that a simulated DMX interface receives. The fixture
 * attaches that device before the DMX interface is set up, and the tests ask for a number of ticks
 * and get one line of levels for each frame. Playback, undo and the saved text are checked against
 * each other that way. The last test lets a random user act on the whole window and checks the
 * rules of the show after each round.
 */
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "Core/file/ShowFile.h"
#include "Core/library/CZFLChannel.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/playback/DmxInterface.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/app/SimulatedBuses.h"
#include "tests/window/RandomUser.h"
#include "tests/window/WindowUserTest.h"
#include "views/channels/QViewChannel.h"
#include "views/editor/QSceneItemModel.h"
#include "widgets/patch/QControlPatchList.h"
#include "widgets/patch/QFixtureTreeModel.h"

#include <QComboBox>

namespace {

// The levels from address 1 to the last one that isn't 0.
std::string asText(const SimulatedUniverse::Frame& frame)
{
    // Zeros between levels stay, those at the end go: 150, five zeros, 32 and 64 become "150 0 0 0
    // 0 0 32 64". A dark frame is an empty text and hence a bare line break in the tests.
    QStringList levels;
    for (const int level : frame)
        levels += QString::number(level);
    while (!levels.isEmpty() && levels.last() == "0")
        levels.removeLast();
    return levels.join(' ').toStdString();
}

// What a fader may record: its channel, with the fine byte.
QSet<int> channelsOf(const QControlChannel& fader)
{
    // The fader must have a channel, which the caller checks. The index counts from 0, the numbers
    // here from 1.
    const int number = fader.channel()->address.GetIndex() + 1;
    const CORVFixture* fixture = fader.fixture();
    const CZFLChannel* channel = fixture ? fixture->GetZFLChannel(fader.channel()->address) : nullptr;
    if (!channel || !channel->IsCoarse()) return {number};
    // Both indexes count within the fixture, so their difference leads from the coarse to the fine
    // channel. A pan at 7 whose fine byte follows directly gives {7, 8}.
    return {number, number + channel->GetPairIndex() - channel->GetIndex()};
}

// The whole way of a show, by hand: from the fixture library to the frames that an interface receives. Ticks are made
// by hand as well, so that none comes between a movement and its recording.
class PatchRecordPlayTest : public WindowUserTest
{
protected:
    PatchRecordPlayTest()
    {
        // The simulated bus and its device come before the DMX interface, which is to find them
        // and not real hardware; the device has to be attached before it can be opened.
        device = startWithSimulatedUsb().attach(std::make_unique<SimulatedDevice>("KOR:TEST:1"));
        theApp()->initDmxInterface();
        EXPECT_TRUE(theApp()->getDmxInterface()->openDevice(device, true));
        openWindow();
    }
    ~PatchRecordPlayTest() override
    {
        theApp()->getDmxInterface()->closeDevice(device);
        VAK_VakLibrary::deleteInstance();
    }

    static CORVShow& show() { return *theApp()->currentShow(); }
    // What the interface receives in so many ticks, a line for each.
    std::string play(int ticks)
    {
        // Drops what was sent before, so that the text holds the frames of these ticks and no
        // older ones.
        device->universe(0).takeFrames();
        for (int i = 0; i < ticks; ++i) {
            {
                // The lock covers the tick alone. The braces end it before the wait and the event
                // handling below.
                const QORVTimerLocker locker("tick");
                theApp()->processTask();
            }
            // The frame of this tick has to be out before the next tick, or the lines could not be
            // counted against the ticks.
            EXPECT_TRUE(QTest::qWaitFor([] { return theApp()->getDmxInterface()->isIdle(); }, 60000));
            QCoreApplication::processEvents();
        }
        std::string frames;
        for (const SimulatedUniverse::Frame& frame : device->universe(0).takeFrames())
            frames += asText(frame) + '\n';
        return frames;
    }

    // Opens the menu of a fader or, in the Live tab, of a scene.
    void learn(RandomUser& user) const
    {
        const auto* grid = window->centralWidget()->findChild<QGraphicsView*>();
        // An item's position is in scene coordinates and the menu needs one in the viewport, which
        // is the widget that gets the mouse events.
        const QList<QGraphicsItem*> buttons = grid->items();
        if (grid->isVisible() && !buttons.isEmpty())
            user.useMenu(grid->viewport(), grid->mapFromScene(buttons.first()->pos()));
        else
            user.useMenu(&fader(1 + user.below(20)), FaderFace::kNameArea.center());
    }

    // Borrowed: the unique_ptr went to attach(), so it is not deleted here.
    SimulatedDevice* device;
};

TEST_F(PatchRecordPlayTest, WhatIsRecordedComesOutAndLasts)
{
    // Two lamps on 1 to 6, a moving head from 7 on: pan and its fine channel first.
    patch("led par rgb", 2);
    patch("moving spot", 1);
    ASSERT_EQ(show().GetNumberofFixture(), 3);
    EXPECT_EQ(show().GetFixtureByIndex(2)->GetAddress(), CDmxAddr(7, 1));

    goTo(EditorTab);
    fitFaders(*window);
    drag(1, 200);
    const auto firstStep = [] {
        const CORVStep& step = *show().GetScene(0)->GetStep(0);
        return QList<int>{step.GetDmxValue({1, 1}), step.GetDmxValue({2, 1}), step.GetDmxValue({3, 1})};
    };
    EXPECT_EQ(firstStep(), QList({200, 0, 0}));
    use("&Undo Change dmx level");
    EXPECT_EQ(firstStep(), QList({0, 0, 0}));
    // Undo must reach the output as well as the step: a frame without any level is an empty line.
    EXPECT_EQ(play(1), "\n");
    use("&Redo Change dmx level");
    EXPECT_EQ(firstStep(), QList({200, 0, 0}));
    EXPECT_EQ(play(1), "200\n");

    // A second step, like the first one until it is changed, and a second scene that the first one fades into.
    typeTime(0, QStepItemModel::HoldTime, "0.08");
    // The new step starts as a copy, so it also holds for 0.08 s, which is two ticks.
    use("Add");
    drag(1, 100);
    drag(2, 40);
    typeTime(1, QStepItemModel::FadeTime, "0.16");
    use("Add scene");
    drag(7, 129);
    typeTime(0, QStepItemModel::FadeTime, "0.16");
    const QRect fades = scenes().visualRect(scenes().model()->index(1, QSceneItemModel::FirstFade));
    QTest::mouseClick(scenes().viewport(), Qt::LeftButton, {}, {fades.left() + 9, fades.center().y()});
    settle();

    const auto playBoth = [this] {
        goTo(LiveTab);
        callScene(1);
        // A tick is 0.04 s. Two frames hold the first step, the next four fade from it, starting
        // at 200 and going on with 175, 150 and 125 while channel 2 goes from 0 to 10, 20 and 30.
        // Two more hold 100 and 40, and then the scene begins again.
        EXPECT_EQ(play(10), "200\n200\n"
                            "200\n175 10\n150 20\n125 30\n100 40\n100 40\n"
                            "200\n200\n");
        callScene(2);
        // Channel 1 falls by 50 a tick. Pan and its fine byte fade as one number: 129 * 256 =
        // 33024, a quarter of which is 8256 = 32 * 256 + 64, so "32 64" comes first. The last
        // frame is 129 and 0, and the 0 at the end is cut off.
        EXPECT_EQ(play(5), "200\n150 0 0 0 0 0 32 64\n100 0 0 0 0 0 64 128\n50 0 0 0 0 0 96 192\n"
                           "0 0 0 0 0 0 129\n");
    };
    playBoth();

    // What a dialog shall be answered is set up before the action that opens it.
    expectFileDialog(path("evening.kwm"));
    use("&Save");
    QByteArray saved;
    show().SaveFile(saved);
    expectMessage(QMessageBox::Yes); // the show is still playing
    EXPECT_TRUE(window->close());
    window.reset();
    // Window and show are both gone now, so what plays below can only come from the saved file.
    theApp()->replaceShow(nullptr);

    openWindow();
    expectFileDialog(path("evening.kwm"));
    use("Open...");
    QByteArray opened;
    show().SaveFile(opened);
    EXPECT_EQ(opened.toStdString(), saved.toStdString());
    playBoth();
}

// The tick goes on while the window is busy with the change: each frame counts.
TEST_F(PatchRecordPlayTest, AShowFadesInFromTheLastFrameOfTheOneBefore)
{
    const auto write = [this](const QString& name, uchar level) {
        CORVShow show;
        CORVFixture* lamp = ShowBuilder::patchFixture(show, show.Keep(ShowBuilder::dimmedRgb()), {1, 1});
        // The first scene is full on but disabled. In the Live tab its 255s must never show up in
        // a frame; in the Setup tab they do.
        CORVScene* disabled = show.InsertScene();
        disabled->SetEnable(false);
        ShowBuilder::setLevels(ShowBuilder::addStep(disabled, 0, 1), lamp, {255, 255, 255, 255});
        CORVScene* scene = show.InsertScene();
        scene->SetParamBit2(true);
        ShowBuilder::setLevels(ShowBuilder::addStep(scene, 4, 1), lamp, {level, 0, 0, 0});
        QByteArray text;
        show.SaveFile(text);
        ASSERT_TRUE(ShowFile::write(path(name), ShowFile::scramble(text)));
    };
    const auto framesOf = [this](const std::function<void()>& open) {
        device->universe(0).takeFrames();
        std::string frames;
        const auto tick = [&] { frames += play(1); };
        // The title changes while the show is being opened, so this tick falls into the middle of
        // the change. With the five ticks afterwards that makes the six lines expected below.
        const QMetaObject::Connection busy =
            QObject::connect(window->document(), &ShowDocument::titleChanged, window.get(), tick);
        open();
        // Taken off before the last five ticks, and because the lambda refers to a local text.
        QObject::disconnect(busy);
        return frames + play(5);
    };
    write("half.kwm", 100);
    write("full.kwm", 200);
    goTo(LiveTab);
    // Fades from dark to 100 in four ticks, 25 at a time. The next show starts at the 100 that is
    // still out, with no dark frame in between.
    EXPECT_EQ(framesOf([&] { window->document()->openRecent(path("half.kwm")); }), "\n25\n50\n75\n100\n100\n");
    expectMessage(QMessageBox::Yes);
    EXPECT_EQ(framesOf([&] { window->document()->openRecent(path("full.kwm")); }), "100\n125\n150\n175\n200\n200\n");

    goTo(SetupTab);
    // Sixteen characters are just the first line: four times 255, three spaces and the line break.
    EXPECT_EQ(framesOf([&] { window->document()->openRecent(path("half.kwm")); }).substr(0, 16), "255 255 255 255\n");
    goTo(LiveTab);
    // Ten ticks are more than the fade needs.
    play(10);

    // The program starts.
    window.reset();
    theApp()->replaceShow(nullptr);
    window = std::make_unique<QORVMainWindow>();
    theApp()->setMainWindow(window.get());
    window->show();
    // The show opened last is half.kwm, from the Setup tab above, so the levels end at 100 and not
    // at 200.
    EXPECT_EQ(framesOf([&] { window->openLastShow(); }), "\n25\n50\n75\n100\n100\n");
}

TEST_F(PatchRecordPlayTest, UndoBeginsWithAChangeThatIsNotRecordedYet)
{
    patch("led par rgb", 1);
    // The wheel may go on turning for a moment.
    QTest::mouseClick(&fader(1), Qt::LeftButton, {}, {16, 8});
    fader(1).changeValue(100);
    // The menu still names the fixture, as the change of the level is no command yet. Choosing it
    // records the change first and then undoes that one: the fixture stays, the output is dark,
    // and the change can be redone.
    use("&Undo Add led par rgb");
    EXPECT_EQ(show().GetNumberofFixture(), 1);
    EXPECT_EQ(play(1), "\n");
    use("&Redo Change dmx level");
    EXPECT_EQ(play(1), "100\n");
}

TEST_F(PatchRecordPlayTest, APickerIsPaintedAlthoughItsFaderIsNot)
{
    patch("led par rgb", 1);
    goTo(EditorTab);
    QTest::mouseClick(&fader(1), Qt::LeftButton, {}, FaderFace::kNameArea.center());
    QWidget* picker = QApplication::activePopupWidget();
    ASSERT_TRUE(picker);
    // Children of a widget that has its updates switched off are not painted either, so a picker
    // opened from such a fader could stay blank.
    EXPECT_TRUE(picker->updatesEnabled());
    picker->close();
}

TEST_F(PatchRecordPlayTest, AnEntryInHandIsNotLost)
{
    // Closing takes over the open entry first, which makes a changed show and thus a question.
    // Cancel keeps the window for the next kind of entry.
    const auto wantToClose = [this] {
        expectMessage(QMessageBox::Cancel);
        EXPECT_FALSE(window->close());
    };
    goTo(EditorTab);
    QTest::keyClicks(edit(scenes(), scenes().model()->index(0, QSceneItemModel::Name)), "Ballad");
    wantToClose();
    EXPECT_EQ(show().GetScene(0)->GetName(), "Ballad");

    constexpr QPoint kValue(16, 28);
    QTest::mouseClick(&fader(1), Qt::LeftButton, {}, kValue);
    QTest::mouseDClick(&fader(1), Qt::LeftButton, {}, kValue);
    QTest::keyClicks(fader(1).parentWidget()->findChild<QLineEdit*>(), "77");
    wantToClose();
    EXPECT_EQ(show().GetScene(0)->GetStep(0)->GetDmxValue({1, 1}), 77);

    goTo(SetupTab);
    for (QComboBox* box : window->findChildren<QComboBox*>())
        if (const int page = box->findText("List view"); page >= 0) emit box->activated(page);
    auto& patchList = *window->findChild<QControlPatchList*>();
    QTest::keyClicks(edit(patchList, patchList.model()->index(0, QFixtureTreeModel::Shortcut)), "k");
    wantToClose();
    EXPECT_EQ(show().GetPatchChannel(0)->keyShortcut.keyText(), "k");
}

// A tool bar takes no focus, so the entry is still open when the fixture goes.
TEST_F(PatchRecordPlayTest, AnEntryInHandGoesWithItsFixture)
{
    patch("led par rgb", 1);
    constexpr QPoint kValue(16, 28);
    QTest::mouseClick(&fader(1), Qt::LeftButton, {}, kValue);
    QTest::mouseDClick(&fader(1), Qt::LeftButton, {}, kValue);
    QTest::keyClicks(fader(1).parentWidget()->findChild<QLineEdit*>(), "77");
    // Pushed directly, so that no click moves the focus and ends the entry before the fixture is
    // deleted.
    theApp()->undoStack()->push(new DeleteFixtureCommand({show().GetFixtureByIndex(0)}));
    const CORVStep& step = *show().GetScene(0)->GetStep(0);
    EXPECT_EQ(step.GetDmxValue({1, 1}), 0);
    theApp()->undoStack()->undo();
    // The typed 77 was recorded before the fixture went. Had it been dropped, undo would bring
    // back 0.
    EXPECT_EQ(step.GetDmxValue({1, 1}), 77);
    ShowRules::expectNoLevelsUnderFixtures(show());
}

TEST_F(PatchRecordPlayTest, SurvivesARandomUserWhileTheTickRuns)
{
    theApp()->init();
    patch("led par rgb", 2);
    patch("moving spot", 2);
    goTo(EditorTab);
    for (const char* tool : {"Add", "Add scene", "Add"})
        use(tool);
    // Learned for a colour, a pan, a preset and a free channel, which go over the scenes.
    for (const int address : {1, 7, 12, 60}) {
        CPatchChannel* channel = show().GetPatchChannel(CDmxAddr(address));
        // The controller number is the remainder: 1 for address 1, 3 for 7, and 0 for both 12 and
        // 60, so that one controller moves two channels.
        channel->midiShortcut.setMidiBytes(0xB0, address % 4, 0);
        show().SetOutMode(channel, CPatchChannel::FixedLevel);
    }
    // In the Live tab, the playback goes from scene to scene.
    show().SetPlayCycle(true);
    // The first scene leads to the last and the others lead back to the first, each after one
    // loop. Scenes are linked by name.
    for (CORVScene* scene : show().GetScenes()) {
        scene->SetNbLoop(1);
        scene->SetNextScene(show().GetScenes().first() == scene ? show().GetScenes().last()->GetName()
                                                                : show().GetScenes().first()->GetName());
    }
    show().GetPatchChannel(CDmxAddr(61))->keyShortcut.setKeyboard("5", 0);
    // It gives the lamps their first places.
    use("Scene builder");
    use("Scene builder");
    expectFileDialog(path("evening.kwm"));
    use("&Save");
    // Not all of this was a command: undo would take away a scene that another one names.
    theApp()->undoStack()->clear();
    // The scene builder has a test of its own, the next three leave the window or the program, and the first show comes
    // back from its file.
    const QStringList leftOut{"Scene builder", "E&xit", "Check update...", "About...", "&Save"};
    const auto actions = [&] {
        QList<QAction*> found;
        for (const QWidget* widget : window->findChildren<QWidget*>()) {
            // A closed menu is not visible itself, so it counts as offered if it is enabled and
            // its parent can be seen.
            const bool isOffered = widget->isVisible() || (widget->inherits("QMenu") && widget->isEnabled() &&
                                                           widget->parentWidget()->isVisible());
            if (!isOffered || widget->property("title") == "Language") continue;
            for (QAction* action : widget->actions())
                if (!action->isSeparator() && !leftOut.contains(action->text())) found += action;
        }
        return found;
    };

    RandomUser user;
    for (int round = 0; round < RandomUser::rounds(600); ++round) {
        const QPoint at = user.pointIn(*window);
        QWidget* widget = window->childAt(at);
        QSet<int> touched;
        // The first branch that fits wins, so their order matters: round 50 changes the tab
        // although 50 % 16 is 2. The tabs take turns, at rounds 0, 50 and 100. Round 4 types,
        // round 5 opens a menu, and round 7 clicks or drags, unless a popup is open.
        if (round % 50 == 0) {
            user.act([&] { goTo(ViewTab(round / 50 % 3)); });
        } else if (round % 200 == 99) {
            user.act([&] {
                // An unchanged show asks nothing about saving, so the only question left to expect
                // is the one about a show that is playing.
                window->setModified(false);
                if (ShowDocument::isPlaying()) expectMessage(QMessageBox::Yes);
                window->document()->openRecent(path("evening.kwm"));
            });
        } else if (round % 8 == 1) {
            user.below(2) ? user.moveMidiControl() : user.touchApp();
        } else if (round % 16 == 2) {
            user.playKey(*window, {Qt::Key_E, Qt::Key_5});
        } else if (round % 16 == 6) {
            learn(user);
        } else if (user.usePopup()) {
            // That was his action.
        } else if (round % 3 == 0) {
            user.triggerOneOf(actions());
        } else if (round % 4 == 0) {
            QWidget* focus = window->focusWidget();
            user.typeOneOf(focus ? *focus : *window, {Qt::Key_Space, Qt::Key_Return, Qt::Key_Up, Qt::Key_Down,
                                                      Qt::Key_F2, Qt::Key_Delete, Qt::Key_5});
        } else if (widget && round % 5 == 0) {
            user.useMenu(widget, widget->mapFrom(window.get(), at));
        } else if (widget) {
            // Worked out before the click, while the fader still shows the channel that is about
            // to be moved.
            if (const auto* fader = qobject_cast<QControlChannel*>(widget); fader && fader->channel())
                touched = channelsOf(*fader);
            user.clickOrDrag(widget, widget->mapFrom(window.get(), at));
        }
        settle();
        // A movement may not be recorded yet, as with a wheel that goes on turning. It has to be
        // in the show before the rules are checked.
        window->findChild<QViewChannel*>()->finishChange();
        user.checkRules(touched.isEmpty() ? nullptr : &touched);
        if (round % 100 == 99) user.goBackAndForth();
        // Stops at the first round that breaks something, so the number in the message is the
        // round that caused it and not a later one.
        if (HasFailure()) FAIL() << "in round " << round;
    }
}

} // namespace
