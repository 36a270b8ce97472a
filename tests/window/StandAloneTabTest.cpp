// The Stand alone tab in the real window, with the playback running and a simulated interface in a USB socket.
#include "Core/commands/scenes/DeleteSceneCommand.h"
#include "Core/show/QORVTimerLocker.h"
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "devices/VAK_Device.h"
#include "devices/kor/VAK_MakerData.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/window/RandomUser.h"
#include "tests/window/WindowTest.h"
#include "views/channels/QViewChannel.h"
#include "views/standalone/QViewStandAlone.h"
#include "widgets/faders/QControlChannel.h"

#include <QComboBox>
#include <QLabel>
#include <QProgressBar>
#include <QProgressDialog>
#include <QPushButton>
#include <QSemaphore>
#include <QTabWidget>
#include <QUndoStack>

namespace {

using namespace ShowBuilder;

// Milliseconds, as an upper bound for qWaitFor, which returns as soon as its condition holds. A
// large value only costs time when a test fails.
constexpr int kPatience = 60000;
constexpr char kWritten[] = "Memory written successfully.";
constexpr char kRead[] = "Memory read successfully.";
constexpr char kNotRead[] = "Impossible to read the memory !\n\nThe memory holds no show that this program can read.";

// Runs the window against a simulated interface and listens to the progress of its transfers,
// which lets a test step in while a write is under way. A test calls start() first, changes the
// show through edit() and presses buttons through command().
class StandAloneTabTest : public WindowTest, public VAK_DmxComputedStandAloneInterface::CallBackOnProgress
{
protected:
    // Needs a model name unless the test has set hardware itself, in which case the name is
    // ignored. A failed ASSERT only leaves this method, so callers that go on to use the device
    // wrap it in ASSERT_NO_FATAL_FAILURE.
    void start(const std::string& model)
    {
        VAK_VakLibrary::deleteInstance(); // another test's
        VAK_MakerData::acceptStandIns(true);
        if (!hardware) hardware = makeSimulatedInterface(model);
        ASSERT_TRUE(hardware);
        // The interface has to be plugged in and the buses registered before initDmxInterface(),
        // since the first device is fetched right after it.
        usb.plug(hardware);
        registerUsbBuses();
        ASSERT_TRUE(theApp()->initDmxInterface());
        DmxInterface& interfaces = *theApp()->getDmxInterface();
        device = interfaces.getLibraryDevice(0);
        ASSERT_TRUE(device && interfaces.openDevice(device, true));
        interfaces.getStandAloneInterface(0)->addProgressListener(this);
        openWindow();
        // Last, because from here on the playback calls into the application, which should have
        // its device and window by then.
        playback = std::make_unique<QORVTimer>([] { theApp()->processTask(); });
    }
    // Takes things down against the order of start(): first the clock that calls into the
    // application, then the window, then the device, and the library last.
    void TearDown() override
    {
        playback.reset();
        window.reset(); // may still be asking for the size of the memory
        theApp()->setMainWindow(nullptr);
        // Null if start() failed before it found a device.
        if (device) theApp()->getDmxInterface()->closeDevice(device);
        VAK_VakLibrary::deleteInstance();
        VAK_MakerData::acceptStandIns(false);
    }

    void onWriteProgress(VAK_Device*, std::uint32_t done, std::uint32_t, const VAK_WString&) override
    {
        // The exchange empties the member before the call, so the hook runs once and a later write
        // in the same test goes through undisturbed.
        if (done == 1 && duringWrite) std::exchange(duringWrite, nullptr)();
    }
    void onReadProgress(VAK_Device*, std::uint32_t, std::uint32_t, const VAK_WString&) override {}

    // Looks the show up on every call, because a new file or a read from the memory can put
    // another object in its place. Don't keep the reference across those.
    static CORVShow& show() { return *theApp()->currentShow(); }

