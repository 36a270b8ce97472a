#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"
#include "runtime/threads/VAK_Thread.h"
#include "tests/KorDevices/LooseCable.h"
#include "tests/KorDevices/UsbBench.h"

#include <algorithm>

namespace {

using Fault = SimulatedUsbDevice::Fault;

constexpr std::pair<Fault, const char*> kFaults[] = {{Fault::Stall, "stall"},
                                                     {Fault::LostAnswer, "lost answer"},
                                                     {Fault::EmptyAnswer, "empty answer"},
                                                     {Fault::ShortAnswer, "short answer"},
                                                     {Fault::Garbage, "garbage"}};

// Every request of an operation fails once, in every way. Whatever the operation returns: afterwards the interface
// plays again, without anybody's doing but the playback's, and holds what it is meant to hold.
class SingleFaultTest : public UsbBench, protected LooseCable, public testing::WithParamInterface<std::string>
{
protected:
    SingleFaultTest() : UsbBench(50) {}

    void SetUp() override
    {
        ASSERT_TRUE(plugAndOpen(GetParam()));
        device->getUniverse(0)->setMode(VAK_DmxUniverse::Output);
        ASSERT_TRUE(playsAgain());
    }

    // One fault leads to many failures: none may take a minute.
    template <class Condition>
    static bool happensSoon(Condition condition)
    {
        for (int look = 0; look < 2000; ++look) {
            if (condition()) return true;
            VAK_Thread::sleep(50);
        }
        return false;
    }

    bool playsAgain() override
    {
        ++level;
        Bytes levels(128, level);
        VAK_DmxSecurisedBuffer frame(512);
        frame.setValues(levels.data(), levels.size());
        return happensSoon([&] {
            const int state = device->getState();
            if (state == VAK_Device::NotInitialised || state == VAK_Device::Disconnected || state == VAK_Device::Error)
                device->open(true);
            device->getUniverse(0)->sendDmx(frame);
            const Bytes shown = hardware->levels(0);
            return shown.size() >= levels.size() && std::equal(levels.begin(), levels.end(), shown.begin());
        });
    }

    template <class Prepare, class Operation>
    void spoilEachRequestOf(Prepare prepare, Operation operation)
    {
        for (const auto& [fault, name] : kFaults) {
            for (int request = 0;; ++request) {
                prepare();
                hardware->takeTransfers();
                hardware->failOnce(request, fault);
                operation();
                const bool failed = hardware->hasFailed();
                const bool past = hardware->isFaultAhead();
                hardware->failOnce(0, Fault::None);
                if (past) break;
                if (!failed) continue;
                // The device's half of the session key is a random number: nothing tells a wrong one from a right one.
                if (fault == Fault::Garbage && spoiledRequest(request) == kKeyRequest)
                    device->handleUsbError(VAK_TimeOut);
                const std::string place = std::string(name) + " at request " + std::to_string(request);
                EXPECT_TRUE(playsAgain()) << place << ", state " << device->getState() << ", error " << lastError();
                EXPECT_EQ(hardware->parameters, stored) << place;
                if (!device->isOpen()) SetUp();
            }
        }
    }

    void pullAtRequest(int number) override { hardware->failOnce(number, Fault::PulledPlug); }
    bool isPulled() override { return hardware->hasFailed(); }
    bool holdCable() override
    {
        std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        const bool pulled = isPulled();
        hardware->failOnce(0, Fault::None);
        return pulled;
    }
    void plugIn(bool elsewhere) override
    {
        usb.unplug(hardware); // it may be on its way out
        hardware->startAnew();
        if (elsewhere) usb.exchangeSockets(hardware, freeSocket);
        usb.plug(hardware);
    }
    Storage readStorage() override
    {
        std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        const auto name = hardware->parameters.begin() + SimulatedInterface::kNameOffset;
        return {std::string(name, std::find(name, name + 10, 0)), hardware->files, hardware->showImage};
    }

    // The first that has an answer.
    int spoiledRequest(int goodRequests)
    {
        for (const SimulatedUsbDevice::Transfer& transfer : hardware->takeTransfers())
            if (goodRequests-- <= 0 && transfer.request.fromDevice) return transfer.request.request;
        return -1;
    }

    static constexpr int kKeyRequest = 33;
    std::shared_ptr<SimulatedInterface> freeSocket = std::make_shared<SimulatedInterface>(); // was there once
    Bytes stored;
    std::uint8_t level = 0;
};

std::vector<std::string> modelNames()
{
    std::vector<std::string> names;
    for (const SimulatedModel& model : simulatedModels())
        names.push_back(model.name);
    return names;
}
INSTANTIATE_TEST_SUITE_P(Every, SingleFaultTest, testing::ValuesIn(modelNames()),
                         [](const auto& info) { return info.param; });

TEST_P(SingleFaultTest, PlaysAgainAfterIt)
{
    stored = hardware->parameters;
    {
        SCOPED_TRACE("while it is reopened");
        spoilEachRequestOf([this] { device->handleUsbError(VAK_TimeOut); }, [this] { device->open(true); });
    }
    {
        SCOPED_TRACE("while it restarts");
        spoilEachRequestOf([] {}, [this] { device->restart(false, true); });
    }
    if (device->isFirmwareUpdateSupported()) {
        SCOPED_TRACE("while it restarts through its boot loader");
        const auto restart = [this] {
            const std::unique_ptr<VAK_Device> loader(device->enterBootloader(false));
            if (loader && loader->open(true))
                loader->findInterface<VAK_BootloaderInterface>()->restartIntoApplication(false, device);
        };
        spoilEachRequestOf([] {}, restart);
    }
    if (device->hasInterface(VAK_KorSettingsInterfaceId)) {
        SCOPED_TRACE("while it gets another name");
        int round = 0;
        const auto rename = [&] {
            const std::string name = "N" + std::to_string(++round);
            device->setNameParameter(name);
            const bool committed = device->commitSettings();
            // It may have failed after it had written the name, but not succeed without.
            std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
            const auto written = hardware->parameters.begin() + SimulatedInterface::kNameOffset;
            const bool renamed = std::equal(name.begin(), name.end(), written);
            EXPECT_TRUE(renamed || !committed);
            if (renamed) std::copy_n(written, 10, stored.begin() + SimulatedInterface::kNameOffset);
        };
        spoilEachRequestOf([this] { stored = hardware->parameters; }, rename);
    }
}

TEST_P(SingleFaultTest, PlaysAgainAfterItsCableFellOut)
{
    freeSocket->vendorId = 0;
    usb.plug(freeSocket);
    usb.unplug(freeSocket);
    reconnect(*device);
    testMemory(*device);
    writeShows(*device);
    if (device->hasInterface(VAK_KorSettingsInterfaceId)) commitSettings(*device);
    EXPECT_EQ(bus->getDeviceCount(), unlisted ? 0u : 1u);
}

} // namespace
