#include "tests/KorDevices/EveryUsbModel.h"

#include "devices/dmx/VAK_DmxTuning.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/threads/VAK_Thread.h"
#include "simulators/SimulatedVarnak.h"

#include <atomic>

namespace {

using Bytes = std::vector<std::uint8_t>;
using Requests = std::vector<std::string>;

const UsbModelCase kModels[] = {
    {"Kavel8A", "KOR:KAVEL8A:120123", {4, 5, 8, 15}, 2, 512, 8, UsbModelCase::AlwaysWithRestart, 27980},
    {"Kavel8C", "KOR:KAVEL8C:150123", {4, 15}, 2, 512, 2, UsbModelCase::ChangesWithoutRestart, 14868},
    {"Kavel9A", "KOR:KAVEL9A:700123", {4, 5}, 1, 512, 1, UsbModelCase::NoSettings, 12120},
    {"Kavel9B", "KOR:KAVEL9B:720123", {4, 5, 15}, 1, 512, 2, UsbModelCase::AlwaysWithoutRestart, 17412},
    {"Kavel9C", "KOR:KAVEL9C:750123", {15}, 1, 512, 0, UsbModelCase::ChangesWithoutRestart, 10064},
    {"Mokki1A", "KOR:MOKKI1A:800123", {4}, 1, 512, 2, UsbModelCase::ChangesWithoutRestart, 19200},
};
INSTANTIATE_TEST_SUITE_P(Varnak, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

class Varnak : public UsbBench
{
protected:
    // The hardware, before it is plugged in.
    SimulatedVarnak& make(const std::string& model)
    {
        varnak = std::static_pointer_cast<SimulatedVarnak>(makeSimulatedInterface(model));
        return *varnak;
    }
    testing::AssertionResult open() { return plugAndOpen(varnak); }
    testing::AssertionResult openForOutput()
    {
        testing::AssertionResult result = open();
        for (unsigned index = 0; result && index < device->getUniverseCount(); ++index)
            EXPECT_TRUE(line(index).setMode(VAK_DmxUniverse::Output));
        return result;
    }

    VAK_DmxUniverse& line(unsigned index) { return *device->getUniverse(index); }
    bool send(unsigned index, std::uint8_t level)
    {
        VAK_DmxSecurisedBuffer frame(512);
        frame.setValues(Bytes(512, level).data(), 512);
        return line(index).sendDmx(frame);
    }
    bool shows(int index, std::uint8_t level)
    {
        return waitUntil([&] { return varnak->levels(index) == Bytes(512, level); });
    }
    template <class Change>
    void meddle(Change change)
    {
        const std::lock_guard<std::recursive_mutex> guard(varnak->mutex);
        change();
    }

    std::shared_ptr<SimulatedVarnak> varnak;
};

TEST_F(Varnak, EnciphersWithTheKnownKeyStreamOfKeyOne)
{
    make("Kavel9C").agreement = SimulatedKeyAgreement::diffieHellman(1024, 0);
    ASSERT_TRUE(openForOutput());
    takeRequests();
    ASSERT_TRUE(send(0, 0));
    Bytes frame = hardware->lastFrame(0);
    frame.resize(8);
    EXPECT_EQ(frame, (Bytes{0x7D, 0x17, 0x7D, 0x83, 0xCB, 0xC2, 0xAE, 0xC5}));
    EXPECT_EQ(takeRequests(), (Requests{"<33(0)", "33(0)", "<33(0)"})) << "state, go-ahead, state";
    ASSERT_TRUE(send(0, 1));
    EXPECT_EQ(takeRequests(), Requests()) << "once the key is in force, frames cost no request";
}

TEST_F(Varnak, NoRealInterfaceGetsFramesUnderAStandInKey)
{
    for (const char* model : {"Kavel8A", "Kavel9B", "Mokki1A", "Bront2C", "Kavel7C", "Bront3A", "Bront2A"}) {
        make(model);
        ASSERT_TRUE(open()) << model;
        device->close();
        meddle([this] { varnak->mode = 3; });
        takeRequests();

        VAK_MakerData::acceptStandIns(false);
        if (varnak->agreement) {
            EXPECT_FALSE(device->open(true)) << model;
            EXPECT_EQ(lastError(), VAK_MakerDataMissing);
            EXPECT_EQ(hardware->mode, 3) << "it goes on with its own show";
            EXPECT_FALSE(send(0, 1));
            EXPECT_TRUE(device->open(false)) << "it can still be looked at";
        } else {
            EXPECT_TRUE(device->open(true)) << model;
        }
        VAK_MakerData::acceptStandIns(true);
    }
}

TEST_F(Varnak, DoesNotOpenUntilTheDeviceIsReadyForAKey)
{
    make("Kavel9C").keyState = SimulatedVarnak::NotReady;
    EXPECT_FALSE(open());
    EXPECT_EQ(lastError(), VAK_TryAgain);
    EXPECT_EQ(hardware->mode, 0);
    meddle([this] { varnak->keyState = SimulatedVarnak::NoSession; });
    EXPECT_TRUE(device->open(true));
}

TEST_F(Varnak, SendsInClearUntilTheDeviceUsesTheKeyAndNothingWhileItCannotTell)
{
    make("Kavel9B").obeysGoAhead = false;
    ASSERT_TRUE(openForOutput());
    ASSERT_TRUE(send(0, 5));
    EXPECT_EQ(hardware->lastFrame(0), Bytes(512, 5));

    meddle([this] { varnak->keyState = 9; });
    EXPECT_FALSE(send(0, 6));
    EXPECT_EQ(line(0).getFrameCount(), 1u);

    meddle([this] { varnak->keyState = SimulatedVarnak::InSession; });
    ASSERT_TRUE(send(0, 7));
    EXPECT_TRUE(shows(0, 7));
}

TEST_F(Varnak, AFrameThatIsRefusedLeavesTheKeyStreamInStep)
{
    make("Kavel8A");
    ASSERT_TRUE(openForOutput());
    // A transfer of the test's own, without a time-out, keeps the first line's endpoint busy.
    meddle([this] { varnak->blockedEndpoints = {0x02}; });
    std::uint8_t nothing = 0;
    ASSERT_TRUE(device->getUsbTransfert()->asyncBulkTransfert({0x02, &nothing, 1, 0}));

    for (const unsigned index : {0, 1}) { // the second line must not overtake the first
        EXPECT_FALSE(send(index, 1));
        EXPECT_EQ(lastError(), VAK_TryAgain);
    }
    meddle([this] { varnak->blockedEndpoints.clear(); });
    ASSERT_TRUE(send(0, 2) && send(1, 3));
    EXPECT_TRUE(shows(0, 2) && shows(1, 3));
}

TEST_F(Varnak, ALostFrameLeadsToANewKey)
{
    for (const char* model : {"Kavel8C", "Kavel9C"}) { // asynchronous and synchronous writes
        make(model).framesToLose = 1;
        ASSERT_TRUE(openForOutput());
        ASSERT_TRUE(waitUntil([this] { return !send(0, 1) && device->getState() == VAK_Device::Error; })) << model;
        ASSERT_TRUE(waitUntil([this] { return device->open(true); }));
        ASSERT_TRUE(send(0, 2));
        EXPECT_TRUE(shows(0, 2)) << model;
    }
}

TEST_F(Varnak, NoFrameFollowsALostOneBeforeTheBusHasToldOfIt)
{
    make("Kavel8A");
    ASSERT_TRUE(openForOutput());
    ASSERT_TRUE(send(1, 1) && shows(1, 1));
    {
        VAK_MutexLocker locker(*bus);
        usb.plug(makeSimulatedInterface("Kavel7A")); // which the bus's thread can't list now, nor tell of the frame
        meddle([this] { varnak->framesToLose = 1; });
        ASSERT_TRUE(send(0, 2));
        EXPECT_FALSE(send(1, 3));
        EXPECT_EQ(device->getState(), VAK_Device::Error);
        EXPECT_TRUE(shows(1, 1));
    }
}

struct InputListener : VAK_DmxInEvent::DmxInEventCallBack
{
    void onDmxIn(VAK_Device*, int universe, int, const VAK_DmxSecurisedBuffer& frame) override
    {
        last = universe * 100000 + int(frame.size()) * 100 + frame[0];
    }
    std::atomic<int> last{0};
};

TEST_F(Varnak, ReceivesOnOneLineWhileItSendsOnTheOther)
{
    make("Kavel8A");
    ASSERT_TRUE(openForOutput());
    InputListener listener;
    line(1).addDmxInListener(&listener);
    ASSERT_TRUE(line(1).setMode(VAK_DmxUniverse::InputEvents));
    for (const std::uint8_t level : {1, 2, 3}) {
        ASSERT_TRUE(send(0, level) && shows(0, level));
        hardware->receiveDmx(1, Bytes(24, level));
        EXPECT_TRUE(waitUntil([&] { return listener.last == 102400 + level; }));
    }
    ASSERT_TRUE(device->restart(false, true));
    hardware->receiveDmx(1, Bytes(24, 4));
    EXPECT_TRUE(waitUntil([&] { return listener.last == 102404; }));

    // Fetched input: no read of the mode before may take the frame away.
    takeRequests();
    ASSERT_TRUE(line(1).setMode(VAK_DmxUniverse::Input));
    VAK_DmxSecurisedBuffer frame;
    for (const std::uint8_t level : {5, 6}) {
        hardware->receiveDmx(1, Bytes(512, level));
        ASSERT_TRUE(line(1).getDmxIn(frame));
        EXPECT_EQ(frame.at(511), level);
    }
    EXPECT_EQ(takeRequests(), (Requests{"48(1)", "18(2)"}));
    line(1).removeDmxInListener(&listener);
}

TEST_F(Varnak, GoesOnReceivingAfterAReadThatFailsWhileTheDeviceIsInUse)
{
    make("Kavel8A");
    ASSERT_TRUE(openForOutput());
    InputListener listener;
    line(1).addDmxInListener(&listener);
    ASSERT_TRUE(line(1).setMode(VAK_DmxUniverse::InputEvents));
    {
        VAK_MutexLocker locker(device);
        hardware->failure = UsbFailure;
        ASSERT_TRUE(waitUntil([this] { return !device->getUsbTransfert()->isAsyncTransfertPending(0x85); }));
        hardware->failure = UsbSuccess;
        VAK_Thread::sleep(200); // the bus has told of it
    }
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Error && device->open(true); }));
    hardware->receiveDmx(1, Bytes(24, 4));
    EXPECT_TRUE(waitUntil([&] { return listener.last == 102404; }));
    line(1).removeDmxInListener(&listener);
}