    // Changes the show, and opens the tab anew.
    void edit(const std::function<void()>& change)
    {
        auto* tabs = window->findChild<QTabWidget*>();
        // Selecting the tab that is already current does nothing, so the tab must be left first
        // for the view to be opened again.
        tabs->setCurrentIndex(SetupTab);
        {
            // Held only for the change itself and released before the tab opens.
            const QORVTimerLocker locker("StandAloneTabTest::edit ");
            change();
        }
        tabs->setCurrentIndex(StandAloneTab);
    }
    // Gives the show a second scene, at index 1, with a single step. The fixture starts at address
    // 7, so its levels 255, 200, 100 and 0 lie at 7 to 10, and a test can look for 200 at address
    // 8.
    void recordShow()
    {
        edit([] {
            CORVFixture* wash = patchFixture(show(), show().Keep(dimmedRgb()), CDmxAddr(7));
            CORVScene* scene = show().InsertScene();
            scene->SetName("Sunset");
            scene->SetNbLoop(3);
            setLevels(addStep(scene, 10, 20), wash, {255, 200, 100, 0});
        });
    }

    // Matches the exact caption among the buttons with this object name. It throws instead of
    // returning null, so a renamed button fails the test with its caption rather than crashing it.
    QPushButton* button(const QString& text) const
    {
        for (QPushButton* each : window->findChildren<QPushButton*>("viewStandAlone"))
            if (each->text() == text) return each;
        throw std::invalid_argument(text.toStdString());
    }
    // Returns the message with which the command ends.
    QString command(const QString& text)
    {
        // Cleared so that the text of an earlier command can't pass for the result of this one.
        lastMessage.clear();
        // Answers the closing message only. Questions that come before it must be queued by the
        // caller before command() is called.
        expectMessage(QMessageBox::Ok);
        button(text)->click();
        return lastMessage;
    }
    QString count(const char* name) const { return window->findChild<QLabel*>(name)->text(); }
    int hardwareMode() const
    {
        // The simulated interface is also used by other threads, so its mode is read under its own
        // mutex.
        const std::lock_guard lock(hardware->mutex);
        return hardware->mode;
    }

    SimulatedUsb usb;
    // Kept here so that the same unit, with its memory, can be inspected after a transfer and
    // plugged in again after being pulled.
    std::shared_ptr<SimulatedInterface> hardware;
    VAK_Device* device = nullptr;
    std::unique_ptr<QORVTimer> playback;
    std::function<void()> duringWrite; // once, in the thread of the transfer
};

TEST_F(StandAloneTabTest, AShortWindowShowsTheWholeForm)
{
    start("Kavel7A");
    window->resize(900, 520);
    // Changes nothing and serves only to open the tab.
    edit([] {});
    const auto* view = window->findChild<QViewStandAlone*>();
    QCoreApplication::processEvents();
    EXPECT_GE(view->height(), view->sizeHint().height());
}

TEST_F(StandAloneTabTest, IsMissingWithoutAMemory)
{
    hardware = makeSimulatedInterface("Kavel7A");
    // Overwrites the four bytes of the storage size with zeros, before start() lets the program
    // see the device.
    std::fill_n(hardware->parameters.begin() + hardware->model.storageSizeOffset, 4, 0);
    start({});
    EXPECT_EQ(window->findChild<QTabWidget*>()->count(), 3);
}

TEST_F(StandAloneTabTest, FilesBringTheWholeShowBack)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel7A"));
    recordShow();
    EXPECT_EQ(show().GetMode(), CORVShow::StandAlone);
    // More channels than the show has.
    auto* lastChannel = window->findChild<QComboBox*>("lastChannel");
    EXPECT_EQ(lastChannel->currentText(), "12");
    lastChannel->setCurrentText("1024");
    ASSERT_EQ(command("Write memory..."), kWritten);
    // The size follows the last channel chosen, not the few channels of the fixture: 2 + 1024 =
    // 1026 bytes.
    EXPECT_EQ(hardware->files["Show1\\Scene_1.sdv"].size(), 2u + 1024);

    // Empties the show, so that what is found after reading can only come from the memory.
    window->newFile();
    ASSERT_EQ(command("Read memory..."), kRead);
    EXPECT_EQ(show().GetNumberofFixture(), 1);
    EXPECT_EQ(show().GetScene(1)->GetName(), "Sunset");
    EXPECT_EQ(count("scenes"), "2/495");

    // Answering No ends the command without a closing message, so the button is clicked directly.
    // command() would leave an unused answer in the queue.
    expectMessage(QMessageBox::No);
    button("Erase memory")->click();
    EXPECT_FALSE(hardware->files.empty());
    expectMessage(QMessageBox::Yes);
    EXPECT_EQ(command("Erase memory"), "Memory erased successfully.");
    EXPECT_TRUE(hardware->files.empty());
}

