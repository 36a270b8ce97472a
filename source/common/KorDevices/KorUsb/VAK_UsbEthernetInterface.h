#pragma once

#include "devices/kor/VAK_KorEthernetInterface.h"

class VAK_KorUsbDevice;

// The Ethernet port of an interface that is reached over USB: its settings are the device's, its MAC address is asked
// for, and where it is on the network can't be told over USB. A part of its device.
class VAK_UsbEthernetInterface : public VAK_KorEthernetInterface
{
public:
    explicit VAK_UsbEthernetInterface(VAK_KorUsbDevice* device);

    // Empty, with VAK_NotSupported.
    VAK_HostAddress getIpAddress() override;
    VAK_HostAddress getNetworkMask() override;
    bool getMacAddress(std::vector<unsigned char>& mac) override;
    bool locateOnNetwork(std::uint64_t* microseconds) override;

protected:
    // For hardware that is silent on Ethernet while it is open on USB: closes the device for the search.
    bool findNetworkTwin(std::uint64_t* microseconds);

private:
    VAK_KorUsbDevice* const device;
};
