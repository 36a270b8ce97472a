#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"

#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <mutex>
#include <thread>

using testing::ElementsAre;

namespace {

constexpr std::uint16_t kProduct = 0x0411;
constexpr std::uint8_t kOut = 0x02;
constexpr std::uint8_t kIn = 0x82;

// What a channel tells of its asynchronous transfers.
class Completions : public VAK_UsbTransfert::AsynchonousTransfertCallBack
{
public:
    struct Completion
    {
        std::uint8_t endpoint;
        std::int32_t status;
        std::uint32_t count;
        bool operator==(const Completion& other) const
        {
            return endpoint == other.endpoint && status == other.status && count == other.count;
        }
    };

    bool onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count) override
    {
        VAK_MutexLocker locker(mutex);
        completions.push_back({endpoint, status, count});
        changed.wakeAll();
        return false;
    }

    std::vector<Completion> waitFor(std::size_t number)
    {
        VAK_MutexLocker locker(mutex);
        while (completions.size() < number && changed.wait(&mutex, 5000)) {
        }
        return completions;
    }

private:
    VAK_Mutex mutex;
    VAK_WaitCondition changed;
    std::vector<Completion> completions;
};

class UsbTransfertTest : public testing::Test
{
protected:
    UsbTransfertTest()
    {
        usb.plug(hardware);
        transfert = bus.findUsbTransfert(SimulatedInterface::kVendorId, kProduct, {}, 1000);
        EXPECT_TRUE(transfert->open());
        transfert->addAsynchonousTransfertCallBack(&completions);
    }
    ~UsbTransfertTest() override { transfert->removeAsynchonousTransfertCallBack(&completions); }

    bool readClock(std::uint32_t timeout = 1000)
    {
        return transfert->readControlTransfert({SimulatedInterface::Clock, 0, 0, bytes, 8, &moved, timeout});
    }

    SimulatedUsb usb;
    std::shared_ptr<SimulatedInterface> hardware = std::make_shared<SimulatedInterface>(kProduct, 0x12AB);
    VAK_WinUsbBus bus{usb};
    Completions completions;
    std::shared_ptr<VAK_UsbTransfert> transfert;
    std::uint8_t bytes[576] = {};
    std::uint32_t moved = 99;
};

} // namespace

TEST(VAK_UsbTransfert, ComparesSerialNumbers)
{
    const struct
    {
        const char* one;
        const char* other;
        bool same;
    } cases[] = {
        {"000000012AB", "000000012AB", true},
        {"A7", "00A7", true},
        {"a7", "A7", true},
        {"XYZ", "XYZ", true},
        {"0", "0", true},
        {"00", "0", false},
        {"XYZ", "0", false},
        {"A7", "A8", false},
    };
    for (const auto& test : cases)
        EXPECT_EQ(VAK_UsbTransfert::isSameSerialNumber(test.one, test.other), test.same) << test.one << test.other;
}

TEST_F(UsbTransfertTest, TellsWhatTheDescriptorSays)
{
    EXPECT_EQ(transfert->getSerialNumber(), 0x12ABu);
    EXPECT_EQ(transfert->getRevision(), 0x0120);
    EXPECT_EQ(transfert->getPath(), "USB#VID_6244&PID_0411#1-1");
    EXPECT_EQ(transfert->getUsbDescriptorProductName(), "DMX Interface");
    {
        std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        hardware->serialNumber = std::string("XYZ\0no", 6);
    }
    bool ok = true;
    EXPECT_EQ(transfert->getSerialNumber(&ok), UINT32_MAX);
    EXPECT_FALSE(ok);
    EXPECT_EQ(transfert->getUsbDescriptorSerialNumber(), "XYZ");
    transfert->close();
    EXPECT_EQ(transfert->getUsbDescriptorSerialNumber(), "");
    EXPECT_EQ(lastError(), VAK_InternalUsbError);
}

TEST_F(UsbTransfertTest, FailuresEndInTheCodesThatDevicesActOn)
{
    EXPECT_TRUE(readClock());
    EXPECT_EQ(moved, 8u);

    // Devices take only a refusal for "not supported" or "no such file".
    for (const auto& [failure, error] : {std::pair{UsbStalled, VAK_UsbPipeError}, {UsbFailure, VAK_InternalUsbError}}) {
        hardware->failure = failure;
        EXPECT_FALSE(readClock());
        EXPECT_EQ(lastError(), error);
        EXPECT_EQ(moved, 0u);
    }
    hardware->failure = UsbSuccess;

    hardware->hangs = true;
    EXPECT_FALSE(readClock(20));
    EXPECT_EQ(lastError(), VAK_TimeOut);
    hardware->hangs = false;

    usb.unplug(hardware);
    EXPECT_FALSE(readClock());
    EXPECT_EQ(lastError(), VAK_DeviceDisconnected);
    EXPECT_FALSE(transfert->bulkTransfert({kOut, bytes, sizeof bytes}));
    EXPECT_EQ(lastError(), VAK_DeviceDisconnected);
}