TEST_F(StandAloneTabTest, ImageBringsTheLevelsBack)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel8A"));
    recordShow();
    ASSERT_EQ(command("Write memory..."), kWritten);
    window->newFile();
    ASSERT_EQ(command("Read memory..."), kRead);
    // Unlike the model with files, this one returns neither fixtures nor names, only the levels,
    // and the scene gets a default name.
    EXPECT_EQ(show().GetNumberofFixture(), 0);
    EXPECT_EQ(show().GetScene(1)->GetName(), "Scene (2)");
    EXPECT_EQ(show().GetScene(1)->GetStep(0)->GetDmxValue(CDmxAddr(8)), 200);

    expectMessage(QMessageBox::Yes);
    EXPECT_EQ(command("Erase memory"), "Memory erased successfully.");
    expectMessage(QMessageBox::No); // what was read before is not saved
    ASSERT_EQ(command("Read memory..."), kRead);
    EXPECT_EQ(count("scenes"), "1/99");
}

TEST_F(StandAloneTabTest, FailedOrCancelledReadLeavesTheShow)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel7A"));
    recordShow();
    const CORVShow* before = &show();
    EXPECT_EQ(command("Read memory..."), kNotRead);

    hardware->files["Show1\\show.kwm"] = {1, 2, 3};
    window->setModified(true);
    // Cancel stops the command before it reads and brings no further message. No gives up the
    // changes and goes on, and only then does the reading fail.
    expectMessage(QMessageBox::Cancel);
    button("Read memory...")->click();
    expectMessage(QMessageBox::No);
    EXPECT_EQ(command("Read memory..."), kNotRead);
    // The same object, not just an equal show: a failed read must not have replaced it.
    EXPECT_EQ(&show(), before);
    EXPECT_TRUE(window->isWindowModified());
}

TEST_F(StandAloneTabTest, WriteStaysOffBeyondAnyLimitAndWarnsOfTheSceneLamps)
{
    ASSERT_NO_FATAL_FAILURE(start("Bront2A"));
    edit([] { show().GetScene(0)->SetTimeTriggerOn(true); });
    EXPECT_EQ(count("timeTriggers"), "1/0");
    EXPECT_EQ(count("obstacle"), "The show has more time triggers than the interface can hold.");
    // Choosing fewer channels doesn't help against too many triggers, so writing has to stay off.
    window->findChild<QComboBox*>("lastChannel")->setCurrentText("8");
    EXPECT_FALSE(button("Write memory...")->isEnabled());

    edit([] {
        show().GetScene(0)->SetTimeTriggerOn(false);
        // Nine scenes are one more than the eight the warning speaks of, and the trigger that
        // blocked writing is off again.
        while (show().GetNumberofScene() < 9)
            addStep(show().InsertScene(), 0, 1);
    });
    // Queued before command() adds its own answer, as the warning comes before the message of
    // success.
    expectDialog<QMessageBox>([](QMessageBox& box) {
        EXPECT_TRUE(box.text().startsWith("Warning: your are writing more than 8 scenes."));
        box.accept();
    });
    EXPECT_EQ(command("Write memory..."), kWritten);
}

TEST_F(StandAloneTabTest, TellsTheLastChannelThatPlaysAloneWhenLampsAreBeyond)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel6A"));
    // A fixture of four channels at 57 ends exactly at 60, the last channel without a hint. The
    // next one starts at 61 and brings the hint, but writing stays possible.
    edit([] { patchFixture(show(), show().Keep(dimmedRgb()), CDmxAddr(57)); });
    EXPECT_EQ(count("obstacle"), "");
    edit([] { patchFixture(show(), show().Keep(dimmedRgb()), CDmxAddr(61)); });
    EXPECT_EQ(count("obstacle"), "Without the computer, only channels up to 60 will play.");
    EXPECT_TRUE(button("Write memory...")->isEnabled());
}

