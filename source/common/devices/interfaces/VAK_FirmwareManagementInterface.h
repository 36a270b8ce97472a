#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_Listener.h"
#include "runtime/VAK_ListenerManager.h"

#include <cstdint>
#include <string>

class VAK_Device;

// The firmware images that a model can carry.
enum class VAK_FirmwareChannel : int { Stable, Beta, Testing };

// Reads the version of a device's firmware and replaces it. Part of the device (interface id 10). Versions are words:
// high byte major, low byte minor; build times are seconds since 1970 UTC. What fails returns false, 0 or an empty text
// and leaves the thread's error code.
class VAK_FirmwareManagementInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_FirmwareManagementInterfaceId;

    // Hears how an update gets on, on the thread that runs it.
    class CallBackOnProgress : public VAK_Listener
    {
    public:
        virtual ~CallBackOnProgress() = default;
        // A message that only names a phase has step and total 0.
        virtual void onProgress(int step, int total, const std::string& message) = 0;
    };

    VAK_FirmwareManagementInterface();

    std::string getInterfaceName() const override;

    virtual std::uint16_t getFirmwareVersion() = 0;
    virtual std::int64_t getFirmwareBuildTime() = 0;
    virtual std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel channel) = 0; // 0: no image
    virtual std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel channel) = 0;
    virtual bool isFirmwareUpdateSupported() = 0;

    // True when the image was written and the device came back in normal mode. Takes minutes.
    virtual bool updateFirmware(VAK_FirmwareChannel channel) = 0;

    // Whether the program can work with the running firmware; otherwise the device goes to NeedsUpgrade or
    // NeedsDowngrade.
    virtual bool checkFirmware() = 0;

    // Asks the device to restart in its boot loader. `hotPlugExpected`: the bus shall treat its going as an unplugging.
    virtual bool sendBootloaderRequest(bool hotPlugExpected) = 0;

    // The same, and waits for the boot loader's device object, which the caller owns; null when it doesn't appear.
    virtual VAK_Device* enterBootloader(bool hotPlugExpected) = 0;

    virtual std::string getFirmwareChannelName(VAK_FirmwareChannel channel) = 0;

    void addProgressListener(CallBackOnProgress* listener) { progressListeners.addListener(listener); }
    void removeProgressListener(CallBackOnProgress* listener) { progressListeners.removeListener(listener); }
    void notifyProgress(int step, int total, const std::string& message);

    // "1.0a" for 0x010A.
    static std::string versionToText(int version);

private:
    VAK_ListenerManager<CallBackOnProgress> progressListeners;
};
