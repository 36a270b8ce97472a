#include "devices/VAK_VakLibrary.h"

#include "devices/VAK_Device.h"
#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>

namespace {

constexpr unsigned kListingTime = 1000; // milliseconds

std::atomic<VAK_VakLibrary*> currentLibrary{nullptr};

// Guards the making and the end of the library. Comes before every other lock.
VAK_Mutex& instanceMutex()
{
    static auto* mutex = new VAK_Mutex; // needed until the very end of the process
    return *mutex;
}

// What the transports registered. Its lock is held for a lookup only.
struct Registry
{
    VAK_Mutex mutex;
    std::map<int, VAK_VakLibrary::BusConstructor> constructors;
};

Registry& registry()
{
    static auto* registry = new Registry;
    return *registry;
}

std::unique_ptr<VAK_Bus> makeBus(int busType)
{
    VAK_VakLibrary::BusConstructor constructor;
    {
        VAK_MutexLocker locker(registry().mutex);
        const auto found = registry().constructors.find(busType);
        if (found == registry().constructors.end()) return nullptr;
        constructor = found->second;
    }
    return constructor();
}

} // namespace

// Searches one bus.
class VAK_VakLibrary::EnumerateThread : public VAK_Thread
{
public:
    EnumerateThread(VAK_VakLibrary& library, VAK_Bus& bus, VAK_KeptFirmware kept)
        : VAK_Object("VAK_EnumerateThread"), VAK_Thread("EnumerateThread_" + VAK_Tables::busTypeName(bus.getBusType())),
          library(library), bus(bus), kept(kept)
    {
    }
    ~EnumerateThread() override { stop(); }

    int getBusType() const { return bus.getBusType(); }
    // For after the end.
    bool hasSucceeded() const { return succeeded; }
    int getError() const { return error; }

protected:
    intptr_t run() override
    {
        succeeded = bus.enumerate(kept);
        if (!succeeded) error = lastError();
        library.enumerateListeners.notify(&CallBackEnumerate::onBusEnumerated, getBusType(), error);
        return 0;
    }

private:
    VAK_VakLibrary& library;
    VAK_Bus& bus;
    const VAK_KeptFirmware kept;
    bool succeeded = false;
    int error = VAK_NoError;
};

// A thread that waits for a device to be plugged in. In the library's list for as long as it lives.
struct VAK_VakLibrary::DeviceWaiter
{
    DeviceWaiter(VAK_VakLibrary& library, const std::string& uniqueId, bool relay)
        : library(library), uniqueId(uniqueId), relay(relay)
    {
        VAK_MutexLocker locker(library.waitersMutex);
        library.waiters.push_back(this);
    }
    ~DeviceWaiter()
    {
        VAK_MutexLocker locker(library.waitersMutex);
        library.waiters.remove(this);
    }

    VAK_Device* wait(int milliseconds)
    {
        VAK_MutexLocker locker(library.waitersMutex);
        if (!device) condition.wait(&library.waitersMutex, milliseconds);
        return device;
    }

    VAK_VakLibrary& library;
    const std::string uniqueId;
    const bool relay;
    VAK_WaitCondition condition;
    VAK_Device* device = nullptr;
};

void VAK_VakLibrary::registerBus(int busType, BusConstructor constructor)
{
    VAK_MutexLocker locker(registry().mutex);
    registry().constructors[busType] = std::move(constructor);
}

VAK_VakLibrary* VAK_VakLibrary::instance()
{
    // Without the lock: listeners ask for the library while it ends and waits for them.
    if (VAK_VakLibrary* library = currentLibrary) return library;
    VAK_MutexLocker locker(instanceMutex());
    static const int atExit = std::atexit(&VAK_VakLibrary::deleteInstance);
    static_cast<void>(atExit);
    if (!currentLibrary) currentLibrary = new VAK_VakLibrary;
    return currentLibrary;
}

VAK_VakLibrary* VAK_VakLibrary::currentInstance()
{
    return currentLibrary;
}

VAK_SoftwareProfile* VAK_VakLibrary::currentSoftwareProfile()
{
    VAK_VakLibrary* library = currentInstance();
    return library ? library->getSoftwareProfile() : nullptr;
}

void VAK_VakLibrary::deleteInstance()
{
    VAK_MutexLocker locker(instanceMutex());
    delete currentLibrary.load(); // its buses may still ask for it while they close their devices
    currentLibrary = nullptr;
}

std::string VAK_VakLibrary::getVersionText()
{
    return "1.2.4-20350-SVN:28931-(" + getBuildDate() + ")";
}

std::string VAK_VakLibrary::getBuildDate()
{
    return "Dec 16 2014";
}

std::vector<VAK_Network> VAK_VakLibrary::getLocalNetworks()
{
    return VAK_Network::getCachedLocalNetWorks();
}

