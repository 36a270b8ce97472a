#pragma once

// What a host program uses of the hardware library. See VAK_VakLibrary::setSoftware for who owns it.
class VAK_SoftwareProfile
{
public:
    virtual ~VAK_SoftwareProfile() = default;

    // Whether a bus lists a device that another program holds.
    virtual bool acceptBusyDevice() = 0;
    // Whether a bus lists a device whose serial number lies outside the range of its model.
    virtual bool acceptUnsupportedSerialNumber() { return false; }
    // Whether a USB bus forgets all its devices at each enumeration, instead of only those that are closed or failed.
    virtual bool renewUsbDevicesOnEnumerate() = 0;
    // Whether the library makes the bus of a type.
    virtual bool isBusEnabled(int busType) = 0;
};

// USB and Ethernet, and no device that another program holds.
class VAK_StandardSoftwareProfile : public VAK_SoftwareProfile
{
public:
    bool acceptBusyDevice() override { return false; }
    bool renewUsbDevicesOnEnumerate() override { return false; }
    bool isBusEnabled(int busType) override;
};
