// What the models that keep their shows as files have in common, with the places and limits in which they differ.
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "devices/dmx/VAK_DmxTuning.h"
#include "runtime/VAK_ByteOrder.h"
#include "tests/KorDevices/UsbBench.h"

#include <algorithm>

namespace {

using Bytes = std::vector<std::uint8_t>;

struct Layout
{
    const char* model;
    // In the parameter block; 0 for what the model doesn't store.
    std::size_t summer, timeZone, latitude, longitude, ethernet, secondBreakTime;
    unsigned maxScenes;
    unsigned scenesPerPage;
    unsigned firstSceneOfSecondPage;
    int fileSetVersion;
};

const Layout kLayouts[] = {
    {"Kavel7A", 40, 48, 56, 64, 0, 82, 495, 99, 100, 1},  {"Kavel7B", 40, 48, 56, 64, 96, 82, 250, 50, 100, 1},
    {"Kavel7C", 32, 64, 72, 80, 92, 46, 350, 50, 51, 2},  {"Bront1A", 40, 58, 66, 74, 44, 0, 200, 8, 100, 1},
    {"Bront1A1K", 0, 0, 0, 0, 0, 0, 40, 8, 9, 0},         {"Bront1B", 40, 64, 72, 80, 44, 98, 200, 8, 100, 1},
    {"Bront3A", 32, 64, 72, 80, 104, 46, 500, 50, 51, 3},
};

class FileKeepingModel : public UsbBench, public testing::WithParamInterface<Layout>
{
protected:
    void SetUp() override { ASSERT_TRUE(plugAndOpen(GetParam().model)); }
};
INSTANTIATE_TEST_SUITE_P(Usb, FileKeepingModel, testing::ValuesIn(kLayouts),
                         [](const auto& info) { return info.param.model; });

TEST_P(FileKeepingModel, StoresClockAndNetworkInTheirPlaces)
{
    const Layout& layout = GetParam();
    Bytes expected = hardware->parameters;
    const auto set = [&](const char* name, const VAK_Variant& value, std::size_t offset, const Bytes& stored) {
        item(name).setValue(value, false);
        EXPECT_EQ(item(name).getValue(), value) << name;
        std::copy(stored.begin(), stored.end(), expected.begin() + offset);
    };
    if (layout.summer != 0) {
        set("Summer DST", VAK_DayMonth{8, 3}, layout.summer, {8, 3});
        set("Winter DST", VAK_DayMonth{1, 11}, layout.summer + 2, {1, 11});
        set("Time Zone", -5, layout.timeZone, {0xFB, 0xFF, 0xFF, 0xFF});
        set("Latitude", 1.0, layout.latitude + 6, {0xF0, 0x3F});
        set("Longitude", -2.0, layout.longitude + 7, {0xC0});
    }
    if (layout.ethernet != 0) {
        set("Enable Ethernet", true, layout.ethernet, {1});
        set("DHCP", true, layout.ethernet + 1, {1});
        set("Adress", 0xC0A8010Au, layout.ethernet + 2, {192, 168, 1, 10});
        set("Mask", 0xFFFFFF00u, layout.ethernet + 6, {255, 255, 255, 0});
        set("Gateway", 258u, layout.ethernet + 10, {0, 0, 1, 2});
    }
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->parameters, expected);
}

TEST_P(FileKeepingModel, KeepsTheTimingOfItsLines)
{
    const std::size_t offset = GetParam().secondBreakTime;
    ASSERT_EQ(device->getUniverse(0)->hasDmxTuning(), offset != 0);
    if (offset == 0) return;
    ASSERT_TRUE(device->getUniverse(1)->getDmxTuning()->setBreakTime(0x1234));
    ASSERT_TRUE(device->applyDmxTimings());
    EXPECT_EQ(readLowByteFirst(&hardware->parameters[offset], 2), 0x1234u);
}

TEST_P(FileKeepingModel, KnowsItsMemory)
{
    const Layout& layout = GetParam();
    auto& memory =
        dynamic_cast<VAK_DmxSampledStandAloneInterface&>(*device->getInterface(VAK_ComputedStandAloneInterfaceId));
    EXPECT_EQ(memory.getMaxScenes(), layout.maxScenes);
    EXPECT_EQ(memory.getFileSetVersion(), layout.fileSetVersion);
    EXPECT_EQ(memory.createSceneIndex()->sceneNumberAt(layout.scenesPerPage), layout.firstSceneOfSecondPage);
    EXPECT_EQ(memory.getMemorySize(), 64u << 20);

    // No card in the slot.
    std::fill_n(&hardware->parameters[hardware->model.storageSizeOffset], 4, 0);
    device->clearParametersRead();
    EXPECT_EQ(memory.getMemorySize(), 0u);
    EXPECT_EQ(lastError(), VAK_NoDeviceMemory);
}

using WrongDescriptorTest = UsbBench;

// Some hardware tells no serial number in its USB descriptor, or a wrong one.
TEST_F(WrongDescriptorTest, HardwareIsFoundAgain)
{
    const auto find = [this](std::uint32_t serialNumber) {
        const int type = bus->getDevice(0)->getProductType();
        return dynamic_cast<VAK_KorUsbDevice*>(bus->getDeviceById(VAK_KorDevice::makeUniqueId(type, serialNumber)));
    };
    for (const char* model : {"Kavel7A", "Kavel7B", "Bront1B", "Bront2A"}) {
        for (const char* text : {"", "000000000001"}) {
            SCOPED_TRACE(std::string(model) + " \"" + text + "\"");
            const auto neighbour = makeSimulatedInterface(model);
            ++neighbour->parameters[0];
            neighbour->serialNumber = text;
            usb.plug(neighbour);
            const auto faulty = makeSimulatedInterface(model);
            faulty->serialNumber = text;
            usb.plug(faulty);
            ASSERT_TRUE(plugAndOpen(faulty));
            const std::uint32_t number = faulty->model.serialNumber;
            device = find(number);
            VAK_KorUsbDevice* const other = find(number + 1);
            ASSERT_TRUE(device && device->open(true));
            ASSERT_TRUE(other && other->open(true));

            device->setNameParameter("HALL");
            EXPECT_TRUE(device->commitSettings());
            EXPECT_EQ(faulty->parameters[SimulatedInterface::kNameOffset], 'H');
            EXPECT_EQ(neighbour->parameters[SimulatedInterface::kNameOffset], 'S');

            device->handleUsbError(VAK_TimeOut);
            EXPECT_TRUE(waitUntil([this] { return device->open(true); })); // the bus may be looking at it just now

            // Both are pulled and plugged in the other way round, and opened before the bus has looked at them.
            usb.unplug(faulty);
            usb.unplug(neighbour);
            ASSERT_TRUE(waitUntil([&] {
                return device->getState() == VAK_Device::Disconnected && other->getState() == VAK_Device::Disconnected;
            }));
            usb.exchangeSockets(faulty, neighbour);
            {
                VAK_MutexLocker locker(*bus);
                usb.plug(faulty);
                usb.plug(neighbour);
                device->open(true);
                other->open(true);
            }
            EXPECT_TRUE(waitUntil([&] { return device->open(true) && other->open(true); }));
            EXPECT_EQ(device->getSerialNumber(), number);
            EXPECT_EQ(other->getSerialNumber(), number + 1);
            removeBus();
            usb.unplug(neighbour);
        }
    }
}

} // namespace