TEST_F(StandAloneTabTest, WriteIsOnForAsManyStepsAsTheImageHolds)
{
    hardware = makeSimulatedInterface("Bront2A");
    hardware->memorySize = 4096;
    ASSERT_NO_FATAL_FAILURE(start({}));
    // 534 bytes before the steps, and 8 for each.
    edit([] {
        // 445 steps need 534 + 445 * 8 = 4094 of the 4096 bytes. One more would need 4102, so this
        // is the largest show that fits.
        while (show().GetNumberofEnabledStep() < 445)
            addStep(show().GetScene(0), 0, 1);
    });
    ASSERT_EQ(command("Write memory..."), kWritten);
    // The image fills the whole memory, including the two bytes that no step uses.
    EXPECT_EQ(hardware->showImage.size(), 4096u);

    edit([] { addStep(show().GetScene(0), 0, 1); });
    EXPECT_EQ(count("steps"), "446/445");
    EXPECT_EQ(count("obstacle"), "The show needs more memory than the interface has.");
    EXPECT_FALSE(button("Write memory...")->isEnabled());

    // A trigger of four bytes takes the last two that were free.
    edit([] { show().GetScene(0)->SetTimeTriggerOn(true); });
    // With the trigger, 538 bytes come before the steps, and (4096 - 538) / 8 = 444.75 leaves room
    // for 444.
    EXPECT_EQ(count("steps"), "446/444");
}

TEST_F(StandAloneTabTest, TheBarIsEmptyWhileThePlugIsPulled)
{
    ASSERT_NO_FATAL_FAILURE(start("Bront2A"));
    edit([] {
        while (show().GetNumberofEnabledStep() < 1000)
            addStep(show().GetScene(0), 0, 1);
    });
    const auto* view = window->findChild<QViewStandAlone*>();
    const auto* bar = view->findChild<QProgressBar*>();
    EXPECT_GT(bar->value(), 0);
    // The tab has slid in and is painted.
    ASSERT_TRUE(QTest::qWaitFor([view] { return view->x() == 0; }, kPatience));
    QCoreApplication::processEvents();
    usb.unplug(hardware);
    // The loss of the device is noticed some time after the unplugging, so the value is polled
    // while events go on being processed.
    EXPECT_TRUE(QTest::qWaitFor([&] { return bar->value() == 0; }, kPatience));
}

TEST_F(StandAloneTabTest, CountsFollowCommandsAndTheirUndo)
{
    ASSERT_NO_FATAL_FAILURE(start("Bront2A"));
    recordShow();
    // Pushed directly instead of through edit(), because the counts have to follow while the tab
    // stays open.
    theApp()->undoStack()->push(new DeleteSceneCommand(show().GetScene(1), 1));
    EXPECT_EQ(count("scenes"), "1/24");
    theApp()->undoStack()->undo();
    EXPECT_EQ(count("scenes"), "2/24");
    // Clears the mark so that the new file doesn't ask about saving.
    window->setModified(false);
    window->newFile();
    EXPECT_EQ(count("scenes"), "1/24");
}

TEST_F(StandAloneTabTest, WhatIsTriedThereStaysNowhere)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel7B"));
    recordShow();
    edit([] { show().SetCurrentScene(show().GetScene(1)); });
    playback.reset(); // the user brings another clock
    auto& tabs = *window->findChild<QTabWidget*>();
    auto& faders = *window->findChild<QViewChannel*>();
    RandomUser user;
    // Stops at the first failure, since later rounds would only repeat its consequences. The trace
    // names the round.
    for (int round = 0; round < 100 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        user.act([&] { tabs.setCurrentIndex(user.below(tabs.count())); });
        user.checkRules();
        QControlChannel* fader = faders.findChildren<QControlChannel*>().at(user.below(12));
        user.clickOrDrag(fader, user.pointIn(*fader));
        faders.finishChange();
        // Undoes in about one round of four, so that edits pile up in between, and the rules are
        // checked again afterwards.
        if (user.below(4) == 0) user.act([] { theApp()->undoStack()->undo(); });
        user.checkRules();
    }
}

TEST_F(StandAloneTabTest, ProgressDialogStaysUntilTheWriteHasEnded)
{
    ASSERT_NO_FATAL_FAILURE(start("Kavel7A"));
    recordShow();
    // The two semaphores stop the transfer at its first progress: its thread reports through the
    // one and then waits for the other. Until goOn is released the write can't end, so a
    // refreshAll() that waited for the device would hang here for good.
    QSemaphore reached;
    QSemaphore goOn;
    duringWrite = [&] { reached.release(), goOn.acquire(); };
    expectDialog<QProgressDialog>([&](QProgressDialog& dialog) {
        reached.acquire();
        // Delivers what the transfer thread has posted, so that the dialog is up to date before it
        // is tested.
        QApplication::sendPostedEvents();
        QTest::keyClick(&dialog, Qt::Key_Escape);
        dialog.close();
        window->refreshAll(); // must not wait for the device
        EXPECT_TRUE(dialog.isVisible());
        EXPECT_TRUE(dialog.labelText().startsWith("Writing show.kwm"));
        goOn.release();
    });
    EXPECT_EQ(command("Write memory..."), kWritten);
}

