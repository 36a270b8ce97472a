/*
 * Drives a Kavel USB device object against simulated hardware and checks which state it ends in
 * after transfer errors, closing, restarts and an unplug. A test first sets fields of `hardware`
 * to make it stall, hang or fail, then calls the device, and then compares the state,
 * `lastError()` and the recorded requests. Tests in which a commit has to be disturbed run it in a
 * second thread, since it blocks until the restart is over. Tests that plug in a model of their
 * own with `plugAndOpen` reach it through `UsbBench::device`, not through the `device` of this
 * fixture.
 */
#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "tests/KorDevices/KavelBench.h"

#include <future>
#include <tuple>

using testing::ElementsAre;

namespace {

using VAK_KorUsbDeviceTest = FastKavelBench;

TEST_F(VAK_KorUsbDeviceTest, FollowsUsbErrorsWithItsState)
{
    // Only VAK_TryAgain leaves the device open. A disconnect has a state of its own, and the five
    // other errors share Error.
    const std::pair<int, int> cases[] = {
        {VAK_DeviceDisconnected, VAK_Device::Disconnected},
        {VAK_TimeOut, VAK_Device::Error},
        {VAK_InternalUsbError, VAK_Device::Error},
        {VAK_UsbPipeError, VAK_Device::Error},
        {VAK_GeneralFailure, VAK_Device::Error},
        {VAK_InputOutputError, VAK_Device::Error},
        {VAK_TryAgain, VAK_Device::Open},
    };
    for (const auto& [error, state] : cases) {
        // The case before has usually left the device failed, so each one starts by opening it
        // again, which also shows that none of these states is final.
        ASSERT_TRUE(device->open(true));
        device->handleUsbError(error);
        EXPECT_EQ(device->getState(), state) << error;
    }
}

TEST_F(VAK_KorUsbDeviceTest, UnpluggedDeviceClosesWithoutAQuestion)
{
    // The failure is set before `close()`, so closing meets a device that no longer answers. It
    // must still end in Closed with an empty path, and the failed transfer shows only in
    // `lastError()`.
    hardware->failure = UsbDisconnected;
    device->close();
    EXPECT_EQ(device->getState(), VAK_Device::Closed);
    EXPECT_EQ(device->getPath(), "");
    EXPECT_EQ(lastError(), VAK_InvalidUsbTransfer);
}

TEST_F(VAK_KorUsbDeviceTest, ReadsLongDataInWholePieces)
{
    std::vector<std::uint8_t> data(96);
    // Data travels in pieces of 64 bytes, and the number in brackets counts them: 96 bytes need
    // pieces 0 and 1, 64 bytes need piece 0 only, and 0 bytes succeed without a request.
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 96, data.data()));
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 64, data.data()));
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 0, data.data()));
    EXPECT_THAT(takeRequests(), ElementsAre("<2(0)", "<2(1)", "<2(0)"));
    // One byte less than the 64 asked for makes the whole read fail, so a caller never takes a
    // partly filled buffer for a good answer.
    hardware->shortAnswers[SimulatedInterface::ParameterBlock] = 63;
    EXPECT_FALSE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 64, data.data()));
    EXPECT_EQ(lastError(), VAK_InternalUsbError);
}

TEST_F(VAK_KorUsbDeviceTest, StaysClosedWhenItIsClosedDuringARestart)
{
    // The long restart keeps the commit waiting while this thread closes the device. Without it
    // the restart could be over before `close()` is called.
    hardware->restartTime = 4000;
    device->setNameParameter("HALL");
    auto commit = std::async(std::launch::async, [this] { return device->commitSettings(); });
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Restarting; }));
    device->close();
    EXPECT_FALSE(commit.get());
    EXPECT_EQ(device->getState(), VAK_Device::Closed);
    // The hardware may still be restarting, so opening is tried until it works. The name is there
    // because it was written before the restart that the close interrupted.
    EXPECT_TRUE(waitUntil([this] { return device->open(true); }));
    EXPECT_EQ(device->getNameParameter(), "HALL");
}

// A settings window that stores each change at once.
class Committer : public VAK_SettingItem::Listener
{
public:
    explicit Committer(VAK_KorUsbDevice& device) : device(device) {}
    // Commits from inside the notification, while the `setValue` that caused it is still running.
    // The sum counts the commits that succeeded.
    void valueChanged(VAK_SettingItem*, const VAK_Variant&) override { committed += device.commitSettings(); }
    void rangeChanged(VAK_SettingItem*, const VAK_Variant&, const VAK_Variant&) override {}
    void enabledChanged(VAK_SettingItem*, bool) override {}
    void choicesChanged(VAK_SettingItem*, const std::vector<VAK_Variant>&) override {}
    void itemRemoved(VAK_SettingItem*) override {}

    int committed = 0;

private:
    VAK_KorUsbDevice& device;
};

