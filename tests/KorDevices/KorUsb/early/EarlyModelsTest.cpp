/*
 * Runs the shared USB model tests for five Kavel5 and Kavel6 models and adds tests for receiving,
 * reopening, ports, show memory and frame pacing. Most tests plug in a simulated interface by
 * name, act through the device and then look at what reached the simulator. A Kavel5 receives on a
 * thread of its own, which shares the device and its lock with the test, so results of receiving
 * are waited for instead of being read at once. EarlyPacing stands apart because it needs a clock
 * that does not move.
 */
#include "tests/KorDevices/EveryUsbModel.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "runtime/threads/VAK_Thread.h"
#include "simulators/SimulatedKavel5.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace {

using Bytes = std::vector<std::uint8_t>;

const UsbModelCase kModels[] = {
    {"Kavel5A", "KOR:KAVEL5A:293738123", {4, 5}, 1, 512, 0, UsbModelCase::NoSettings, 0},
    {"Kavel5C", "KOR:KAVEL5C:562173000", {4}, 1, 512, 0, UsbModelCase::NoSettings, 0},
    {"Kavel5D", "KOR:KAVEL6D:61901500", {}, 1, 512, 0, UsbModelCase::NoSettings, 0},
    {"Kavel6A", "KOR:KAVEL6A:60817123", {5}, 1, 128, 0, UsbModelCase::NoSettings, 0},
    {"Kavel6C", "KOR:KAVEL6C:61820123", {}, 1, 128, 0, UsbModelCase::NoSettings, 0},
};
INSTANTIATE_TEST_SUITE_P(Early, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

class EarlyModels : public UsbBench
{
protected:
    VAK_DmxUniverse& input() { return *device->getUniverse(1); }
    VAK_DmxComputedStandAloneInterface& memory()
    {
        return *device->findInterface<VAK_DmxComputedStandAloneInterface>();
    }

    // Waits until a frame with this level has come through. An older frame with the same level
    // would pass as well, so calls that follow each other need different levels.
    bool receives(std::uint8_t level)
    {
        hardware->receiveDmx(1, Bytes(24, level));
        VAK_DmxSecurisedBuffer frame;
        return waitUntil([&] { return input().getDmxIn(frame) && frame.size() == 24 && frame.at(23) == level; });
    }
};

TEST_F(EarlyModels, AKavel5ClosesAtOnceWhileItReceives)
{
    ASSERT_TRUE(plugAndOpen("Kavel5C"));
    ASSERT_TRUE(input().setMode(VAK_DmxUniverse::Input));
    std::vector<std::chrono::nanoseconds> times;
    for (int round = 1; round <= 100; ++round) {
        ASSERT_TRUE(receives(round));
        const auto start = std::chrono::steady_clock::now();
        {
            VAK_MutexLocker locker(device);
            // On odd rounds the receiving thread gets time to block on the lock held here, on even
            // rounds it may be anywhere. If close() waited for that thread while the lock is held,
            // neither could go on.
            if (round % 2) VAK_Thread::sleep(50); // until the thread wants the lock
            device->close();
        }
        times.push_back(std::chrono::steady_clock::now() - start);
        ASSERT_TRUE(device->open(true));
    }
    // A busy machine can hold up some.
    std::sort(times.begin(), times.end());
    // Element 50 of the 100 sorted times is the 51st smallest, so up to 49 slow rounds are
    // forgiven. Fifty are not, so the test still fails if closing is slow on all the odd rounds.
    EXPECT_LT(times[times.size() / 2], std::chrono::milliseconds(100));
}

TEST_F(EarlyModels, AKavel5GoesOnReceivingAfterARefusedModeAndAfterAFailure)
{
    ASSERT_TRUE(plugAndOpen("Kavel5D"));
    ASSERT_TRUE(input().setMode(VAK_DmxUniverse::Input));
    // Being refused must not disturb the mode in force: the line goes on receiving.
    EXPECT_FALSE(input().setMode(VAK_DmxUniverse::Output));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_TRUE(receives(1));

    hardware->failure = UsbFailure; // the thread meets it, and closes its own device
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Error; }));
    // Cleared only once the thread has run into the failure; cleared earlier, it might go
    // unnoticed.
    hardware->failure = UsbSuccess;
    // Opening is tried until it works. The input mode is not set again, so reopening has to bring
    // it back.
    ASSERT_TRUE(waitUntil([this] { return device->open(true); }));
    EXPECT_TRUE(receives(2));
}

TEST_F(EarlyModels, AreNotAskedForAParameterBlockWhenTheyAreReopened)
{
    for (const char* model : {"Kavel5C", "Kavel6C"}) {
        ASSERT_TRUE(plugAndOpen(model));
        device->handleUsbError(VAK_TimeOut);
        ASSERT_TRUE(device->open(true));
        const std::vector<std::string> requests = takeRequests();
        EXPECT_EQ(std::count(requests.begin(), requests.end(), "<2(0)"), 0) << model;
    }
}