VAK_VakLibrary::VAK_VakLibrary() : VAK_Object("VAK_VakLibrary") {}

VAK_VakLibrary::~VAK_VakLibrary()
{
    decltype(buses) leaving;
    {
        VAK_MutexLocker locker(*this);
        leaving.swap(buses);
    }
    for (auto& [type, bus] : leaving)
        releaseBus(std::move(bus));
}

void VAK_VakLibrary::releaseBus(std::unique_ptr<VAK_Bus> bus)
{
    bus->removeHotPlugListener(this);
    bus->removeDeviceFoundListener(this);
    bus->lock();
    bus->unlock();
}

void VAK_VakLibrary::setSoftware(VAK_SoftwareCode code, std::unique_ptr<VAK_SoftwareProfile> profile)
{
    VAK_MutexLocker locker(*this);
    setSoftware(code, *profile);
    if (softwareProfile == profile.get()) ownedProfile = std::move(profile);
}

void VAK_VakLibrary::setSoftware(VAK_SoftwareCode code, VAK_SoftwareProfile& profile)
{
    VAK_MutexLocker locker(*this);
    if (softwareCode != VAK_NoSoftware) {
        logError("[VAK_VakLibrary::setSoftware] You can only set Software once time");
        return;
    }
    softwareCode = code;
    softwareProfile = &profile;
    for (const int type : {VAK_UsbBus, VAK_SecondaryUsbBus, VAK_EthernetBus, VAK_ArtNetBusType})
        if (softwareProfile->isBusEnabled(type)) createBus(type);
}

bool VAK_VakLibrary::enumerate(VAK_KeptFirmware kept)
{
    if (softwareCode == VAK_NoSoftware) {
        logError("[VAK_VakLibrary::enumerate()]Please Call setSoftware() before");
        createError(VAK_UsageError);
        return false;
    }
    VAK_MutexLocker locker(*this);
    lastEnumerateResults.clear();
    bool succeeded = true;
    std::vector<std::unique_ptr<EnumerateThread>> threads;
    for (const auto& [type, bus] : buses) {
        threads.push_back(std::make_unique<EnumerateThread>(*this, *bus, kept));
        if (threads.back()->start()) continue;
        threads.pop_back();
        succeeded = false;
    }
    for (const auto& thread : threads) {
        thread->wait();
        lastEnumerateResults.emplace(thread->getBusType(), thread->getError()); // of both USB buses the main one's
        if (thread->hasSucceeded()) continue;
        createError(VAK_BusEnumerationFailed);
        succeeded = false;
    }
    enumerateListeners.notify(&CallBackEnumerate::onEnumerationFinished, succeeded ? VAK_NoError : lastError());
    return succeeded;
}

int VAK_VakLibrary::getLastEnumerateResult(int busType)
{
    VAK_MutexLocker locker(*this);
    const auto found = lastEnumerateResults.find(busType);
    return found == lastEnumerateResults.end() ? -1 : found->second;
}

unsigned VAK_VakLibrary::getDeviceCount()
{
    VAK_MutexLocker locker(*this);
    unsigned count = 0;
    for (const auto& [type, bus] : buses)
        count += bus->getDeviceCount();
    return count;
}

VAK_Device* VAK_VakLibrary::getDevice(unsigned index)
{
    VAK_MutexLocker locker(*this);
    for (const auto& [type, bus] : buses) {
        VAK_MutexLocker busLocker(*bus);
        const unsigned count = bus->getDeviceCount();
        if (index < count) return bus->getDevice(index);
        index -= count;
    }
    return nullptr;
}

VAK_Device* VAK_VakLibrary::getDeviceById(const std::string& uniqueId)
{
    return getDeviceByIdOnBus(uniqueId, AllBuses);
}

VAK_Device* VAK_VakLibrary::getDeviceByIdOnBus(const std::string& uniqueId, int busType)
{
    VAK_MutexLocker locker(*this);
    for (const auto& [type, bus] : buses) {
        // Both USB buses look like one from outside.
        const bool asked =
            busType == AllBuses || busType == type || (busType == VAK_UsbBus && type == VAK_SecondaryUsbBus);
        if (!asked) continue;
        if (VAK_Device* device = bus->getDeviceById(uniqueId)) return device;
    }
    return nullptr;
}

VAK_Device* VAK_VakLibrary::lockDeviceById(const std::string& uniqueId)
{
    VAK_MutexLocker locker(*this);
    for (const auto& [type, bus] : buses) {
        VAK_MutexLocker busLocker(*bus); // else the device could go before it is locked
        if (VAK_Device* device = bus->getDeviceById(uniqueId)) {
            device->lock();
            return device;
        }
    }
    return nullptr;
}