TEST_F(VAK_KorUsbDeviceTest, AListenerMayCommitAtOnce)
{
    for (const auto& [model, name, other] : {std::tuple{"Kavel7A", "Name", "Time Zone"},
                                             {"Kavel7A", "Force Scene fade Time", "Force Scene fade Time duration"},
                                             {"Bront2A", "Scene Mode", "Default Mode After Power Up"}}) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(plugAndOpen(model));
        Committer committer(*UsbBench::device);
        item(name).addListener(&committer);
        // Listening to the second setting too lets a commit start from its notification as well,
        // if it changes along with the first.
        item(other).addListener(&committer);
        // The new value has to differ from the present one, or there might be nothing to notify:
        // texts become HALL and switches are inverted.
        const VAK_Variant changed = item(name).getType() == VAK_VariantType::Text
                                        ? VAK_Variant("HALL")
                                        : VAK_Variant(!item(name).getValue().toBool());
        item(name).setValue(changed, true);
        EXPECT_GT(committer.committed, 0);
        EXPECT_TRUE(UsbBench::device->isOpen());
        EXPECT_EQ(item(name).getValue(), changed);
    }
}

TEST_F(VAK_KorUsbDeviceTest, CanBeOpenedAfterARestartThatNobodyWaitedFor)
{
    // The second argument says whether to wait for the device to return. Without waiting, the call
    // comes back while the state is still Restarting.
    EXPECT_TRUE(device->restart(false, false));
    EXPECT_EQ(device->getState(), VAK_Device::Restarting);
    // As every device whose hardware came back; the playback opens those.
    EXPECT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected && device->open(true); }));
}

TEST_F(VAK_KorUsbDeviceTest, OldFirmwareRestartsThroughTheBootloader)
{
    // With the direct restart request stalled, a restart has to take the detour through the boot
    // loader. It must work whether or not the hardware answers the request that restarts it, and
    // each pass adds one to `restarts`.
    hardware->stalledRequests = {SimulatedInterface::RestartHardware};
    for (const bool answersRestart : {true, false}) {
        hardware->answersRestart = answersRestart;
        EXPECT_TRUE(device->restart(false, true));
        EXPECT_TRUE(device->isOpen());
        EXPECT_FALSE(hardware->isBootloader());
    }
    EXPECT_EQ(hardware->restarts, 2);

    // Nobody waits for a restart that the device refuses.
    hardware->stalledRequests.insert(SimulatedInterface::EnterBootloader);
    // Now both ways are barred. The call has to fail at once instead of waiting for a return that
    // can't come, and the device stays open and usable.
    EXPECT_FALSE(device->restart(false, true));
    EXPECT_TRUE(device->isOpen());
    EXPECT_TRUE(device->setMode(VAK_KorUsbDevice::LiveDmx));
}

TEST_F(VAK_KorUsbDeviceTest, ComesBackFromTheBootloaderInWhichADisturbedCommitHasLeftIt)
{
    for (const char* model : {"Bront1B", "Kavel7A"}) {
        ASSERT_TRUE(plugAndOpen(model));
        hardware->stalledRequests = {SimulatedInterface::RestartHardware};
        UsbBench::device->setNameParameter("HALL");
        auto commit = std::async(std::launch::async, [this] { return UsbBench::device->commitSettings(); });
        // The failure must not start before the hardware is in its boot loader, because that is
        // the place where this test wants the commit to break off.
        ASSERT_TRUE(waitUntil([this] { return hardware->isBootloader(); }));
        hardware->failure = UsbFailure;
        EXPECT_FALSE(commit.get());
        hardware->failure = UsbSuccess;
        EXPECT_TRUE(hardware->isBootloader());
        // Opening has to bring the hardware out of the boot loader first, which takes time, so it
        // is repeated until it succeeds.
        EXPECT_TRUE(waitUntil([this] { return UsbBench::device->open(true); })) << model;
    }
}

TEST_F(VAK_KorUsbDeviceTest, AnUnplugAfterARefusedRestartCounts)
{
    hardware->stalledRequests = {SimulatedInterface::RestartHardware};
    // The qualified name runs this class's own `restart`, even where the model overrides it, so
    // the refusal is reported instead of being worked around.
    EXPECT_FALSE(device->VAK_KorUsbDevice::restart(false, false));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_TRUE(device->isOpen());
    // After a refusal no restart may remain expected. Otherwise this unplug would pass for the
    // hardware leaving to restart, and the state would not become Disconnected.
    usb.unplug(hardware);
    EXPECT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected; }));
}

TEST_F(VAK_KorUsbDeviceTest, StaysFailedUntilHangingHardwareRecovers)
{
    hardware->hangs = true;
    device->handleUsbError(VAK_TimeOut);
    // A failed reopening must not disguise the fault: the state stays Error until the hardware
    // answers again.
    EXPECT_FALSE(device->open(true));
    EXPECT_EQ(lastError(), VAK_TimeOut);
    EXPECT_EQ(device->getState(), VAK_Device::Error);
    hardware->hangs = false;
    EXPECT_TRUE(device->open(true));
}

TEST_F(VAK_KorUsbDeviceTest, AsksForTheMacAddressOfTheEthernetPort)
{
    ASSERT_TRUE(plugAndOpen("Kavel7B"));
    VAK_EthernetInterface& port = *UsbBench::device->findInterface<VAK_EthernetInterface>();
    std::vector<unsigned char> mac;
    EXPECT_TRUE(port.getMacAddress(mac));
    EXPECT_THAT(mac, ElementsAre(0x00, 0x1B, 0x2C, 0x10, 0x20, 0x30));
    // A refused request is no broken connection. The device stays open, and the vector keeps its
    // six bytes from the successful call.
    hardware->stalledRequests = {SimulatedInterface::MacAddress};
    EXPECT_FALSE(port.getMacAddress(mac));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_EQ(mac.size(), 6u);
    EXPECT_TRUE(UsbBench::device->isOpen());
}

} // namespace
