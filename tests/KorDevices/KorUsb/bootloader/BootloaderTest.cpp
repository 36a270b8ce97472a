/*
 * Tests firmware writing at two levels. `BootloaderTest` talks to a boot loader object directly,
 * once for each flash protocol, and compares the exact requests and progress texts.
 * `FirmwareUpdateTest` starts from a running device, whose `updateFirmware` enters the boot
 * loader, writes the pages and waits for the application to return. In both, the simulated
 * hardware keeps what was written in `flash`, so an empty `flash` proves that a refused update has
 * touched nothing.
 */
#include "KorDevices/KorUsb/bootloader/VAK_KorUsbBootloaderDevice.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "devices/kor/VAK_MakerData.h"
#include "tests/KorDevices/UsbBench.h"

#include <climits>

namespace {

using Lines = std::vector<std::string>;
using Protocol = ModelDescription::FlashProtocol;
using Hardware = SimulatedModel::Bootloader;

// A template because the two progress interfaces differ in their number type: the boot loader
// reports `std::uint32_t`, the firmware management `int`. Each report becomes one line such as
// "0/2 Updating firmware".
template <class Listener, class Number>
class ProgressOf : public Listener
{
public:
    Lines lines;
    void onProgress(Number step, Number total, const std::string& text) override
    {
        lines.push_back(std::to_string(step) + "/" + std::to_string(total) + " " + text);
    }
};

// A boot loader of each kind, with an image of two pages and a bit.
class BootloaderTest : public UsbBench
{
protected:
    BootloaderTest() : UsbBench(200) {}

    // Builds a fresh boot loader and may be called several times in a test. The device object goes
    // first, then the bus it came from, and only then is the old hardware unplugged, so nothing is
    // left that could react to the unplug.
    void start(Protocol protocol, Hardware kind, std::uint32_t headerSize)
    {
        owned.reset();
        bus.reset();
        if (hardware) usb.unplug(hardware);
        model.bootloader.protocol = protocol;
        model.firmware.headerSize = headerSize;
        // 556 bytes are two pages of 256 and a rest of 44, so a full update writes at offsets 0,
        // 256 and 512.
        model.firmware.images[0].size = 556;
        hardware = std::make_shared<SimulatedInterface>(SimulatedModel{"", 0x0530, 107123, 0, kind});
        usb.plug(hardware);
        bus = std::make_unique<VAK_WinUsbBus>(usb);
        owned = VAK_KorUsbBootloaderDevice::create(model, bus->findUsbTransfert(0x6244, 0x0530, {}, 600000));
        // `hasInterface` denies the boot loader interface as long as the device is closed.
        ASSERT_FALSE(owned->hasInterface(VAK_BootloaderInterfaceId));
        ASSERT_TRUE(owned->open(true));
        loader = owned->findInterface<VAK_BootloaderInterface>();
        // A second `start` in the same test must not see the progress lines of the first.
        progress.lines.clear();
        loader->addProgressListener(&progress);
    }
    bool update() { return loader->updateFirmware(VAK_FirmwareChannel::Stable); }