TEST_F(UsbTransfertTest, WaitsForHardwareThatIsHeldElsewhere)
{
    std::unique_ptr<UsbConnection> other;
    transfert->close();
    ASSERT_EQ(usb.open(transfert->getPath(), other), UsbSuccess);
    const VAK_ElapsedTimer timer;
    EXPECT_FALSE(transfert->open());
    EXPECT_EQ(lastError(), VAK_PermissionDenied);
    EXPECT_GE(timer.elapsedMilliseconds(), 400u);

    std::thread release([&] {
        VAK_Thread::sleep(150);
        other.reset();
    });
    EXPECT_TRUE(transfert->open());
    release.join();
}

TEST_F(UsbTransfertTest, WrittenBytesAreItsOwn)
{
    hardware->hangs = true;
    bytes[10] = 127;
    ASSERT_TRUE(transfert->asyncBulkTransfert({kOut, bytes, sizeof bytes}));
    bytes[10] = 0;
    EXPECT_TRUE(transfert->isAsyncTransfertPending(kOut));
    EXPECT_FALSE(transfert->isAsyncTransfertPending(kIn));
    EXPECT_FALSE(transfert->waitAsyncTransfert(kOut, 10));
    hardware->hangs = false;
    EXPECT_TRUE(transfert->waitAsyncTransfert(kOut, 5000));
    EXPECT_EQ(hardware->lastFrame(0)[10], 127);
    EXPECT_THAT(completions.waitFor(1), ElementsAre(Completions::Completion{kOut, VAK_NoError, 576}));
}

TEST_F(UsbTransfertTest, TenTransfersAtATime)
{
    std::uint8_t inputs[11][512] = {};
    for (int i = 0; i < 10; ++i)
        ASSERT_TRUE(transfert->asyncBulkTransfert({kIn, inputs[i], 512, 0}));
    EXPECT_FALSE(transfert->asyncBulkTransfert({kIn, inputs[10], 512, 0}));
    EXPECT_EQ(lastError(), VAK_InternalError);
    // An output doesn't wait for inputs.
    EXPECT_TRUE(transfert->waitAsyncTransfert(kOut, 0));

    for (std::size_t i = 1; i <= 10; ++i) {
        hardware->receiveDmx(0, std::vector<std::uint8_t>(512, i));
        EXPECT_EQ(completions.waitFor(i).size(), i);
    }
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(inputs[i][511], i + 1);
    EXPECT_TRUE(transfert->asyncBulkTransfert({kIn, inputs[10], 512, 0}));
    EXPECT_TRUE(transfert->abortTransfert(kIn));
    EXPECT_EQ(completions.waitFor(11).back(), (Completions::Completion{kIn, VAK_UsbTransferCancelled, 0}));
}

TEST_F(UsbTransfertTest, ClosedChannelLeavesMemoryAlone)
{
    auto input = std::make_unique<std::uint8_t[]>(512);
    ASSERT_TRUE(transfert->asyncBulkTransfert({kIn, input.get(), 512, 0}));
    transfert->close();
    input.reset();
    hardware->receiveDmx(0, std::vector<std::uint8_t>(512, 1));
    EXPECT_FALSE(transfert->isAsyncTransfertPending(kIn));
    EXPECT_FALSE(transfert->asyncBulkTransfert({kOut, bytes, sizeof bytes}));
    ASSERT_TRUE(transfert->open());
    ASSERT_TRUE(transfert->asyncBulkTransfert({kOut, bytes, sizeof bytes}));
    EXPECT_EQ(completions.waitFor(1).size(), 1u);
}

TEST(VAK_WinUsbBus, GoesWithTransfersThatNeverEnd)
{
    SimulatedUsb usb;
    auto hardware = std::make_shared<SimulatedInterface>(kProduct);
    usb.plug(hardware);
    std::uint8_t input[512];
    {
        VAK_WinUsbBus bus(usb);
        const auto transfert = bus.findUsbTransfert(SimulatedInterface::kVendorId, kProduct, {}, 0);
        ASSERT_TRUE(transfert->open());
        ASSERT_TRUE(transfert->asyncBulkTransfert({kIn, input, sizeof input, 0}));
    }
    EXPECT_EQ(usb.openCount(), 0);
}