TEST_F(EarlyModels, AKavel5ReportsPortsAndButtons)
{
    ASSERT_TRUE(plugAndOpen("Kavel5A"));
    // A cleared bit means active: 0xFE gives port value 1, and 0xFB means button 2 is pressed
    // while button 0 is not. The flags start with the opposite values, so the calls have to set
    // them.
    hardware->ports = {0xFE, 0xFB};
    auto& ports = *device->findInterface<VAK_IoPortInterface>();
    int active = 0;
    bool zone = false, next = true;
    ASSERT_TRUE(ports.getInputPorts(active) && ports.getButtonState(2, zone) && ports.getButtonState(0, next));
    EXPECT_TRUE(active == 1 && zone && !next);
}

TEST_F(EarlyModels, AKavel5AFindsItsMemorySizeAndNeverWritesBeyondIt)
{
    // The same 12929 bytes are out of reach on both chips: 65536 - 52607 and 131072 - 118143.
    for (const auto& [chip, usable] : {std::pair{0x10000, 52607u}, std::pair{0x20000, 118143u}}) {
        const auto kavel = std::static_pointer_cast<SimulatedKavel5>(makeSimulatedInterface("Kavel5A"));
        // The size has to be set before the device is opened on this memory.
        kavel->memory.resize(chip);
        ASSERT_TRUE(plugAndOpen(kavel));
        EXPECT_EQ(memory().readMemorySize(), usable);

        EXPECT_FALSE(memory().writeShow(Bytes(usable + 1)));
        EXPECT_EQ(lastError(), VAK_ShowTooBig);
        ASSERT_TRUE(memory().writeShow(Bytes(2500, 3)));
        // The list holds just the three requests of the good write, so the refused show must not
        // have sent any.
        EXPECT_EQ(takeRequests(), (std::vector<std::string>{"36(6464)", "36(6976)", "36(7488)"}));
        Bytes image, expected(2500, 3);
        // Reading gives back 4096 bytes, with zeros after the 2500 that were written.
        expected.resize(4096);
        ASSERT_TRUE(memory().readShow(image));
        EXPECT_EQ(image, expected);
    }
}

TEST_F(EarlyModels, AKavel6AIsAlwaysGivenItsWholeMemory)
{
    ASSERT_TRUE(plugAndOpen("Kavel6A"));
    EXPECT_FALSE(memory().writeShow(Bytes(3073)));
    EXPECT_EQ(lastError(), VAK_ShowTooBig);
    EXPECT_TRUE(hardware->takeTransfers().empty());

    Bytes expected(3000, 7);
    ASSERT_TRUE(memory().writeShow(expected));
    // A shorter show is filled up with zeros: 3000 bytes become 3072, the most that this model
    // takes.
    expected.resize(3072);
    EXPECT_EQ(hardware->showImage, expected);
}

TEST_F(EarlyModels, AKavel6APlaysOnAfterAWriteThatBrokeOff)
{
    using Fault = SimulatedUsbDevice::Fault;
    const Bytes show(3072, 7);
    for (const auto& [fault, written] : {std::pair{Fault::Stall, true}, {Fault::LostAnswer, false}}) {
        // The 3072 bytes make 48 packets of 64, so 1, 20 and 48 break off at the start, in the
        // middle and at the end of the data.
        for (const int packet : {0, 1, 20, 48}) { // the first prepares the memory
            ASSERT_TRUE(plugAndOpen("Kavel6A"));
            ASSERT_TRUE(device->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
            hardware->failOnce(packet, fault);
            // A stall is overcome within the write, which still succeeds. After a lost answer the
            // write reports failure, yet the whole show must be in place once live frames flow
            // again.
            EXPECT_EQ(memory().writeShow(show), written);
            EXPECT_TRUE(waitUntil([this] {
                if (device->getState() == VAK_Device::Error) device->open(true);
                // Sent again on each try, because a frame that comes too soon is dropped.
                device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512));
                return hardware->frameCount(0) > 0;
            })) << packet;
            EXPECT_EQ(hardware->showImage, show);
            EXPECT_FALSE(memory().isShowBroken());
        }
    }
}

// The library's clock stands still.
class EarlyPacing : public UsbBench
{
protected:
    EarlyPacing() : UsbBench(0) {}
};

TEST_F(EarlyPacing, AFrameThatComesTooSoonIsDroppedWithoutAFailure)
{
    ASSERT_TRUE(plugAndOpen("Kavel6C"));
    ASSERT_TRUE(device->getUniverse(0)->setMode(VAK_DmxUniverse::Output));
    // The call returns true although nothing is sent; only the last error tells a dropped frame
    // from one that went out.
    EXPECT_TRUE(device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512)));
    EXPECT_EQ(lastError(), VAK_TryAgain);
    EXPECT_EQ(hardware->frameCount(0), 0u);
}

} // namespace
