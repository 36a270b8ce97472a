#include "ArtNet/VAK_ArtNetBusConfiguration.h"

#include "ArtNet/VAK_VirtualArtNetDevice.h"
#include "host/network/VAK_Network.h"

namespace {

constexpr std::pair<std::uint16_t, const char*> kOemNames[] = {
    {0x00FF, "Lo byte == ff is unknown or non-registered type"},
    {0xFFFF, "Used by ArtTrigger for general purpose codes"},
};

constexpr int kControllerStyle = 1;

} // namespace

std::string VAK_ArtNetBusConfiguration::getOemName(std::uint16_t code)
{
    for (const auto& [known, name] : kOemNames)
        if (known == code) return name;
    return {};
}

void VAK_ArtNetBusConfiguration::removeAllVirtualDevices()
{
    while (getVirtualDeviceCount() > 0)
        removeVirtualDevice(0);
}

VAK_VirtualArtNetDevice* VAK_ArtNetBusConfiguration::createVirtualDevice(const VAK_HostAddress& address,
                                                                         const VAK_HostAddress& mask)
{
    DevicePointer device = makeVirtualDevice(address, mask);
    device->setShortName("Virtual Device");
    device->setLongName("Virtual Device " + address.toString());
    return addVirtualDevice(std::move(device));
}

VAK_VirtualArtNetDevice* VAK_ArtNetBusConfiguration::createBroadcastDevice(const VAK_Network& adapter)
{
    DevicePointer device = makeVirtualDevice(adapter.broadcastAddress(), adapter.getMask());
    device->setMac(adapter.getHardwareAddress());
    device->setShortName("Brodcast " + adapter.getName());
    device->setLongName("Virtual Brodcast Device " + adapter.getName() + ' ' + adapter.broadcastAddress().toString());
    return addVirtualDevice(std::move(device));
}

VAK_VirtualArtNetDevice* VAK_ArtNetBusConfiguration::createNetworkDevice(const VAK_Network& adapter,
                                                                         const std::string& shortName,
                                                                         const std::string& longName, std::uint8_t net,
                                                                         std::uint8_t subNet, bool withPorts)
{
    DevicePointer device = makeVirtualDevice(adapter.getAddress(), adapter.getMask());
    device->setMac(adapter.getHardwareAddress());
    device->setShortName(shortName);
    device->setLongName(longName.empty() ? shortName + ' ' + adapter.getName() : longName);
    if (withPorts) {
        constexpr ArtNet::Universes kUniverses{0, 1, 2, 3};
        for (const std::uint8_t universe : kUniverses) {
            const std::uint16_t address = ArtNet::portAddressBase(net, subNet) | universe;
            device->addPort(ArtNet::Dmx512, true, address, true, address);
        }
        device->setPortAddresses(net, subNet, kUniverses, kUniverses);
    }
    device->setArtNetGeneration(0);
    device->setPollReplyEnabled(true);
    device->setBroadcast(true);
    device->setAutoAddPorts(false);
    device->setStyle(kControllerStyle);
    return addVirtualDevice(std::move(device));
}

void VAK_ArtNetBusConfiguration::createBroadcastDevices()
{
    for (const VAK_Network& adapter : VAK_Network::getCachedLocalNetWorks())
        if (!adapter.isLoopback()) createBroadcastDevice(adapter);
}

void VAK_ArtNetBusConfiguration::createNetworkDevices(const std::string& shortName, const std::string& longName)
{
    for (const VAK_Network& adapter : VAK_Network::getCachedLocalNetWorks())
        if (!adapter.isLoopback()) createNetworkDevice(adapter, shortName, longName, 0, 0, true);
}