VAK_Device* VAK_VakLibrary::waitForDevice(const std::string& uniqueId, int milliseconds, bool relay, bool locked)
{
    VAK_Device* device = nullptr;
    {
        DeviceWaiter waiter(*this, uniqueId, relay); // before the lookup, so that none slips through in between
        device = getDeviceById(uniqueId);
        if (!device) device = waiter.wait(milliseconds);
    }
    if (!device || !locked) return device;
    // Only a listed device can't go before it is locked, and some buses list it after the notice.
    const VAK_ElapsedTimer sinceNotice;
    do
        device = lockDeviceById(uniqueId);
    while (!device && sinceNotice.elapsedMilliseconds() < kListingTime && VAK_Thread::sleep(1));
    return device;
}

bool VAK_VakLibrary::containsDevice(VAK_Device* device)
{
    VAK_MutexLocker locker(*this);
    return std::any_of(buses.begin(), buses.end(),
                       [device](const auto& entry) { return entry.second->containsDevice(device); });
}

void VAK_VakLibrary::removeAllDevices()
{
    VAK_MutexLocker locker(*this);
    for (const auto& [type, bus] : buses)
        bus->removeAllDevices();
}

void VAK_VakLibrary::deleteDestroyedDevices()
{
    VAK_MutexLocker locker(*this);
    for (const auto& [type, bus] : buses)
        bus->deleteDestroyedDevices();
}

bool VAK_VakLibrary::createBus(int busType)
{
    VAK_MutexLocker locker(*this);
    if (hasBus(busType)) return true;
    std::unique_ptr<VAK_Bus> bus = makeBus(busType);
    if (!bus) return false;
    bus->addDeviceFoundListener(this);
    bus->addHotPlugListener(this);
    buses[busType] = std::move(bus);
    lastEnumerateResults[busType] = -1;
    return true;
}

bool VAK_VakLibrary::hasBus(int busType)
{
    VAK_MutexLocker locker(*this);
    return buses.count(busType) != 0;
}

void VAK_VakLibrary::deleteBus(int busType)
{
    std::unique_ptr<VAK_Bus> bus;
    {
        VAK_MutexLocker locker(*this);
        const auto found = buses.find(busType);
        if (found == buses.end()) return;
        bus = std::move(found->second);
        buses.erase(found);
    }
    releaseBus(std::move(bus));
}

VAK_BusConfiguration* VAK_VakLibrary::getBusConfiguration(int busType)
{
    VAK_MutexLocker locker(*this);
    const auto found = buses.find(busType);
    return found == buses.end() ? nullptr : found->second->getConfiguration();
}

void VAK_VakLibrary::addEnumerateListener(CallBackEnumerate* listener)
{
    enumerateListeners.addListener(listener);
}

void VAK_VakLibrary::removeEnumerateListener(CallBackEnumerate* listener)
{
    enumerateListeners.removeListener(listener);
}

void VAK_VakLibrary::lockAllDevices()
{
    lock();
    for (const auto& [type, bus] : buses)
        bus->lockAllDevices();
}

bool VAK_VakLibrary::tryLockAllDevices()
{
    if (!tryLock()) return false;
    for (auto bus = buses.begin(); bus != buses.end(); ++bus) {
        if (bus->second->tryLockAllDevices()) continue;
        while (bus != buses.begin())
            (--bus)->second->unlockAllDevices();
        unlock();
        return false;
    }
    return true;
}

void VAK_VakLibrary::unlockAllDevices()
{
    for (auto bus = buses.rbegin(); bus != buses.rend(); ++bus)
        bus->second->unlockAllDevices();
    unlock();
}

void VAK_VakLibrary::onDeviceFound(int busType, int index, const std::string& description, const std::string& place)
{
    enumerateListeners.notify(&CallBackEnumerate::onDeviceFound, busType, index, description, place);
}

bool VAK_VakLibrary::onDevicePlugged(VAK_Device* device, unsigned reason, int busType, const std::string& name,
                                     const std::string& place)
{
    bool awaited = false;
    bool relay = true;
    {
        const std::string uniqueId = device->getUniqueId();
        VAK_MutexLocker locker(waitersMutex);
        for (DeviceWaiter* waiter : waiters) {
            if (waiter->uniqueId != uniqueId) continue;
            awaited = true;
            relay = waiter->relay;
            waiter->device = device;
            waiter->condition.wakeAll();
        }
    }
    if (!relay) return true;
    return hotPlugListeners.notify(&VAK_Bus::CallBackHotPlug::onDevicePlugged, device, reason, busType, name, place) ||
           awaited;
}

bool VAK_VakLibrary::onDeviceUnplugged(VAK_Device* device, int busType)
{
    return hotPlugListeners.notify(&VAK_Bus::CallBackHotPlug::onDeviceUnplugged, device, busType);
}

void VAK_VakLibrary::onDeviceListChanged()
{
    notifyDeviceListChanged();
}
