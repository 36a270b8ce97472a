#include "tests/KorDevices/EveryUsbModel.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "tests/KorDevices/SmallShow.h"

#include <algorithm>

void EveryUsbModel::startOutputs()
{
    for (unsigned index = 0; index < GetParam().outputCount; ++index)
        EXPECT_TRUE(device->getUniverse(index)->setMode(VAK_DmxUniverse::Output)) << index;
}

testing::AssertionResult EveryUsbModel::playFrame()
{
    ++frameNumber;
    for (unsigned index = 0; index < GetParam().outputCount; ++index) {
        std::vector<std::uint8_t> levels(512);
        for (std::size_t slot = 0; slot < levels.size(); ++slot)
            levels[slot] = static_cast<std::uint8_t>(slot % 253 + 7 * frameNumber + 50 * index);
        VAK_DmxSecurisedBuffer frame(512);
        frame.setValues(levels.data(), levels.size());
        levels.resize(GetParam().channelCount);

        const bool arrived = waitUntil([&] {
            const int state = device->getState();
            if (state == VAK_Device::Disconnected || state == VAK_Device::Error) device->open(true);
            device->getUniverse(index)->sendDmx(frame);
            const std::vector<std::uint8_t> read = hardware->levels(index);
            return read.size() >= levels.size() && std::equal(levels.begin(), levels.end(), read.begin());
        });
        if (!arrived) return testing::AssertionFailure() << "universe " << index << ", error " << lastError();
    }
    return testing::AssertionSuccess();
}

namespace {

using Case = UsbModelCase;

TEST_P(EveryUsbModel, TellsWhatItIs)
{
    EXPECT_EQ(device->getUniqueId(), GetParam().uniqueId);
    std::set<int> expected = GetParam().interfaces;
    expected.insert({VAK_UsbInterfaceId, VAK_DmxIoInterfaceId, VAK_FirmwareManagementInterfaceId});
    std::set<int> offered;
    for (int id = 0; id < 20; ++id)
        if (device->hasInterface(id) && device->getInterface(id)) offered.insert(id);
    EXPECT_EQ(offered, expected);
    EXPECT_EQ(device->getUniverse(device->getUniverseCount()), nullptr);

    device->close();
    EXPECT_FALSE(device->hasInterface(VAK_DmxIoInterfaceId));
    EXPECT_TRUE(device->hasInterface(VAK_UsbInterfaceId));
}

TEST_P(EveryUsbModel, PlaysTenFrames)
{
    startOutputs();
    for (int frame = 0; frame < 10; ++frame)
        ASSERT_TRUE(playFrame()) << frame;
}

TEST_P(EveryUsbModel, PlaysOnWhenItIsPluggedInAgain)
{
    startOutputs();
    ASSERT_TRUE(playFrame());
    usb.unplug(hardware);
    ASSERT_TRUE(waitUntil([this] {
        device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512));
        return !device->isOpen();
    }));
    usb.plug(hardware);
    EXPECT_TRUE(playFrame());
}

TEST_P(EveryUsbModel, LookingAtSettingsChangesNothing)
{
    const Case::Commit commit = GetParam().commit;
    const std::vector<std::uint8_t> block = hardware->parameters;
    EXPECT_EQ(device->getSettingItemCount(), GetParam().settingCount);
    for (std::size_t index = 0; index < device->getSettingItemCount(); ++index) {
        const VAK_SettingItem& setting = *device->getSettingItem(index);
        // The Kavel7C has no field for its address, the Mokki no scene to choose from.
        const bool hasNoValue = setting.getName() == "Mac" || (setting.hasChoices() && setting.getChoices().empty());
        EXPECT_TRUE(setting.getValue().isValid() || hasNoValue) << setting.getName();
    }
    takeRequests();

    EXPECT_EQ(device->commitSettings(), commit != Case::NoSettings);
    const std::vector<std::string> requests = takeRequests();
    EXPECT_EQ(std::count(requests.begin(), requests.end(), "2(0)") > 0,
              commit == Case::AlwaysWithRestart || commit == Case::AlwaysWithoutRestart);
    EXPECT_EQ(hardware->restarts > 0, commit == Case::AlwaysWithRestart || commit == Case::ChangesAndAlwaysRestart);
    EXPECT_EQ(hardware->parameters, block);
    EXPECT_TRUE(hardware->files.empty());
}

