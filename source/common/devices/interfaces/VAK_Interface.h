#pragma once

#include <string>

// What a device can offer. Hosts ask for an interface by its number.
enum VAK_InterfaceId : int {
    VAK_UsbInterfaceId = 0,
    VAK_EthernetInterfaceId = 1,
    VAK_ArtNetInterfaceId = 2,
    VAK_DmxIoInterfaceId = 3,
    VAK_IoPortInterfaceId = 4,
    VAK_ComputedStandAloneInterfaceId = 5,
    VAK_FileManagerInterfaceId = 6,
    VAK_RtcInterfaceId = 8,
    VAK_FirmwareManagementInterfaceId = 10,
    // Asked of a device that runs its boot loader; the object returned carries the firmware management's id.
    VAK_BootloaderInterfaceId = 11,
    VAK_RemoteControlInterfaceId = 14,
    VAK_KorSettingsInterfaceId = 15,
    VAK_FileStoreInterfaceId = 16,
    VAK_VirtualArtNetInterfaceId = 18
};

// Base of every interface of a device. A device derives from the interfaces it offers and hands them out with
// VAK_Device::getInterface: they live exactly as long as the device.
class VAK_Interface
{
public:
    explicit VAK_Interface(int interfaceId) : interfaceId(interfaceId) {}
    virtual ~VAK_Interface() = default;
    VAK_Interface(const VAK_Interface&) = delete;
    VAK_Interface& operator=(const VAK_Interface&) = delete;

    int getInterfaceId() const { return interfaceId; }
    // The name shown to users.
    virtual std::string getInterfaceName() const = 0;

private:
    const int interfaceId;
};
