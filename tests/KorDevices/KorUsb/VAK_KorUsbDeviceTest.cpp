#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"
#include "devices/kor/VAK_MakerData.h"
#include "tests/KorDevices/KavelBench.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr std::int32_t kBootloaderProductId = 0x0410;

// As much of a boot loader's device as an update and a restart need.
class Bootloader : public VAK_UsbDevice, public VAK_BootloaderInterface
{
public:
    // What the boot loaders made from now on tell; 0: they can't.
    static inline std::uint32_t toldSerialNumber = 0;

    explicit Bootloader(std::shared_ptr<VAK_UsbTransfert> transfert)
        : VAK_Object("Bootloader"), transfert(std::move(transfert))
    {
    }

    void close(int newState = Closed) override
    {
        if (transfert) transfert->close();
        VAK_UsbDevice::close(newState);
    }
    VAK_Interface* getInterface(int id) override { return id == VAK_BootloaderInterfaceId ? this : nullptr; }
    int getProductType() override { return 0; }
    std::string getUniqueId() override { return {}; }
    int getBusType() override { return VAK_UsbBus; }
    void setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> newTransfert) override
    {
        transfert = std::move(newTransfert);
    }
    std::int32_t getVendorId() override { return SimulatedInterface::kVendorId; }
    std::int32_t getProductId() override { return kBootloaderProductId; }
    std::string getSerialNumberText() override { return {}; }

    std::uint16_t getImageVersion(VAK_FirmwareChannel) override { return 0; }
    std::int64_t getImageBuildTime(VAK_FirmwareChannel) override { return 0; }
    std::string getFirmwareChannelName(VAK_FirmwareChannel) override { return {}; }
    bool updateFirmware(VAK_FirmwareChannel) override
    {
        notifyProgress(0, 1, "Updating firmware");
        std::vector<std::uint8_t> page(256, 0x5A);
        return transfert->writeControlTransfert({SimulatedInterface::FlashPage, 0, 0, page.data(), 256});
    }
    bool restartDevice(bool unplugHandled) override
    {
        transfert->setUnplugHandled(unplugHandled);
        std::uint8_t data = 0;
        return transfert->writeControlTransfert({SimulatedInterface::StartFirmware, 0, 0, &data, 1});
    }
    bool restartIntoApplication(bool unplugHandled, VAK_Device* application) override
    {
        if (!restartDevice(unplugHandled)) return false;
        transfert.reset();
        return dynamic_cast<VAK_KorUsbDevice&>(*application).reloadUsbTransfert();
    }
    std::uint32_t getSerialNumber() override
    {
        if (toldSerialNumber == 0) createError(VAK_NotSupported);
        return toldSerialNumber;
    }
    bool readChipId(ChipId& id) override
    {
        id = {0x1, 0xABCDEF, 0, 0xFFFFFFFF};
        return true;
    }
    std::int32_t getCipherIndex() override { return -1; }
    bool writeProduction(const std::uint8_t*, std::vector<std::uint8_t>) override { return false; }

protected:
    bool connect(bool) override { return transfert->open(); }

private:
    std::shared_ptr<VAK_UsbTransfert> transfert;
};

class VAK_KorUsbDeviceTest : public FastKavelBench
{
protected:
    void SetUp() override
    {
        FastKavelBench::SetUp();
        VAK_MakerData::acceptStandIns(true);
        Bootloader::toldSerialNumber = 0;
        VAK_KorUsbBus::registerModel(
            kBootloaderProductId,
            [](std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus*) -> std::unique_ptr<VAK_UsbDevice> {
                return std::make_unique<Bootloader>(std::move(transfert));
            });
    }
    void TearDown() override { VAK_MakerData::acceptStandIns(false); }
};

class Progress : public VAK_FirmwareManagementInterface::CallBackOnProgress
{
public:
    std::vector<std::string> messages;
    void onProgress(int step, int total, const std::string& message) override
    {
        messages.push_back(std::to_string(step) + "/" + std::to_string(total) + " " + message);
    }
};

TEST_F(VAK_KorUsbDeviceTest, FollowsUsbErrorsWithItsState)
{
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
        ASSERT_TRUE(device->open(true));
        device->handleUsbError(error);
        EXPECT_EQ(device->getState(), state) << error;
    }
}

TEST_F(VAK_KorUsbDeviceTest, UnpluggedDeviceClosesWithoutAQuestion)
{
    hardware->failure = UsbDisconnected;
    device->close();
    EXPECT_EQ(device->getState(), VAK_Device::Closed);
    EXPECT_EQ(device->getPath(), "");
    EXPECT_EQ(lastError(), VAK_InvalidUsbTransfer);
}

