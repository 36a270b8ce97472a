/*
 * Sends mouse, wheel, keyboard and remote input to a fader and checks what it asks for. The fader
 * announces wanted levels through valueChanging while a change is open, and reports the end of
 * that change once through valueChanged. The test class notes these requests without applying
 * them, so a test calls setValue where it needs the fader to stand at a known level. The pixel
 * positions belong to a fader 300 high, whose handle is 30 high and travels 165 pixels.
 */
#include "widgets/faders/QControlChannel.h"

#include "Core/library/CZFLChannel.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/UserOptions.h"
#include "tests/widgets/MouseHelp.h"
#include "tests/widgets/ShowWithSpot.h"
#include "tests/widgets/StandInWindow.h"
#include "widgets/pickers/QControlPopup.h"

#include <QLineEdit>
#include <QSignalSpy>
#include <QTest>
#include <gtest/gtest.h>

namespace {

class QControlChannelTest : public testing::Test
{
protected:
    QControlChannelTest()
    {
        // The options are global to the process, so a test starts from the defaults and the
        // destructor restores them for whatever runs next.
        UserOptions::current() = {};
        fader.resize(QControlChannel::kWidth, 300);
        fader.show();
        fader.setChannel(spot.channel(ShowWithSpot::Dimmer));
        fader.setFocusMark(true);
        // Only takes note of a request. Unless a test connects more, the level does not reach the
        // fixture from here.
        QObject::connect(&fader, &QControlChannel::valueChanging, [this](CORVFixture*, int address, uchar level) {
            wanted.append({address, level});
        });
        // Merge modes, unlike levels, are passed on to the show, where GetOutModeChannels finds
        // them later.
        QObject::connect(&fader, &QControlChannel::mergeModeChanging,
                         [this](CPatchChannel* channel, int mode) { spot.show->SetOutMode(channel, mode); });
    }
    ~QControlChannelTest() override { UserOptions::current() = {}; }

    // -1 cannot be a level, so it stands for "nothing was asked for".
    int lastLevel() const { return wanted.isEmpty() ? -1 : wanted.last().second; }