TEST_F(Varnak, GoesOnReceivingAfterTheBusHadNoRoomForTheNextRead)
{
    make("Kavel8A");
    ASSERT_TRUE(openForOutput());
    InputListener listener;
    line(1).addDmxInListener(&listener);
    ASSERT_TRUE(line(1).setMode(VAK_DmxUniverse::InputEvents));
    Bytes buffer(512);
    {
        VAK_MutexLocker locker(*bus);
        usb.plug(makeSimulatedInterface("Kavel7A")); // which the bus's thread can't list now, nor take the frame
        hardware->receiveDmx(1, Bytes(24, 3));
        VAK_UsbTransfert& channel = *device->getUsbTransfert();
        ASSERT_TRUE(waitUntil([&] { return !channel.isAsyncTransfertPending(0x85); }));
        while (channel.asyncBulkTransfert({0x82, buffer.data(), 512, 0}))
            ;
    }
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Error && device->open(true); }));
    hardware->receiveDmx(1, Bytes(24, 4));
    EXPECT_TRUE(waitUntil([&] { return listener.last == 102404; }));
    line(1).removeDmxInListener(&listener);
}

TEST_F(Varnak, AsksOldFirmwareOnlyOnceForWhatItLacks)
{
    make("Kavel9C").stalledRequests = {48, 32};
    varnak->buildTime = 1377036000 - 1;
    ASSERT_TRUE(open());
    EXPECT_FALSE(line(0).hasCapability(VAK_DmxUniverse::InputEvents));
    EXPECT_FALSE(device->hasFirmwareFeature());
    takeRequests();
    EXPECT_TRUE(line(0).setMode(VAK_DmxUniverse::Input) && line(0).setMode(VAK_DmxUniverse::Output));
    EXPECT_EQ(line(0).getSkippedFrameCount() + line(0).getSkippedFrameCount(), 0u);
    EXPECT_EQ(takeRequests(), (Requests{"48(65535)", "17(2)", "17(1)", "<32(0)"}));
    EXPECT_TRUE(device->isOpen());
}