    ModelDescription model = Models::kKavel7B;
    ProgressOf<VAK_BootloaderInterface::CallBackOnProgress, std::uint32_t> progress;
    std::unique_ptr<VAK_UsbDevice> owned;
    VAK_BootloaderInterface* loader = nullptr;
};

TEST_F(BootloaderTest, PlainOneRepeatsAStalledPageTwice)
{
    start(Protocol::Plain, Hardware::Plain, 0);
    // Two stalls are still forgiven: page 0 is sent three times and then the others follow. The
    // total of 2 in the progress lines is not the number of pages sent, which is three.
    hardware->stalledPages = 2;
    EXPECT_TRUE(update());
    EXPECT_EQ(takeRequests(), (Lines{"16(0)", "16(0)", "16(0)", "16(256)", "16(512)"}));
    EXPECT_EQ(progress.lines, (Lines{"0/2 Updating firmware", "1/2 Updating firmware"}));
    // This kind gives no serial number and no chip id, so the unique id ends in 0 and the chip
    // text is empty.
    EXPECT_EQ(owned->getUniqueId(), "KOR:KAVEL7B_BL:0");
    EXPECT_EQ(loader->getChipIdText(), "");

    // The third stall of the same page uses up the attempts. The update gives up and the device
    // counts as disconnected.
    hardware->stalledPages = 3;
    EXPECT_FALSE(update());
    EXPECT_EQ(lastError(), VAK_UsbPipeError);
    EXPECT_EQ(owned->getState(), VAK_Device::Disconnected);
}

TEST_F(BootloaderTest, CipherOneBeginsAgainWithTheHeader)
{
    start(Protocol::Cipher, Hardware::Cipher, 128);
    // After a stalled page this protocol can't just repeat the page. It starts over with the
    // header, request 34, and then writes from offset 0 again, so one stall costs two requests and
    // a second round of progress lines.
    hardware->stalledPages = 1;
    EXPECT_TRUE(update());
    EXPECT_EQ(takeRequests(), (Lines{"34(0)", "16(0)", "34(0)", "16(0)", "16(256)", "16(512)"}));
    EXPECT_EQ(progress.lines, (Lines{"0/0 Initialize Communication", "0/1 Updating firmware",
                                     "0/0 Flash writing failled, will try again", "0/0 Initialize Communication",
                                     "0/1 Updating firmware", "1/1 Updating firmware"}));

    // Has the 128 bytes that `start` set as header size. `writeProduction` sends the header first
    // and its data afterwards with request 22.
    const std::vector<std::uint8_t> header(128);
    EXPECT_TRUE(loader->writeProduction(header.data(), {1, 2, 3}));
    EXPECT_EQ(takeRequests(), (Lines{"34(0)", "22(0)"}));

    // The header has three attempts as well, and no page follows a header that was refused.
    hardware->stalledRequests = {SimulatedInterface::CipherHeader};
    EXPECT_FALSE(update());
    EXPECT_EQ(takeRequests(), (Lines{"34(0)", "34(0)", "34(0)"}));
    EXPECT_EQ(owned->getState(), VAK_Device::Disconnected);
}

TEST_F(BootloaderTest, CipherOneTellsWhichHardwareItIs)
{
    start(Protocol::Cipher, Hardware::Cipher, 128);
    // The 16 bytes are four words with the low byte first: EF CD AB 00 is shown as 00ABCDEF.
    hardware->chipId = {1, 0, 0, 0, 0xEF, 0xCD, 0xAB, 0, 0, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF};
    EXPECT_EQ(loader->getChipIdText(), "00000001-00ABCDEF-00000000-FFFFFFFF");
    EXPECT_EQ(owned->getUniqueId(), "KOR:KAVEL7B_BL:107123");
    EXPECT_EQ(loader->getSerialNumber(), 107123u);
    // The serial number is read once and then kept, as both the unique id and `getSerialNumber`
    // need it but only one request 36 appears.
    EXPECT_EQ(takeRequests(), (Lines{"<35(0)", "<36(0)"}));

    // Starts anew because the object above already knows its serial number and would not ask
    // again. An answer of two bytes is too short and gives 0 with an error.
    start(Protocol::Cipher, Hardware::Cipher, 128);
    hardware->shortAnswers[SimulatedInterface::SerialNumber] = 2;
    EXPECT_EQ(loader->getSerialNumber(), 0u);
    EXPECT_EQ(lastError(), VAK_InternalUsbError);
}

TEST_F(BootloaderTest, BusyOneIsWaitedForButNotForEver)
{
    // Both polled protocols behave alike here and differ only in the header size, 128 or 33 bytes.
    for (const bool second : {false, true}) {
        start(second ? Protocol::PolledCipher1 : Protocol::PolledCipher,
              second ? Hardware::PolledCipher1 : Hardware::PolledCipher, second ? 33 : 128);
        // The speed is 1 for the run whose three polls are counted exactly, and goes back to 200
        // for the one that has to reach its time-out.
        setClockSpeed(1);
        EXPECT_TRUE(update());
        EXPECT_EQ(takeRequests(), (Lines{"34(0)", "<38(0)", "<38(0)", "<38(0)", "16(0)", "16(256)", "16(512)"}));

        setClockSpeed(200);
        // Removes the pages of the successful run, so that anything found afterwards was written
        // in spite of the time-out.
        hardware->flash.clear();
        hardware->busyAnswers = INT_MAX;
        EXPECT_FALSE(update());
        EXPECT_EQ(lastError(), VAK_TimeOut);
        EXPECT_TRUE(hardware->flash.empty());
    }
}

TEST_F(BootloaderTest, BusyOneWithoutAStatusIsGivenTime)
{
    start(Protocol::PolledCipher, Hardware::PolledCipher, 128);
    hardware->busyAnswers = 0;
    // An empty status answer says neither busy nor ready. The loader then waits a fixed time
    // instead of polling on or failing.
    hardware->shortAnswers[SimulatedInterface::ImageStatus] = 0;
    EXPECT_TRUE(update());
    const auto transfers = hardware->takeTransfers();
    ASSERT_EQ(transfers.size(), 5u);
    // The five transfers are the header, the one status request and three pages. The gap between
    // the status and the first page has to be about ten million units of the transfer clock, with
    // a small margin below.
    EXPECT_GE(transfers[2].time - transfers[1].time, 9'900'000u);
}

TEST_F(BootloaderTest, WritesNothingThatItHasNoRightImageFor)
{
    start(Protocol::Cipher, Hardware::Cipher, 128);
    // A channel that doesn't exist is refused by its value alone. The empty request list at the
    // end covers all three calls: each fails before anything is sent.
    EXPECT_FALSE(loader->updateFirmware(static_cast<VAK_FirmwareChannel>(3)));
    EXPECT_EQ(lastError(), VAK_InvalidArgument);
    VAK_MakerData::acceptStandIns(false);
    EXPECT_FALSE(update());
    EXPECT_EQ(lastError(), VAK_MakerDataMissing);
    EXPECT_FALSE(loader->restartIntoApplication(false, owned.get()));
    EXPECT_EQ(takeRequests(), Lines());
}

using FirmwareUpdateTest = UsbBench;

TEST_F(FirmwareUpdateTest, ReportsItsPhases)
{
    ASSERT_TRUE(plugAndOpen("Kavel7A"));
    ProgressOf<VAK_FirmwareManagementInterface::CallBackOnProgress, int> progress;
    // The qualified name picks the listeners of the firmware management interface, and the
    // listener has to be removed again before the local object ends.
    device->VAK_FirmwareManagementInterface::addProgressListener(&progress);
    EXPECT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    device->VAK_FirmwareManagementInterface::removeProgressListener(&progress);
    // Two lines come before the 309 page reports and one after them, 312 in all.
    ASSERT_EQ(progress.lines.size(), 309u + 3);
    EXPECT_EQ(progress.lines[0], "0/0 Enter in Bootloader");
    EXPECT_EQ(progress.lines[2], "0/309 Updating firmware");
    EXPECT_EQ(progress.lines.back(), "0/0 Waiting for device to be restarted in normal mode.\n");
}

TEST_F(FirmwareUpdateTest, FailsWhenThePlugIsPulled)
{
    // The plug is pulled before any page is written, in the middle, and at the end. For Kavel7A,
    // 309 is the total that its progress reports show.
    const std::pair<const char*, int> cases[] = {{"Kavel7A", 0}, {"Kavel7A", 100}, {"Kavel7A", 309},
                                                 {"Kavel7B", 0}, {"Kavel7B", 100}, {"Kavel7B", 305}};
    for (const auto& [model, page] : cases) {
        ASSERT_TRUE(plugAndOpen(model));
        hardware->pagesUntilPlugIsPulled = page;
        EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable)) << model << page;
        EXPECT_EQ(lastError(), VAK_DeviceDisconnected) << model << page;
        // No connection to the vanished hardware may stay open, or it would be in the way of the
        // next plugging.
        EXPECT_EQ(usb.openCount(), 0);
    }
}