    // The order matters: the fader points to a channel that belongs to spot and so has to be
    // destroyed before it, and the spy can only be made once the fader exists.
    StandInWindow window;
    ShowWithSpot spot;
    QControlChannel fader;
    QList<QPair<int, int>> wanted;
    QSignalSpy finished{&fader, &QControlChannel::valueChanged};
};

TEST_F(QControlChannelTest, FollowsTheMouse)
{
    fader.setValue(255);
    // At level 255 the centre of the handle is at 115, so the mouse holds it right there and y
    // alone decides the level.
    press(fader, {16, 115});
    // The centre of the handle runs from 115 to 280, which makes the level (280 - y) * 255 / 165,
    // rounded down: 128.3 at 197 gives 128, and 126.7 at 198 gives 126. Beyond either end the
    // level stays at 255 or 0.
    for (const auto& [y, level] : {std::pair(197, 128), {198, 126}, {115, 255}, {90, 255}, {280, 0}, {299, 0}}) {
        moveTo(fader, {16, y});
        EXPECT_EQ(lastLevel(), level) << y;
    }
    EXPECT_EQ(finished.count(), 0);
    release(fader, {16, 299});
    EXPECT_EQ(finished.count(), 1);
    EXPECT_EQ(wanted.last().first, 5);
}

// The desktop makes a window smaller when a screen goes, for example.
TEST_F(QControlChannelTest, KeepsItsLevelWhenItMovesAndShrinksUnderTheHand)
{
    fader.setGeometry(100, 400, QControlChannel::kWidth, 300);
    fader.setValue(200);
    press(fader, {16, 150});
    moveTo(fader, {16, 190});
    const int level = lastLevel();
    // The hand stays at one place on the screen while the fader moves. Local y 190 is 590 on the
    // screen, which is 340 in a fader that starts at 250, well below its lower edge.
    const QPoint place = fader.mapToGlobal({16, 190});

    for (const int height : {200, 100}) { // the second is too short for a track
        fader.setGeometry(100, 250, QControlChannel::kWidth, height);
        const QPoint hand = fader.mapFromGlobal(place);
        moveTo(fader, hand);
        EXPECT_EQ(lastLevel(), level);
        // Ten pixels still count for 10 * 255 / 165, about 15 levels. That is the scale of the
        // track on which the drag began, whatever the height is now.
        moveTo(fader, hand + QPoint(0, 10));
        EXPECT_NEAR(lastLevel(), level - 15, 1);
        // Back to the first place, so that the second height starts from the same level.
        moveTo(fader, hand);
    }
    release(fader, {16, 0});
}

// A window that has opened meanwhile takes the release, such as the pad of a fixture's key.
TEST_F(QControlChannelTest, AMovementWithoutAButtonEndsADrag)
{
    fader.setValue(255);
    press(fader, {16, 115});
    moveTo(fader, {16, 197});
    // The change ends at the last level that was reached with the button down. The 280 of this
    // event would mean level 0 and must not be used.
    sendMouse(fader, QEvent::MouseMove, {16, 280}, Qt::NoButton);
    EXPECT_EQ(lastLevel(), 128);
    EXPECT_EQ(finished.count(), 1);
}

// Several steps may be selected whose levels differ.
TEST_F(QControlChannelTest, APressOnTheHandleThatTremblesOnlySelects)
{
    fader.setValue(128);
    for (const int y : {183, 197, 210}) {
        press(fader, {16, y});
        // The last of these stays one pixel short of the distance at which Qt takes a movement for
        // a drag.
        for (const int trembled : {y + 1, y - 3, y + QApplication::startDragDistance() - 1})
            moveTo(fader, {16, trembled});
        release(fader, {16, y});
        EXPECT_EQ(lastLevel(), -1) << "at " << y;
    }

    // Taken at its upper edge, the handle starts from where it is, and comes under the mouse on the way.
    press(fader, {16, 183});
    int previous = 128;
    // A pixel is worth about 1.5 levels, and the rest of the permitted 3 lets the handle catch up
    // with the mouse. If it stayed 14 pixels behind, it would only reach about 224 at y 121,
    // instead of (280 - 121) * 255 / 165 = 245.
    for (int y = 183 - QApplication::startDragDistance(); y > 120; --y) {
        moveTo(fader, {16, y});
        EXPECT_GE(lastLevel(), previous) << y;
        EXPECT_LE(lastLevel(), previous + 3) << y;
        previous = lastLevel();
    }
    EXPECT_EQ(previous, 245) << "6 of 165 pixels below the top";
    release(fader, {16, 121});
}

// A menu would take the release, and the fader would follow the mouse without a button.
TEST_F(QControlChannelTest, ASecondButtonChangesNothingAboutADrag)
{
    fader.setValue(128);
    press(fader, {16, 197});
    moveTo(fader, {16, 170});
    sendMouse(fader, QEvent::MouseButtonPress, {16, 170}, Qt::RightButton);
    // A menu would run an event loop of its own inside sendEvent, so only a timer started
    // beforehand can close it. Without this the test would hang if one opened.
    QTimer::singleShot(0, [] {
        if (QWidget* menu = QApplication::activePopupWidget()) menu->close();
    });
    QContextMenuEvent menu(QContextMenuEvent::Mouse, {16, 170}, fader.mapToGlobal({16, 170}));
    QApplication::sendEvent(&fader, &menu);
    // The left button still holds the handle, so this release must neither end the drag nor report
    // a change.
    sendMouse(fader, QEvent::MouseButtonRelease, {16, 170}, Qt::RightButton);
    const int level = lastLevel();
    moveTo(fader, {16, 150});
    EXPECT_GT(lastLevel(), level);
    EXPECT_EQ(finished.count(), 0);
    release(fader, {16, 150});
}

TEST_F(QControlChannelTest, StepsTowardsAClickOnTheTrack)
{
    // The handle stands at 182 to 211 for level 128.
    struct Case
    {
        int level;
        int y;
        int wanted;
    };
    // Right beside the handle a click steps by 10, near either end of the track by 1. The level is
    // set anew for each case because the wanted one is not applied.
    for (const Case& c : {Case{128, 181, 138}, {128, 212, 118}, {128, 119, 129}, {128, 276, 127}}) {
        fader.setValue(uchar(c.level));
        click(fader, {16, c.y});
        EXPECT_EQ(lastLevel(), c.wanted) << c.level << " at " << c.y;
    }
}

TEST_F(QControlChannelTest, ShowsThePresetThatAClickLeadsTo)
{
    // Lets the show take over the wanted level, which the connection made in the constructor only
    // notes.
    QObject::connect(&fader, &QControlChannel::valueChanging, [this](CORVFixture*, int address, uchar level) {
        spot.show->SetDmxValue(CDmxAddr(address, 1), level);
    });
    fader.setChannel(spot.channel(ShowWithSpot::ColorWheel));
    fader.setFocusMark(true);
    // One pixel from the picture of the current preset: white at level 0, red at 10, blue at 25.
    const auto swatch = [this] { return fader.grab().toImage().pixelColor(15, 80); };
    EXPECT_EQ(swatch(), QColor(Qt::white));
    click(fader, {16, 200});
    EXPECT_EQ(lastLevel(), 10);
    EXPECT_EQ(swatch(), QColor(Qt::red));

    // To the level that the fader's former channel had.
    fader.setChannel(spot.channel(ShowWithSpot::Shutter));
    // The fader now stands at 25 for the shutter, so 25 for the color wheel looks like no change
    // at all. The swatch has to be worked out again nevertheless.
    fader.setValue(25);
    fader.setChannel(spot.channel(ShowWithSpot::ColorWheel));
    spot.fixture->SetDmxValue(ShowWithSpot::ColorWheel, 25);
    fader.setValue(25);
    EXPECT_EQ(swatch(), QColor(Qt::blue));
}

TEST_F(QControlChannelTest, AddsUpWheelStepsAndRecordsThemOnce)
{
    fader.setValue(250);
    const auto turn = [this](int delta) {
        QWheelEvent event({16, 150}, fader.mapToGlobal(QPoint(16, 150)), {}, {0, delta}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(&fader, &event);
    };
    // One notch of 120 is worth 6 levels. Nobody answers the requests, so each step has to build
    // on the last wanted level; 244 + 12 = 256 stops at 255.
    for (const auto& [delta, level] : {std::pair(-120, 244), {-120, 238}, {120, 244}, {240, 255}}) {
        turn(delta);
        EXPECT_EQ(lastLevel(), level);
    }
    // From where a command has just led.
    fader.changeValue(100);
    turn(120);
    EXPECT_EQ(lastLevel(), 106);
    EXPECT_EQ(finished.count(), 0);
    // Nothing tells the fader that the wheel has come to rest, so it closes the change by itself
    // after a while. The command and all the notches end in one report.
    EXPECT_TRUE(finished.wait(30000));
    fader.finishChange(); // nothing is left to report
    EXPECT_EQ(finished.count(), 1);
}

TEST_F(QControlChannelTest, ReportsAnOpenChangeForTheOldChannel)
{
    CPatchChannel* reported = nullptr;
    // Asks for the channel while the signal is being sent: setChannel has to report the open
    // change before it replaces the channel.
    QObject::connect(&fader, &QControlChannel::valueChanged, [&] { reported = fader.channel(); });
    fader.changeValue(10);
    fader.setChannel(spot.channel(ShowWithSpot::Red));
    EXPECT_EQ(reported, spot.channel(ShowWithSpot::Dimmer));
    fader.finishChange(); // nothing is left to report
    EXPECT_EQ(finished.count(), 1);
}

TEST_F(QControlChannelTest, TakesTypedValuesInTheUnitItShows)
{
    struct Case
    {
        UserOptions::LevelDisplay display;
        const char* typed;
        int level;
    };
    fader.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&fader));
    // Percent becomes a level rounded down: 50 * 255 / 100 = 127.5 gives 127. Numbers above the
    // maximum of the unit are cut to 255, not refused.
    for (const Case& c : {Case{UserOptions::Percent, "50", 127},
                          {UserOptions::Percent, "100", 255},
                          {UserOptions::Percent, "101", 255},
                          {UserOptions::DmxValue, "50", 50},
                          {UserOptions::DmxValue, "300", 255}}) {
        UserOptions::current().DisplayDmxMode = c.display;
        wanted.clear();
        sendMouse(fader, QEvent::MouseButtonDblClick, {15, 28});
        auto* editor = fader.findChild<QLineEdit*>();
        ASSERT_TRUE(editor);
        QTest::keyClicks(editor, c.typed);
        QTest::keyClick(editor, Qt::Key_Return);
        // Compares the whole list, since an entry is also taken over when the focus goes. Closing
        // the editor after Return must not send the value a second time.
        EXPECT_EQ(wanted, (QList<QPair<int, int>>{{5, c.level}}));
        // Deferred deletion waits for an event loop, which does not run here, so these events are
        // delivered by hand.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_FALSE(fader.findChild<QLineEdit*>());
    }

