#pragma once

#include "devices/dmx/VAK_DmxUniverse.h"
#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/threads/VAK_Mutex.h"

#include <memory>
#include <vector>

class VAK_Device;

// The DMX lines of a device (interface 3). Owns the universes; each is made when it is first asked for and stays until
// the device goes.
class VAK_DmxIoInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_DmxIoInterfaceId;

    // Called on the thread that learns of the change.
    class VAK_DmxIoConfigurationChangeListener : public VAK_Listener
    {
    public:
        virtual ~VAK_DmxIoConfigurationChangeListener() = default;
        virtual void onConfigurationChanged(VAK_Device* device) = 0;
    };

    VAK_DmxIoInterface();
    ~VAK_DmxIoInterface() override;

    std::string getInterfaceName() const override;

    virtual unsigned getUniverseCount() = 0;
    // Null with VAK_OutOfBounds beyond the count; null with the family's error when the universe cannot be made.
    virtual VAK_DmxUniverse* getUniverse(unsigned index);
    // False when a universe cannot be made or has the kind code 0.
    virtual bool checkUniverses();
    // Whether the device's transport can carry DMX now.
    virtual bool isDmxReady() = 0;
    // Writes the universes' timing into the device.
    virtual bool applyDmxTimings() = 0;

    // The modes survive a time in which the device is closed or busy otherwise. A universe that has no mode at the
    // moment keeps the one saved before.
    virtual void saveUniverseModes();
    virtual void restoreUniverseModes();
    // Leaves every universe without a mode, and the hardware alone.
    virtual void releaseUniverses();

    void addConfigurationChangeListener(VAK_DmxIoConfigurationChangeListener* listener);
    void removeConfigurationChangeListener(VAK_DmxIoConfigurationChangeListener* listener);
    void notifyConfigurationChanged(VAK_Device* device);

protected:
    // Makes the universe of an index below the count; null with an error when it cannot. Must not take the device's
    // lock.
    virtual std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned index) = 0;

    // Those made so far, by index; they can be used without the mutex.
    std::vector<VAK_DmxUniverse*> madeUniverses();
    // For a device that loses a line: the next ones move up. Returns the universe, which stays as long as the device,
    // since others may know it; null when it was never made.
    VAK_DmxUniverse* removeUniverse(unsigned index);

private:
    VAK_Mutex universesMutex;
    std::vector<std::unique_ptr<VAK_DmxUniverse>> universes;
    std::vector<std::unique_ptr<VAK_DmxUniverse>> removedUniverses;
    std::vector<int> savedModes;
    VAK_ListenerManager<VAK_DmxIoConfigurationChangeListener> configurationListeners;
};