// Runs the tests below once for each of two models, one that stores files and one that stores an
// image.
class EachKindOfMemory : public StandAloneTabTest, public testing::WithParamInterface<const char*>
{
};
INSTANTIATE_TEST_SUITE_P(StandAloneTab, EachKindOfMemory, testing::Values("Kavel7A", "Kavel8A"));

TEST_P(EachKindOfMemory, PulledPlugFailsTheWriteAndTheNextOneSucceeds)
{
    ASSERT_NO_FATAL_FAILURE(start(GetParam()));
    recordShow();
    // Runs in the transfer thread at the first progress, when part of the old content may already
    // be overwritten.
    duringWrite = [this] { usb.unplug(hardware); };
    const QString reason = "\n\nThe interface doesn't answer. Check its cable and try again."
                           "\n\nThe old show in the memory is gone: write the memory again.";
    // The focused button becomes disabled when the plug is pulled, and Qt then moves the focus on.
    // It must not land on the button that erases, where the next key press could do harm.
    button("Write memory...")->setFocus();
    EXPECT_EQ(command("Write memory..."), "Impossible to write the memory !" + reason);
    EXPECT_EQ(command("Test"), "Impossible to test the memory !" + reason);

    // The message may have been closed by somebody who hasn't read it.
    const QString warning = "The old show in the memory is gone: write the memory again.";
    // While the plug is out, the warning is the last line below another obstacle. Once the device
    // is back, it stands alone.
    EXPECT_TRUE(QTest::qWaitFor([&] { return count("obstacle").endsWith('\n' + warning); }, kPatience));
    EXPECT_NE(window->focusWidget(), button("Erase memory"));
    usb.plug(hardware);
    // Nobody reopens the device here. The program has to find it again by itself.
    ASSERT_TRUE(QTest::qWaitFor([&] { return device->isOpen() && button("Write memory...")->isEnabled(); }, kPatience));
    EXPECT_EQ(count("obstacle"), warning);
    edit([] {});
    EXPECT_EQ(count("obstacle"), warning);
    // Neither plugging in nor reopening the tab removes the warning, only a write that succeeds.
    EXPECT_EQ(command("Write memory..."), kWritten);
    EXPECT_EQ(count("obstacle"), "");
}

TEST_P(EachKindOfMemory, InterfacePlaysAloneUntilStop)
{
    ASSERT_NO_FATAL_FAILURE(start(GetParam()));
    recordShow();
    bool isPulled = false;
    // A named std::function, so that it can queue itself again for the next dialog while there is
    // no button yet. It refers to itself and to isPulled, so both must outlive the dialogs.
    const std::function<void(QProgressDialog&)> stop = [&](QProgressDialog& dialog) {
        auto* button = dialog.findChild<QPushButton*>();
        if (!button) return expectDialog(stop); // not started yet
        QTest::qWait(200);                      // a few ticks
        EXPECT_EQ(hardwareMode(), 3);
        EXPECT_TRUE(theApp()->getDmxInterface()->isReserved()) << "the computer has to stay awake";
        if (isPulled) {
            usb.unplug(hardware);
            // Queued before the click, because the failure is reported once the test is told to
            // stop.
            expectMessage(QMessageBox::Ok);
        }
        button->click();
    };
    expectDialog(stop);
    button("Test")->click();
    // Mode 3 was seen while the interface played alone, and after the stop it must be back in mode
    // 2.
    EXPECT_EQ(hardwareMode(), 2);
    const unsigned frames = hardware->frameCount(0);
    // Asks for at least two more frames, so that a single one already under way doesn't count as
    // the computer playing again.
    EXPECT_TRUE(QTest::qWaitFor([&] { return hardware->frameCount(0) > frames + 1; }, kPatience));

    isPulled = true;
    expectDialog(stop);
    button("Test")->click();
    // The line about the lost show is absent, unlike after a broken write, because testing doesn't
    // overwrite the memory.
    EXPECT_EQ(lastMessage,
              "Impossible to test the memory !\n\nThe interface doesn't answer. Check its cable and try again.");
}

} // namespace