    wanted.clear();
    sendMouse(fader, QEvent::MouseButtonDblClick, {15, 28});
    QTest::keyClicks(fader.findChild<QLineEdit*>(), "7");
    // Escape has to discard the 7 even though the editor loses the focus as it closes.
    QTest::keyClick(fader.findChild<QLineEdit*>(), Qt::Key_Escape);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(fader.findChild<QLineEdit*>());
    EXPECT_TRUE(wanted.isEmpty());
}

TEST_F(QControlChannelTest, ReadsTheDigitsOfTheUsersLanguage)
{
    QLocale::setDefault(QLocale(QLocale::Persian, QLocale::Iran));
    sendMouse(fader, QEvent::MouseButtonDblClick, {15, 28});
    // The default is back before a digit is entered, so reading the entry must not depend on the
    // default of that later moment.
    QLocale::setDefault(QLocale::c());
    auto* editor = fader.findChild<QLineEdit*>();
    // insert() goes through the validator of the editor, if it has one, which therefore has to
    // accept these digits too.
    editor->insert(QString::fromUtf8("۵۰"));
    QTest::keyClick(editor, Qt::Key_Return);
    EXPECT_EQ(lastLevel(), 50);
}

// In the list of scenes an arrow key would choose another one.
TEST_F(QControlChannelTest, KeepsTheKeyboardWhenAnotherWindowEndsTheEntry)
{
    QWidget tab;
    QLineEdit next(&tab);
    fader.setParent(&tab);
    // setParent hides a widget, so the fader has to be shown again.
    fader.show();
    tab.show();
    tab.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&tab));
    sendMouse(fader, QEvent::MouseButtonDblClick, {15, 28});
    QTest::keyClicks(fader.findChild<QLineEdit*>(), "50");

    QWidget other;
    other.show();
    other.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    EXPECT_EQ(lastLevel(), 50);
    // When the editor vanishes, the other field of the tab could get the focus. It has to return
    // to the fader instead.
    EXPECT_EQ(tab.focusWidget(), &fader);
    // As a child, the fader would be deleted together with the tab, although it is a member of the
    // test class.
    fader.setParent(nullptr);
}