TEST_F(FirmwareUpdateTest, InterfaceLeftInItsBootloaderIsListedAndCanBeRescued)
{
    ASSERT_TRUE(plugAndOpen("Kavel7B"));
    // Three stalls use up the attempts for a page, which leaves the hardware in its boot loader
    // with an unfinished update.
    hardware->stalledPages = 3;
    EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable));

    ASSERT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
    VAK_BootloaderInterface* loader = nullptr;
    for (unsigned index = 0; !loader && index < bus->getDeviceCount(); ++index) {
        loader = bus->getDevice(index)->findInterface<VAK_BootloaderInterface>();
        // The condition passes over devices without a boot loader interface, and opens the one
        // that has it.
        ASSERT_TRUE(!loader || bus->getDevice(index)->open(true));
    }
    ASSERT_TRUE(loader);
    EXPECT_TRUE(loader->updateFirmware(VAK_FirmwareChannel::Stable));
    // The device object from before the failure is handed over, and it is this same object that is
    // open again afterwards.
    EXPECT_TRUE(loader->restartIntoApplication(false, device));
    EXPECT_TRUE(device->isOpen());
}

// Plain boot loaders don't tell whose they are: the socket does.
TEST_F(FirmwareUpdateTest, FindsItsBootloaderAmongOthers)
{
    // One neighbour is plugged in before the device and one after it, so that neither the first
    // nor the last place on the bus leads to the right boot loader by chance.
    std::vector<std::shared_ptr<SimulatedInterface>> others;
    for (int number = 1; number <= 2; ++number) {
        SimulatedModel model = *findSimulatedModel("Kavel7A");
        model.serialNumber += number;
        others.push_back(std::make_shared<SimulatedInterface>(model));
    }
    usb.plug(others[0]);
    ASSERT_TRUE(plugAndOpen("Kavel7A"));
    usb.plug(others[1]);
    usb.unplug(others[0]);
    // The new product id makes this neighbour appear as a boot loader that was there before the
    // update began. It must be neither written to nor restarted.
    others[0]->productId = 0x0410; // waits in its boot loader
    usb.plug(others[0]);
    // Fetched by its id, because several interfaces of the same model are on the bus.
    device = dynamic_cast<VAK_KorUsbDevice*>(bus->getDeviceById("KOR:KAVEL7A:100123"));
    ASSERT_TRUE(device && device->open(true));
    EXPECT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_FALSE(hardware->flash.empty());
    EXPECT_TRUE(others[0]->flash.empty() && others[1]->flash.empty());
    EXPECT_TRUE(others[0]->isBootloader());
}

