#pragma once

#include "devices/VAK_Bus.h"
#include "devices/VAK_SoftwareProfile.h"

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

class VAK_Network;

// Names the host program; the programs have their own numbers.
enum VAK_SoftwareCode : int { VAK_NoSoftware = -1 };

// The entry to the hardware library: one object for the process, which is a bus over all buses. The host calls
// setSoftware once, then enumerate as often as it likes, and finds the devices of every transport in one list.
//
// Locks are taken in this order: library, bus, device. Events of the buses reach the library's listeners on the thread
// that noticed them, without the library's lock.
class VAK_VakLibrary : public VAK_Bus, private VAK_Bus::CallBackOnDeviceFound, private VAK_Bus::CallBackHotPlug
{
public:
    class CallBackEnumerate : public VAK_Listener
    {
    public:
        virtual ~CallBackEnumerate() = default;
        // On the thread that searched the bus; the error is 0 on success.
        virtual void onBusEnumerated(int busType, int error) = 0;
        virtual void onDeviceFound(int busType, int index, const std::string& description,
                                   const std::string& place) = 0;
        // On the caller's thread, at the end.
        virtual void onEnumerationFinished(int error) = 0;
    };

    using BusConstructor = std::function<std::unique_ptr<VAK_Bus>()>;
    // Transports make themselves known here, before setSoftware; the library itself knows none.
    static void registerBus(int busType, BusConstructor constructor);

    // Made on the first call, deleted at the end of the process. Never null.
    static VAK_VakLibrary* instance();
    // Null before the first call of instance.
    static VAK_VakLibrary* currentInstance();
    static void deleteInstance();
    // What the host program uses; null before the first setSoftware.
    static VAK_SoftwareProfile* currentSoftwareProfile();

    // The version of the protocol that transports name to the devices.
    static int getHostProtocolVersion() { return 8; }
    static std::string getVersionText();
    static std::string getBuildDate();
    static std::vector<VAK_Network> getLocalNetworks();

    ~VAK_VakLibrary() override;

    // Makes the buses that the profile enables. Called at start-up; only the first call counts.
    void setSoftware(VAK_SoftwareCode code, std::unique_ptr<VAK_SoftwareProfile> profile);
    // The same with a profile that stays the host's, and must outlive the library.
    void setSoftware(VAK_SoftwareCode code, VAK_SoftwareProfile& profile);
    // These do not change afterwards and need no lock: buses ask for them during an enumeration.
    VAK_SoftwareCode getSoftwareCode() const { return softwareCode; }
    VAK_SoftwareProfile* getSoftwareProfile() const { return softwareProfile; }

    // Searches all buses at once, each on its own thread, and returns when all have ended. False with
    // VAK_BusEnumerationFailed when one failed; the devices of the others are there all the same.
    bool enumerate(VAK_KeptFirmware kept) override;
    // The code that the last search of a bus left: 0 success, -1 never searched.
    virtual int getLastEnumerateResult(int busType);

    unsigned getDeviceCount() override;
    VAK_Device* getDevice(unsigned index) override;
    VAK_Device* getDeviceById(const std::string& uniqueId) override;
    static constexpr int AllBuses = -2;
    VAK_Device* getDeviceByIdOnBus(const std::string& uniqueId, int busType);
    // The caller unlocks the device.
    virtual VAK_Device* lockDeviceById(const std::string& uniqueId);
    // Waits for a device; returns null on a time-out. With `locked` the caller must unlock it. Without `relay` other
    // listeners are not notified that it was plugged in.
    VAK_Device* waitForDevice(const std::string& uniqueId, int milliseconds, bool relay, bool locked);
    bool containsDevice(VAK_Device* device) override;
    void removeAllDevices() override;
    void deleteDestroyedDevices() override;

    // -1: the library is no transport.
    int getBusType() override { return -1; }

    // True when the bus is there already, too; false when no transport registered for the type.
    virtual bool createBus(int busType);
    virtual bool hasBus(int busType);
    virtual void deleteBus(int busType);
    VAK_BusConfiguration* getBusConfiguration(int busType);

    // Found devices are reported to the enumeration listeners; a device-found listener would never be called.
    void addDeviceFoundListener(VAK_Bus::CallBackOnDeviceFound*) override {}
    void addEnumerateListener(CallBackEnumerate* listener);
    void removeEnumerateListener(CallBackEnumerate* listener);

    // The buses stay as they are in between.
    void lockAllDevices() override;
    bool tryLockAllDevices() override;
    void unlockAllDevices() override;

private:
    class EnumerateThread;
    struct DeviceWaiter;

    VAK_VakLibrary();

    void onDeviceFound(int busType, int index, const std::string& description, const std::string& place) override;
    bool onDevicePlugged(VAK_Device* device, unsigned reason, int busType, const std::string& name,
                         const std::string& place) override;
    bool onDeviceUnplugged(VAK_Device* device, int busType) override;
    void onDeviceListChanged() override;

    // Waits for an operation that still runs on the bus before destroying it.
    void releaseBus(std::unique_ptr<VAK_Bus> bus);

    std::map<int, std::unique_ptr<VAK_Bus>> buses;
    std::map<int, int> lastEnumerateResults;
    VAK_SoftwareCode softwareCode = VAK_NoSoftware;
    VAK_SoftwareProfile* softwareProfile = nullptr;
    std::unique_ptr<VAK_SoftwareProfile> ownedProfile; // null when the host keeps it
    VAK_ListenerManager<CallBackEnumerate> enumerateListeners;
    VAK_Mutex waitersMutex;
    std::list<DeviceWaiter*> waiters;
};