TEST_F(QControlChannelTest, MovesOnlyWithAnOutModeWhileTheShowPlays)
{
    window.tab = LiveTab;
    // One pixel more than in the constructor, because Qt sends no resize event for an unchanged
    // size.
    fader.resize(QControlChannel::kWidth, 301);
    const QPoint modeButton(15, 280);
    spot.show->Play();

    click(fader, {16, 200});
    EXPECT_TRUE(wanted.isEmpty());

    struct Case
    {
        bool ltp;
        bool htp;
        QList<int> modes;
    };
    // The mode carries over between the cases. With both options on, the clicks lead through 1, 2
    // and 0 to 1; with HTP off, mode 2 is left out, so 1 is followed by 0; with both off it stays
    // 0.
    for (const Case& c : {Case{true, true, {1, 2, 0, 1}}, {true, false, {0, 1, 0}}, {false, false, {0, 0}}}) {
        UserOptions::current().LTP = c.ltp;
        UserOptions::current().HTP = c.htp;
        for (int mode : c.modes) {
            click(fader, modeButton);
            EXPECT_EQ(fader.mergeMode(), mode);
        }
    }
    UserOptions::current() = {};
    // With the default options this click leads from mode 0 to one that the show lists. Only now
    // does a click on the track count, and 0 becomes 10.
    click(fader, modeButton);
    EXPECT_EQ(spot.fixture->GetOutModeChannels(), QList<CPatchChannel*>{fader.channel()});
    click(fader, {16, 200});
    EXPECT_EQ(lastLevel(), 10);
}