TEST_P(EveryUsbModel, StoresANewNameAndNothingElse)
{
    const Case::Commit commit = GetParam().commit;
    if (commit == Case::NoSettings) return;
    hardware->parameters[8] = 0x42; // the device word
    ASSERT_TRUE(device->reloadSettings());
    std::vector<std::uint8_t> expected = hardware->parameters;
    std::copy_n("HALL", 5, &expected[SimulatedInterface::kNameOffset]);
    startOutputs();

    device->setNameParameter("HALL");
    device->clearParametersRead();
    ASSERT_TRUE(device->updateParameters(true)); // must not undo the edit
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(hardware->parameters, expected);
    EXPECT_EQ(hardware->restarts > 0, commit != Case::ChangesWithoutRestart && commit != Case::AlwaysWithoutRestart);
    ASSERT_TRUE(device->reloadSettings());
    EXPECT_EQ(device->getNameParameter(), "HALL");
    EXPECT_TRUE(playFrame());
}

TEST_P(EveryUsbModel, KeepsAShowAndPlaysOn)
{
    if (!device->hasInterface(VAK_ComputedStandAloneInterfaceId)) return;
    auto& memory = *device->findInterface<VAK_DmxComputedStandAloneInterface>();
    const std::unique_ptr<VAK_CsaShow> show = makeSmallShow(2);
    startOutputs();

    if (memory.getShowFormatVersion() == StandAloneLimits::SampledFiles) {
        const VAK_ByteArray document(1000, 0x42);
        ASSERT_TRUE(memory.writeShowWithEntry(*show, "show.kwm", document, "Show1")) << lastError();
        VAK_ByteArray read;
        ASSERT_TRUE(memory.readShowFile("show.kwm", read, "Show1"));
        EXPECT_EQ(read, document);
    } else {
        ASSERT_TRUE(memory.writeShow(*show, "Show1", true)) << lastError();
        VAK_CsaShow read(0, 0);
        ASSERT_TRUE(memory.readShow(read));
        ASSERT_EQ(read.sceneCount(), 2u);
        EXPECT_EQ(read.scene(2)->step(0)->valueAt(0), 2);
        EXPECT_FALSE(memory.writeShow(VAK_ByteArray(memory.readMemorySize() + 1)));
        EXPECT_EQ(lastError(), VAK_ShowTooBig);
    }
    EXPECT_TRUE(playFrame());
    device->close();
    EXPECT_EQ(hardware->mode, VAK_KorUsbDevice::StandAlone);
}

TEST_P(EveryUsbModel, TakesNewFirmwareAndPlaysOn)
{
    const std::uint32_t size = GetParam().firmwareSize;
    startOutputs();
    EXPECT_EQ(device->isFirmwareUpdateSupported(), size != 0);
    ASSERT_EQ(device->updateFirmware(VAK_FirmwareChannel::Stable), size != 0) << lastError();

    const std::uint8_t* image = device->getFirmwareImage(VAK_FirmwareChannel::Stable);
    std::vector<std::uint8_t> expected(image, image + size);
    expected.resize((size + 255) / 256 * 256);
    EXPECT_TRUE(hardware->flashContent() == expected);
    EXPECT_TRUE(device->isOpen());
    EXPECT_TRUE(playFrame());
}

TEST_P(EveryUsbModel, RefusesASerialNumberThatTheModelNeverHad)
{
    if (device->getSerialNumberMin() == 0) return;
    SimulatedModel forged = *findSimulatedModel(GetParam().model);
    forged.serialNumber = device->getSerialNumberMin() - 1;
    removeBus();
    usb.unplug(hardware);
    usb.plug(forged.make ? forged.make(forged) : std::make_shared<SimulatedInterface>(forged));
    bus = std::make_unique<VAK_WinUsbBus>(usb);

    const auto found =
        bus->factoryUsbDevice(bus->findUsbTransfert(SimulatedInterface::kVendorId, forged.productId, {}, 600000));
    unsigned reason = 0;
    EXPECT_FALSE(VAK_KorBus::probeDevice(found.get(), reason, VAK_KeptFirmware::all()));
    EXPECT_EQ(lastError(), VAK_InvalidSerialNumber);
    EXPECT_EQ(reason, 2u);
}

} // namespace
