#pragma once

#include "devices/interfaces/VAK_FirmwareManagementInterface.h"
#include "runtime/VAK_ListenerManager.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class VAK_Device;

// What a device can do while it runs its boot loader instead of its firmware: take a new image and start it.
// Boot-loader devices return it for interface id 11. One thread drives a boot loader at a time; what fails returns
// false, 0 or an empty text and leaves the thread's error code.
class VAK_BootloaderInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_BootloaderInterfaceId; // what a device is asked for; the object carries 10

    // Hears how writing gets on, on the thread that writes.
    class CallBackOnProgress : public VAK_Listener
    {
    public:
        virtual ~CallBackOnProgress() = default;
        // The page about to be written, of how many. A text that only names a phase has both 0.
        virtual void onProgress(std::uint32_t current, std::uint32_t total, const std::string& text) = 0;
    };

    VAK_BootloaderInterface() : VAK_Interface(VAK_FirmwareManagementInterfaceId) {}

    std::string getInterfaceName() const override { return "Firmware Updater"; }

    // The images that the library carries for the model; 0 for a channel that doesn't exist.
    virtual std::uint16_t getImageVersion(VAK_FirmwareChannel channel) = 0;
    virtual std::int64_t getImageBuildTime(VAK_FirmwareChannel channel) = 0;
    virtual std::string getFirmwareChannelName(VAK_FirmwareChannel channel) = 0;

    // Writes the image into the device's flash. Takes minutes.
    virtual bool updateFirmware(VAK_FirmwareChannel channel) = 0;

    // With `hotPlugExpected` the bus treats the boot loader's going as an unplugging.
    virtual bool restartDevice(bool hotPlugExpected) = 0;
    // The same, and waits until the application device is back and open.
    virtual bool restartIntoApplication(bool hotPlugExpected, VAK_Device* application) = 0;

    // 0 with VAK_NotSupported where the boot loader can't tell.
    virtual std::uint32_t getSerialNumber() = 0;
    using ChipId = std::array<std::uint32_t, 4>;
    virtual bool readChipId(ChipId& id) = 0;
    // "00000001-00ABCDEF-00000000-FFFFFFFF"
    std::string getChipIdText();

    // Which cipher the model's images have, -1 for none.
    virtual std::int32_t getCipherIndex() = 0;
    // For the maker's production.
    virtual bool writeProduction(const std::uint8_t* header, std::vector<std::uint8_t> data) = 0;

    void addProgressListener(CallBackOnProgress* listener) { progressListeners.addListener(listener); }
    void removeProgressListener(CallBackOnProgress* listener) { progressListeners.removeListener(listener); }
    void notifyProgress(std::uint32_t current, std::uint32_t total, const std::string& text);

private:
    VAK_ListenerManager<CallBackOnProgress> progressListeners;
};