TEST_F(QControlChannelTest, OpensAPickerForWhatTheChannelDoes)
{
    using Spot = ShowWithSpot;
    struct Case
    {
        int channel;
        const char* picker;
    };
    for (const Case& c : {Case{Spot::ColorWheel, "QControlPresets"},
                          {Spot::Red, "QControlColorWheel"},
                          {Spot::Tilt, "QControlPanTilt"},
                          {Spot::Dimmer, nullptr}}) {
        fader.setChannel(spot.channel(c.channel));
        // The spy counts through all rounds, so it is emptied to see the report of this picker
        // alone.
        finished.clear();
        press(fader, {15, 60});
        auto* picker = fader.findChild<QControlPopup*>();
        // EXPECT_STREQ takes two null pointers as equal, which covers the dimmer, where the press
        // opens nothing.
        EXPECT_STREQ(picker ? picker->metaObject()->className() : nullptr, c.picker);
        if (!picker) continue;
        {
            // As when an undo command is made while it is open: its window waits until the lights can go on.
            const QORVTimerLocker locker("QControlChannelTest ");
            // The picker has to be hidden and the change reported before this returns, even under
            // the lock. The object itself goes later, with the deferred deletions below.
            fader.finishChange();
        }
        EXPECT_FALSE(picker->isVisible());
        EXPECT_EQ(finished.count(), 1);
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        EXPECT_FALSE(fader.findChild<QControlPopup*>());
    }
}

TEST_F(QControlChannelTest, ObeysTheCommandsThatItsChannelHasLearned)
{
    CControlMessage message;
    // A control change for controller 7. This first message teaches the channel its command, which
    // alters the show and so marks the window as modified.
    message.setMidiBytes(0xB0, 7, 0);
    fader.startLearning({CControlMessage::Midi});
    emit theApp()->remoteMsgReceived(message);
    EXPECT_TRUE(window.modified);

    // MIDI values end at 127 and levels at 255, so 100 has to arrive scaled, as 200.
    message.setMidiBytes(0xB0, 7, 100);
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(lastLevel(), 200);

    message.setKeyboard("a", 0);
    fader.channel()->keyShortcut.set(message);
    // The key moves the level from the 200 that the MIDI command left, down to 190. The 10 is not
    // taken as the new level.
    message.value = 10;
    emit theApp()->remoteMsgReceived(message);
    EXPECT_EQ(lastLevel(), 190);

    // What is learned is meant for the channel that the user saw.
    fader.startLearning({CControlMessage::Keyboard});
    fader.setChannel(spot.channel(ShowWithSpot::Red));
    emit theApp()->remoteMsgReceived(message);
    EXPECT_TRUE(fader.channel()->keyShortcut.isNull());
    fader.setChannel(spot.channel(ShowWithSpot::Dimmer));

    // The same number from another source is another command.
    message.setInterfaceInput('a');
    wanted.clear();
    emit theApp()->remoteMsgReceived(message);
    EXPECT_TRUE(wanted.isEmpty());
}

// The full frame of a universe comes 25 times a second.
TEST_F(QControlChannelTest, RepaintsOnlyWhatChanged)
{
    class Watcher : public QObject
    {
    public:
        bool eventFilter(QObject*, QEvent* event) override
        {
            // Adds up the regions of all paint events. Returning false below lets the fader go on
            // to paint itself.
            if (event->type() == QEvent::Paint) painted |= static_cast<QPaintEvent*>(event)->region();
            return false;
        }
        QRegion painted;
    } watcher;
    fader.setValue(100);
    // Paint events left from showing the fader would look like a reaction to setValue, so they are
    // let through before the watcher listens.
    QCoreApplication::processEvents();
    fader.installEventFilter(&watcher);

    fader.setValue(100);
    QCoreApplication::processEvents();
    EXPECT_TRUE(watcher.painted.isEmpty());

    fader.setValue(101);
    QCoreApplication::processEvents();
    // The number at y 28 changes. The picker's place at 60 does not, nor does the track at 270,
    // far below a handle whose centre is near 215 at this level.
    EXPECT_TRUE(watcher.painted.contains(QPoint(15, 28)));
    EXPECT_FALSE(watcher.painted.contains(QPoint(15, 60)));
    EXPECT_FALSE(watcher.painted.contains(QPoint(16, 270)));
}

} // namespace
