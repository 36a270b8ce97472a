#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_Object.h"
#include "runtime/VAK_WString.h"
#include "runtime/threads/VAK_Mutex.h"

#include <atomic>
#include <map>
#include <string>

// Base of every device. The bus that found a device owns it; the host opens it, uses its interfaces and closes it.
// A device is its own lock (VAK_Mutex): opening, closing and every change of state happen with it held. Take a device's
// lock after its bus's, never before.
class VAK_Device : public virtual VAK_Object, public virtual VAK_Mutex
{
public:
    enum State : int {
        Closed = 0,
        NotInitialised = 1, // communication is open
        NeedsUpgrade = 2,   // communication is open, the firmware too old
        NeedsDowngrade = 3, // communication is open, the firmware too recent
        Open = 5,
        OpenPartial = 6, // enough to identify the device
        Error = 9,
        Disconnected = 10,
        Restarting = 11,
        Destroyed = 12, // final: the bus is about to delete the device
        Busy = 13       // held by another program
    };

    // Called with the device's lock held, on the thread that changed the state.
    class DeviceStateChangeListener : public VAK_Listener
    {
    public:
        virtual ~DeviceStateChangeListener() = default;
        // If a device is destroyed without its bus, its destructor reports the change to Destroyed: the pointer then
        // only identifies the device.
        virtual void onDeviceStateChanged(VAK_Device* device, int oldState, int newState) = 0;
    };

    VAK_Device();
    ~VAK_Device() override;

    // Opens the device, or only so far that it can be identified. True with VAK_DeviceAlreadyOpen when it is open
    // already.
    virtual bool open(bool full);
    // Transports end their communication and call this form. The universes lose their modes until the device is open
    // again.
    virtual void close(int newState = Closed);
    // Restarts the device; with waitForDevice returns when it is back.
    virtual bool restart(bool hotPlugExpected, bool waitForDevice);

    int getState() const { return state; }
    bool isOpen() const { return state == Open; }
    virtual bool isCommunicationOpen();
    // Ignored once the device is destroyed.
    void setState(int newState);
    static std::string getStateName(int state);

    // When hasInterface is true for an offered interface. getInterface returns it in every state.
    enum class Availability { Always, WhileCommunicating, WhileOpen };
    // Each part of a device offers its interface in its constructor. A second offer for an id replaces the first;
    // null withdraws it.
    void offerInterface(int id, VAK_Interface* interface, Availability availability = Availability::WhileOpen);
    virtual bool hasInterface(int id);
    virtual VAK_Interface* getInterface(int id);
    // The interface as its class, which names its number: findInterface<VAK_DmxIoInterface>().
    template <class T>
    T* findInterface()
    {
        return dynamic_cast<T*>(getInterface(T::InterfaceId));
    }

    virtual int getProductType() = 0;
    std::string getProductTypeName();
    // Tells the device from every other one.
    virtual std::string getUniqueId() = 0;
    virtual int getBusType() = 0;
    virtual std::string getSvgPicture();
    virtual VAK_WString getDeviceName() { return {}; }
    // Whether the firmware knows the newer parts of its family's protocol.
    virtual bool hasFirmwareFeature() { return false; }

    void addStateChangeListener(DeviceStateChangeListener* listener);
    void removeStateChangeListener(DeviceStateChangeListener* listener);

    // While blocked, the bus keeps the device through a refresh although it is closed, busy or in error.
    bool isReopenBlocked() const { return reopenBlocked; }
    void setReopenBlocked();
    void clearReopenBlocked();

protected:
    // Opens the communication channel.
    virtual bool connect(bool) { return true; }
    // Checks the firmware and reads the parameters.
    virtual bool initialize(bool) { return true; }
    virtual void onStateChanged(int, int) {}

private:
    struct Offer
    {
        VAK_Interface* interface;
        Availability availability;
    };

    void saveUniverseModes();

    std::map<int, Offer> offers; // by interface id; constant once the device is constructed
    std::atomic<int> state{Closed};
    std::atomic<bool> reopenBlocked{false};
    VAK_ListenerManager<DeviceStateChangeListener> stateListeners;
};
