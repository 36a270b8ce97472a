#pragma once

#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_Mutex.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class VAK_Device;

enum VAK_BusType : int { VAK_UsbBus = 0, VAK_SecondaryUsbBus = 1, VAK_EthernetBus = 2, VAK_ArtNetBusType = 3 };

// Which devices a bus lists although their firmware does not fit the program, so that the user can change it.
struct VAK_KeptFirmware
{
    bool tooOld = false;
    bool tooRecent = false;

    static constexpr VAK_KeptFirmware none() { return {}; }
    static constexpr VAK_KeptFirmware all() { return {true, true}; }
};

// What a network bus lets its host set.
class VAK_BusConfiguration
{
public:
    virtual ~VAK_BusConfiguration() = default;
};

// Finds the devices on one transport, owns them, and tells listeners of what comes and goes. The library makes and owns
// the buses. A bus is its own lock (VAK_Mutex), which guards its list of devices: a device pointer taken with the lock
// held stays good while it is held. Take it after the library's lock and before those of devices.
class VAK_Bus : public VAK_Mutex, public virtual VAK_Object
{
public:
    // Called on the thread that found the device.
    class CallBackOnDeviceFound : public VAK_Listener
    {
    public:
        virtual ~CallBackOnDeviceFound() = default;
        virtual void onDeviceFound(int busType, int index, const std::string& description,
                                   const std::string& place) = 0;
    };

    // Called on the thread that noticed the change. The result says whether the listener took the event. A listener
    // must not make the bus that calls it delete devices.
    class CallBackHotPlug : public VAK_Listener
    {
    public:
        virtual ~CallBackHotPlug() = default;
        // The reason is one of VAK_KorBus::ProbeReason.
        virtual bool onDevicePlugged(VAK_Device* device, unsigned reason, int busType, const std::string& name,
                                     const std::string& place) = 0;
        virtual bool onDeviceUnplugged(VAK_Device* device, int busType) = 0;
        virtual void onDeviceListChanged() = 0;
    };

    VAK_Bus();
    // A derived bus closes and destroys its devices in its own destructor.
    ~VAK_Bus() override;

    // Searches the transport and builds the list anew.
    virtual bool enumerate(VAK_KeptFirmware kept) = 0;

    virtual unsigned getDeviceCount() = 0;
    // Null beyond the list.
    virtual VAK_Device* getDevice(unsigned index) = 0;
    virtual VAK_Device* getDeviceById(const std::string& uniqueId);
    virtual bool containsDevice(VAK_Device* device) = 0;
    // Closes every device and takes it out of use.
    virtual void removeAllDevices() = 0;
    virtual int getBusType() = 0;
    // Null when there is nothing to set.
    virtual VAK_BusConfiguration* getConfiguration() { return nullptr; }

    virtual void addDeviceFoundListener(CallBackOnDeviceFound* listener);
    virtual void removeDeviceFoundListener(CallBackOnDeviceFound* listener);
    virtual void addHotPlugListener(CallBackHotPlug* listener);
    virtual void removeHotPlugListener(CallBackHotPlug* listener);
    virtual bool isHotPlugListener(CallBackHotPlug* listener);

    // Lock the bus and every device in its list; the try form locks everything or nothing.
    virtual void lockAllDevices();
    virtual bool tryLockAllDevices();
    virtual void unlockAllDevices();

    // Deletes the devices that were taken out of use.
    virtual void deleteDestroyedDevices();

protected:
    // Sets the state Destroyed and keeps the object until deleteDestroyedDevices, so that a thread that still points to
    // it finds that state and not freed memory. The derived bus takes the device off its list.
    void destroyDevice(std::unique_ptr<VAK_Device> device);

    // The place of each device in the list, by unique id. A derived bus keeps it in step with its list, or
    // overrides getDeviceById.
    void insertDeviceIndex(const std::string& uniqueId, int index);
    void eraseDeviceIndex(const std::string& uniqueId);
    void clearDeviceIndex();

    void notifyDeviceFound(int index, const std::string& description, const std::string& place);
    // True when a listener took the event.
    bool notifyDevicePlugged(VAK_Device* device, unsigned reason, const std::string& name, const std::string& place);
    bool notifyDeviceUnplugged(VAK_Device* device);
    void notifyDeviceListChanged();

    VAK_ListenerManager<CallBackHotPlug> hotPlugListeners;

private:
    std::vector<std::unique_ptr<VAK_Device>> destroyedDevices;
    std::map<std::string, int> deviceIndex;
    VAK_ListenerManager<CallBackOnDeviceFound> deviceFoundListeners;
};
