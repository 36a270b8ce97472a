#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "host/network/VAK_HostAddress.h"

#include <cstdint>
#include <string>
#include <vector>

// The Ethernet port of a device (interface id 1), whether the computer reaches the device through it or over USB.
class VAK_EthernetInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_EthernetInterfaceId;

    // What can be configured.
    struct Capabilities
    {
        bool canBeDisabled = false;
        bool hasDhcp = false;
        bool hasGateway = false;
    };

    struct Configuration
    {
        bool enabled = false;
        bool dhcp = false;
        VAK_HostAddress address;
        VAK_HostAddress mask;
        VAK_HostAddress gateway;
    };

    VAK_EthernetInterface();

    std::string getInterfaceName() const override;

    // Where the device is at present.
    virtual VAK_HostAddress getHostAddress() { return getIpAddress(); }
    virtual VAK_HostAddress getIpAddress() = 0;
    virtual VAK_HostAddress getNetworkMask() = 0;
    // Appends the six bytes, first byte first.
    virtual bool getMacAddress(std::vector<unsigned char>& mac) = 0;

    virtual bool hasMac() { return false; } // it can be set
    virtual bool setMac(const std::vector<unsigned char>& mac);

    virtual bool canSetAddress() = 0;
    virtual Capabilities getCapabilities() = 0;
    virtual bool setConfiguration(const Configuration& configuration) = 0;
    // Leaves untouched what the device doesn't have.
    virtual bool getConfiguration(Configuration& configuration) = 0;

    // Whether the device answers through its Ethernet port, and after how many microseconds. Takes seconds.
    virtual bool locateOnNetwork(std::uint64_t* microseconds = nullptr) = 0;
};
