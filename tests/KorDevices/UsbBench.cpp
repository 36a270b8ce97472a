/*
 * Builds and tears down a simulated USB bus with one interface on it for the tests. plugAndOpen()
 * goes from the hardware to the enumerated bus to the opened device, and the other methods work on
 * its result, so it has to succeed before takeRequests() or item() is called. It can be called
 * again to change the interface.
 */
#include "tests/KorDevices/UsbBench.h"

#include "KorDevices/KorUsb/UsbRegistration.h"
#include "devices/kor/VAK_MakerData.h"

#include <filesystem>
#include <stdexcept>

UsbBench::UsbBench(int clockSpeed) : clock(clockSpeed)
{
    registerUsbModels();
    // The font is expected beside the test executable: /x/tests gives /x/font.ttc.
    VAK_Tables::setFontPath(std::filesystem::read_symlink("/proc/self/exe").replace_filename("font.ttc"));
    VAK_MakerData::acceptStandIns(true);
}

UsbBench::~UsbBench()
{
    removeBus();
    VAK_MakerData::acceptStandIns(false);
}

testing::AssertionResult UsbBench::plugAndOpen(const std::string& model)
{
    return plugAndOpen(makeSimulatedInterface(model));
}

testing::AssertionResult UsbBench::plugAndOpen(std::shared_ptr<SimulatedInterface> interface)
{
    if (!interface) return testing::AssertionFailure() << "there is no such simulated model";
    // The old bus goes first, while its hardware is still plugged in.
    removeBus();
    if (hardware) usb.unplug(hardware);
    hardware = std::move(interface);
    usb.plug(hardware);
    bus = std::make_unique<VAK_WinUsbBus>(usb);
    bus->enumerate(VAK_KeptFirmware::all());
    device = dynamic_cast<VAK_KorUsbDevice*>(bus->getDevice(0));
    // The bus doesn't list such a model, so its device is made by hand and `unlisted` owns it.
    // Otherwise the bus owns `device`.
    if (VAK_KorUsbBus::getDriverType(hardware->vendorId, hardware->productId) == VAK_KorUsbBus::NotDriven) {
        unlisted = bus->factoryUsbDevice(bus->findUsbTransfert(hardware->vendorId, hardware->productId, {}, 0));
        device = dynamic_cast<VAK_KorUsbDevice*>(unlisted.get());
    }
    if (!device) return testing::AssertionFailure() << "not listed, error " << lastError();
    if (!device->open(true)) return testing::AssertionFailure() << "not opened, error " << lastError();
    // Drops the transfers of the opening, so that takeRequests() begins with those of the test.
    hardware->takeTransfers();
    return testing::AssertionSuccess();
}

void UsbBench::removeBus()
{
    if (unlisted) {
        unlisted->close();
        unlisted->setState(VAK_Device::Destroyed); // as the bus does with its own
    }
    unlisted.reset();
    // `device` isn't reset here. It must not be used until plugAndOpen() has set it again.
    bus.reset();
}

std::vector<std::string> UsbBench::takeRequests()
{
    std::vector<std::string> requests;
    // Endpoint 0 carries the control transfers. A read of request 5 with value 2 becomes "<5(2)",
    // a write "5(2)".
    for (const SimulatedUsbDevice::Transfer& transfer : hardware->takeTransfers())
        if (transfer.endpoint == 0)
            requests.push_back((transfer.request.fromDevice ? "<" : "") + std::to_string(transfer.request.request) +
                               "(" + std::to_string(transfer.request.value) + ")");
    return requests;
}

VAK_SettingItem& UsbBench::item(const std::string& name)
{
    VAK_SettingItem* found = device->getSettingItemByName(name);
    if (!found) throw std::invalid_argument("no setting item " + name);
    return *found;
}
