#pragma once

#include "devices/VAK_Bus.h"

#include <cstdint>
#include <string>

class VAK_HostAddress;
class VAK_Network;
class VAK_VirtualArtNetDevice;

// The settings of the Art-Net bus, and its virtual devices. Part of the bus, which owns those devices and lists a new
// one from its next enumeration on.
class VAK_ArtNetBusConfiguration : public VAK_BusConfiguration
{
public:
    // Empty for a code that is not known.
    static std::string getOemName(std::uint16_t code);

    // How many milliseconds an enumeration waits for the nodes to reply. Returns the new value.
    virtual int setReplyWait(int milliseconds) = 0;
    virtual int getReplyWait() = 0;

    virtual unsigned getVirtualDeviceCount() = 0;
    // Null beyond the count.
    virtual VAK_VirtualArtNetDevice* getVirtualDevice(unsigned index) = 0;
    // Does nothing beyond the count.
    virtual void removeVirtualDevice(unsigned index) = 0;
    void removeAllVirtualDevices();

    VAK_VirtualArtNetDevice* createVirtualDevice(const VAK_HostAddress& address, const VAK_HostAddress& mask);
    // Sends to everybody on the adapter's network, adds a port for any DMX that it hears, and answers no poll.
    VAK_VirtualArtNetDevice* createBroadcastDevice(const VAK_Network& adapter);
    // Presents this computer as a controller, with four ports if wanted. The long name may be empty.
    VAK_VirtualArtNetDevice* createNetworkDevice(const VAK_Network& adapter, const std::string& shortName,
                                                 const std::string& longName, std::uint8_t net, std::uint8_t subNet,
                                                 bool withPorts);
    // The same two for every adapter but the loopback.
    void createBroadcastDevices();
    void createNetworkDevices(const std::string& shortName, const std::string& longName);

protected:
    using DevicePointer = std::unique_ptr<VAK_VirtualArtNetDevice>;

    // A device is set up between these two, so that no enumeration sees it half made.
    virtual DevicePointer makeVirtualDevice(const VAK_HostAddress& address, const VAK_HostAddress& mask) = 0;
    virtual VAK_VirtualArtNetDevice* addVirtualDevice(DevicePointer device) = 0;
};
