#include "devices/dmx/VAK_DmxTuningTobrin.h"
#include "devices/dmx/VAK_DmxTuningV1.h"

#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_Error.h"
#include "tests/devices/kor/SimulatedKorDevice.h"

#include <gtest/gtest.h>

namespace {

// Keeps the values that the vendor request sets, by its index.
class Device : public VAK_UsbRequests
{
public:
    bool checkTransferReady(bool) override { return ready; }
    bool readControlTransfert(const VAK_UsbControlRequest& request) override
    {
        EXPECT_EQ(request.request, 32);
        if (values.count(request.index) == 0) return false;
        auto* bytes = static_cast<std::uint8_t*>(request.data);
        bytes[0] = values[request.index] & 0xFF;
        bytes[1] = values[request.index] >> 8;
        return true;
    }
    bool writeControlTransfert(const VAK_UsbControlRequest& request) override
    {
        EXPECT_EQ(request.request, 32);
        values[request.index] = request.value;
        writtenLength = request.length;
        return true;
    }
    void handleUsbError(std::int32_t error) override { handledError = error; }
    bool readControlData(std::uint8_t, std::uint16_t, std::uint32_t, void*) override { return false; }
    bool writeControlData(std::uint8_t, std::uint16_t, const void*, std::uint32_t, std::uint32_t) override
    {
        return false;
    }
    bool onKeyExchanged() override { return false; }

    bool ready = true;
    std::map<std::uint16_t, std::uint16_t> values;
    std::uint32_t writtenLength = 99;
    std::int32_t handledError = 0;
};

using Values = std::map<std::uint16_t, std::uint16_t>;

TEST(VAK_DmxTuning, PresetsBecomeTheUnitsOfEachFamily)
{
    Device first;
    VAK_DmxTuningTobrin tobrin(&first, 2, 512, 12);
    ASSERT_TRUE(tobrin.applyPreset(1));
    EXPECT_EQ(first.values, (Values{{0x200, 1}, {0x201, 2112}, {0x202, 144}, {0x203, 48}}));
    EXPECT_EQ(first.writtenLength, 1u);
    EXPECT_NEAR(tobrin.getFrameRate(), 38.74, 0.005);

    Device second;
    VAK_DmxTuningV1 v1(&second, 0, 512);
    ASSERT_TRUE(v1.applyPreset(1));
    EXPECT_EQ(second.values, (Values{{0, 100}, {1, 18}, {2, 2}, {3, 1}}));
    EXPECT_EQ(second.writtenLength, 0u);
    ASSERT_TRUE(v1.applyPreset(2));
    EXPECT_EQ(second.values[3], 3);
}

TEST(VAK_DmxTuning, FailuresAreTold)
{
    Device device;
    VAK_DmxTuningTobrin tuning(&device, 0, 512, 12);
    EXPECT_EQ(tuning.getFrameRate(), 0);
    EXPECT_EQ(device.handledError, -1);
    EXPECT_FALSE(tuning.applyPreset(3));
    EXPECT_EQ(lastError(), VAK_OutOfBounds);
    EXPECT_TRUE(tuning.getPresetName(3).empty());
    device.ready = false;
    EXPECT_FALSE(tuning.applyPreset(0));
    EXPECT_TRUE(device.values.empty());
}

class TunedUniverse : public VAK_DmxUniverse
{
public:
    explicit TunedUniverse(Device& device) : VAK_Object("TunedUniverse"), tuning(&device, 0, 512, 12) {}
    bool sendDmx(const VAK_DmxSecurisedBuffer&) override { return true; }
    unsigned getSize() override { return 512; }
    bool setMode(int) override { return true; }
    int getKindCode() override { return 1; }
    bool hasDmxTuning() override { return true; }
    VAK_DmxTuning* getDmxTuning() override { return &tuning; }

private:
    VAK_DmxTuningTobrin tuning;
};

TEST(VAK_KorDmxDevice, KeepsTheTimingOfItsUniverses)
{
    SimulatedKorDevice interface;
    ASSERT_TRUE(interface.open(true));
    EXPECT_FALSE(interface.applyDmxTimings());
    EXPECT_EQ(lastError(), VAK_NotSupported);

    Device device;
    device.values = {{0, 1}, {1, 2}, {2, 3}, {3, 4}};
    interface.universesToCreate.push_back(std::make_unique<TunedUniverse>(device));
    interface.universeCount = 1;
    ASSERT_TRUE(interface.applyDmxTimings());
    ASSERT_EQ(interface.timings.size(), 1u);
    EXPECT_EQ(interface.timings[0].frameSpacing, 1);
    EXPECT_EQ(interface.timings[0].breakTime, 2);
    EXPECT_EQ(interface.timings[0].markAfterBreak, 3);
    EXPECT_EQ(interface.timings[0].interSlotTime, 4);
    EXPECT_EQ(interface.writes, 1);
}

} // namespace