TEST_F(VAK_KorUsbDeviceTest, ReadsLongDataInWholePieces)
{
    std::vector<std::uint8_t> data(96);
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 96, data.data()));
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 64, data.data()));
    EXPECT_TRUE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 0, data.data()));
    EXPECT_THAT(takeRequests(), ElementsAre("<2(0)", "<2(1)", "<2(0)"));
    hardware->shortAnswers[SimulatedInterface::ParameterBlock] = 63;
    EXPECT_FALSE(device->readControlData(SimulatedInterface::ParameterBlock, 0, 64, data.data()));
    EXPECT_EQ(lastError(), VAK_InternalUsbError);
}

// The descriptor of some devices tells another serial number: after a restart they could not be told from others.
TEST_F(VAK_KorUsbDeviceTest, DoesNotLookForHardwareItCannotRecognise)
{
    hardware->parameters[0] ^= 1;
    device->close();
    device->clearParametersRead();
    ASSERT_TRUE(device->open(true));
    EXPECT_FALSE(device->VAK_KorUsbDevice::restart(false, true));
    EXPECT_EQ(lastError(), VAK_NotSupported);
}

TEST_F(VAK_KorUsbDeviceTest, CanBeOpenedAfterARestartThatNobodyWaitedFor)
{
    EXPECT_TRUE(device->restart(false, false));
    EXPECT_EQ(device->getState(), VAK_Device::Restarting);
    // As every device whose hardware came back; the playback opens those.
    EXPECT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected && device->open(true); }));
}

TEST_F(VAK_KorUsbDeviceTest, OldFirmwareRestartsThroughTheBootloader)
{
    hardware->stalledRequests = {SimulatedInterface::RestartHardware};
    for (const bool answersRestart : {true, false}) {
        hardware->answersRestart = answersRestart;
        EXPECT_TRUE(device->restart(false, true));
        EXPECT_TRUE(device->isOpen());
        EXPECT_FALSE(hardware->isBootloader());
    }
    EXPECT_EQ(hardware->restarts, 0);
}

TEST_F(VAK_KorUsbDeviceTest, UpdatesFirmwareAndOpensTheDeviceAgain)
{
    Progress progress;
    device->VAK_FirmwareManagementInterface::addProgressListener(&progress);
    EXPECT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_EQ(hardware->flash.size(), 1u);
    EXPECT_TRUE(device->isOpen());
    EXPECT_THAT(progress.messages,
                ElementsAre("0/0 Enter in Bootloader", HasSubstr("0/0 Waiting for device to be restarted in Boot"),
                            "0/1 Updating firmware", "0/0 Waiting for device to be restarted in normal mode.\n"));
}

TEST_F(VAK_KorUsbDeviceTest, NeverWritesFirmwareToTheWrongHardware)
{
    Bootloader::toldSerialNumber = 4711;
    EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_EQ(lastError(), VAK_InternalError);
    EXPECT_TRUE(hardware->flash.empty());
}

TEST_F(VAK_KorUsbDeviceTest, NeverWritesStandInsToARealInterface)
{
    VAK_MakerData::acceptStandIns(false);
    EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_TRUE(device->isOpen());
}

TEST_F(VAK_KorUsbDeviceTest, AnUnplugAfterARefusedRestartCounts)
{
    hardware->stalledRequests = {SimulatedInterface::RestartHardware};
    EXPECT_FALSE(device->VAK_KorUsbDevice::restart(false, false));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_TRUE(device->isOpen());
    usb.unplug(hardware);
    EXPECT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected; }));
}

// The playback stands still while it opens a failed device, and does so again and again.
TEST_F(VAK_KorUsbDeviceTest, FindsOutSoonThatTheHardwareHangs)
{
    hardware->hangs = true;
    device->handleUsbError(VAK_TimeOut);
    EXPECT_FALSE(device->open(true));
    EXPECT_EQ(lastError(), VAK_TimeOut);
    EXPECT_LT(hardware->waitedInVain, 500u);
    EXPECT_EQ(device->getState(), VAK_Device::Error);
    hardware->hangs = false;
    EXPECT_TRUE(device->open(true));
}

TEST(VAK_BootloaderInterface, ShowsTheChipIdInFourWords)
{
    EXPECT_EQ(Bootloader(nullptr).getChipIdText(), "00000001-00ABCDEF-00000000-FFFFFFFF");
}

class EthernetPort : public VAK_UsbEthernetInterface
{
public:
    explicit EthernetPort(VAK_KorUsbDevice* device) : VAK_Object("EthernetPort"), VAK_UsbEthernetInterface(device) {}
    bool locateOnNetwork(std::uint64_t*) override { return false; }
};

TEST_F(VAK_KorUsbDeviceTest, AsksForTheMacAddressOfTheEthernetPort)
{
    EthernetPort port(device);
    std::vector<unsigned char> mac;
    EXPECT_TRUE(port.getMacAddress(mac));
    EXPECT_THAT(mac, ElementsAre(0x00, 0x1B, 0x2C, 0x10, 0x20, 0x30));
    hardware->stalledRequests = {SimulatedInterface::MacAddress};
    EXPECT_FALSE(port.getMacAddress(mac));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    EXPECT_EQ(mac.size(), 6u);
    EXPECT_TRUE(device->isOpen());
}

} // namespace