TEST_F(FirmwareUpdateTest, TheSmallBront1IsNotGivenTheFirmwareOfTheLargeOne)
{
    for (const char* model : {"Bront1A", "Bront1A1K"}) {
        const auto waiting = makeSimulatedInterface(model);
        // Both models wait under the same product id, so only the serial number can tell them
        // apart: from 1000 upwards it is the large one.
        waiting->productId = 0x0400;
        removeBus();
        usb.plug(waiting);
        bus = std::make_unique<VAK_WinUsbBus>(usb);
        ASSERT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
        ASSERT_TRUE(bus->getDevice(0) && bus->getDevice(0)->open(true));
        auto& loader = *bus->getDevice(0)->findInterface<VAK_BootloaderInterface>();
        const bool isLarge = waiting->model.serialNumber >= 1000;
        EXPECT_EQ(loader.updateFirmware(VAK_FirmwareChannel::Stable), isLarge);
        EXPECT_EQ(waiting->flash.empty(), !isLarge);
        // Refusing the firmware must not strand the small model: it can still be sent back to its
        // application.
        EXPECT_TRUE(loader.restartDevice(false));
        EXPECT_TRUE(waitUntil([&] { return !waiting->isBootloader(); }));
        usb.unplug(waiting);
    }
}

TEST_F(FirmwareUpdateTest, AWrongAnswerOfTheBootloaderLeavesTheFirmwareInPlace)
{
    ASSERT_TRUE(plugAndOpen("Kavel7B"));
    // Flipping one bit makes the answer differ from what the running device told. The update stops
    // before the first page, and the second flip undoes the change so that the device can be
    // opened again.
    hardware->parameters[0] ^= 1; // what the boot loader tells
    EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_EQ(lastError(), VAK_InternalError);
    EXPECT_TRUE(hardware->flash.empty());
    hardware->parameters[0] ^= 1;
    EXPECT_TRUE(waitUntil([this] { return device->open(true); }));
}

// Every opening before the update is refused, yet the device has to know by then that the descriptor is wrong.
TEST_F(FirmwareUpdateTest, ReturnsFromOldFirmwareAlsoWhereTheDescriptorTellsAWrongSerialNumber)
{
    const auto faulty = makeSimulatedInterface("Kavel7A");
    faulty->revision = 0x010F;
    faulty->serialNumber = "000000000001";
    ASSERT_FALSE(plugAndOpen(faulty));
    ASSERT_EQ(lastError(), VAK_FirmwareTooOld);
    // Has to be raised before the update, since the simulated hardware does not take its revision
    // from the image. With 0x010F the device would be refused again after the restart.
    faulty->revision = 0x0120; // what the new firmware tells
    EXPECT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable)) << lastError();
    EXPECT_TRUE(device->isOpen());
}

TEST_F(FirmwareUpdateTest, NeverWritesStandInsToARealInterface)
{
    ASSERT_TRUE(plugAndOpen("Kavel7A"));
    VAK_MakerData::acceptStandIns(false);
    EXPECT_FALSE(device->updateFirmware(VAK_FirmwareChannel::Stable));
    EXPECT_EQ(lastError(), VAK_MakerDataMissing);
    // The refusal comes before the device is sent to its boot loader, so the application keeps
    // running.
    EXPECT_TRUE(device->isOpen());
}

} // namespace
