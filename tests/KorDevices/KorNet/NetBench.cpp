#include "tests/KorDevices/KorNet/NetBench.h"

#include "tests/main/PrivateNetwork.h"

#include <algorithm>
#include <filesystem>
#include <utility>

void NetBench::SetUp()
{
    if (!hasPrivateNetwork()) GTEST_SKIP() << "it would poll the real network";
    VAK_Tables::setFontPath(std::filesystem::read_symlink("/proc/self/exe").replace_filename("font.ttc"));
    bus = std::make_unique<VAK_KorNetBus>();
    bus->addHotPlugListener(this);
    bus->addDeviceFoundListener(this);
    ASSERT_TRUE(bus->getPort().getUdpSocket());
}

void NetBench::TearDown()
{
    bus.reset();
}

SimulatedEthernet& NetBench::add(const std::string& model)
{
    return interfaces.emplace_back(model, interfaces.size() + 2);
}

bool NetBench::plug(SimulatedEthernet& added)
{
    hardware = &added;
    added.announce();
    // The newest interface has the highest address. A poll of the bus may have found it already.
    return waitUntil([&] {
        device = dynamic_cast<VAK_KorNetDevice*>(bus->getDevice(bus->getDeviceCount() - 1));
        return device && device->getIpAddress() == added.getAddress();
    });
}

bool NetBench::plugAndOpen(const std::string& model)
{
    if (!plug(add(model)) || !waitUntil([this] { return device->open(true); })) return false;
    for (unsigned index = 0; index < device->getUniverseCount(); ++index)
        if (!device->getUniverse(index)->setMode(VAK_DmxUniverse::Output)) return false;
    return true;
}

testing::AssertionResult NetBench::playFrame()
{
    for (unsigned index = 0; index < device->getUniverseCount(); ++index) {
        Bytes levels = pattern(512);
        levels[0] = static_cast<std::uint8_t>(++frameNumber);
        VAK_DmxSecurisedBuffer frame(512);
        frame.setValues(levels.data(), levels.size());
        const bool arrived = waitUntil([&] {
            const int state = device->getState();
            if (state == VAK_Device::Disconnected || state == VAK_Device::Error) device->open(true);
            device->getUniverse(index)->sendDmx(frame);
            return hardware->levels(index) == levels;
        });
        if (!arrived) return testing::AssertionFailure() << "universe " << index << ", error " << lastError();
    }
    return testing::AssertionSuccess();
}

std::vector<int> NetBench::takeCommandsUpTo(int last)
{
    std::vector<int> commands;
    EXPECT_TRUE(waitUntil([&] {
        for (const int command : std::exchange(hardware->state()->commands, {}))
            if (command != 0) commands.push_back(command);
        return std::count(commands.begin(), commands.end(), last) > 0;
    }));
    return commands;
}

NetBench::Bytes NetBench::pattern(std::size_t size)
{
    Bytes bytes(size);
    for (std::size_t index = 0; index < size; ++index)
        bytes[index] = static_cast<std::uint8_t>(index % 251);
    return bytes;
}

std::vector<std::string> NetBench::getEvents()
{
    const std::lock_guard lock(eventsMutex);
    return events;
}

void NetBench::hear(const std::string& event)
{
    const std::lock_guard lock(eventsMutex);
    events.push_back(event);
}

void NetBench::onDeviceFound(int, int reason, const std::string& description, const std::string& place)
{
    hear("found " + std::to_string(reason) + " " + description + " " + place);
}

bool NetBench::onDevicePlugged(VAK_Device*, unsigned reason, int, const std::string& name, const std::string& place)
{
    const bool accepted = acceptsDevices;
    hear("plugged " + std::to_string(reason) + " " + name + " " + place);
    return accepted;
}

bool NetBench::onDeviceUnplugged(VAK_Device* gone, int)
{
    hear("unplugged " + gone->getUniqueId());
    return letsDevicesGo;
}