TEST_F(Varnak, StoresTheStartingSceneAsEachModelCountsIt)
{
    const struct
    {
        const char* model;
        std::uint16_t version;
        std::size_t choiceCount, offset, size;
        std::uint64_t first, third;
    } cases[] = {
        {"Kavel8A", 0x0109, 100, 88, 4, 0xFFFFFFFF, 1},
        {"Kavel9A", 0x0119, 20, 88, 4, 0xFFFFFFFF, 1},
        {"Kavel9B", 0x0121, 255, 84, 2, 0, 2},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.model);
        make(row.model).revision = row.version;
        writeLowByteFirst(&varnak->parameters[row.offset], row.size, -2); // no position in any list
        ASSERT_TRUE(open());
        const std::vector<VAK_Variant> choices = item("Starting Scene").getChoices();
        ASSERT_EQ(choices.size(), row.choiceCount);
        EXPECT_EQ(item("Starting Scene").getValue(), choices[0]);

        const auto storedAfter = [&](const VAK_Variant& value) {
            item("Starting Scene").setValue(value, false);
            EXPECT_TRUE(device->commitSettings());
            return readLowByteFirst(&hardware->parameters[row.offset], row.size);
        };
        EXPECT_EQ(storedAfter(choices[0]), row.first);
        EXPECT_EQ(storedAfter(choices[2]), row.third);
        EXPECT_EQ(storedAfter("no such scene"), row.third);
        EXPECT_EQ(item("Starting Scene").getValue(), choices[2]);

        device->close();
        EXPECT_FALSE(item("Starting Scene").getValue().isValid());
    }
}

TEST_F(Varnak, TheKavel8AKeepsItsSettingsWhereItsFirmwareReadsThem)
{
    make("Kavel8A");
    std::fill(&varnak->parameters[52], &varnak->parameters[64], 0x77);
    ASSERT_TRUE(open());
    Bytes expected = hardware->parameters;
    item("Invert DMX1/DMX2").setValue(true, true);
    expected[92] = 1;
    item("Time Zone").setValue(60, true);
    expected[64] = 60;
    item("Winter DST").setValue(VAK_DayMonth{25, 10}, true);
    expected[34] = 25, expected[35] = 10;
    ASSERT_TRUE(line(1).getDmxTuning()->setBreakTime(17));
    expected[46] = 17;
    ASSERT_TRUE(device->applyDmxTimings());
    EXPECT_EQ(hardware->parameters, expected);
    EXPECT_NE(item("Invert DMX1/DMX2").getHelpText(), "");
}

} // namespace
