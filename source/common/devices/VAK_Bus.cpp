#include "devices/VAK_Bus.h"

#include "devices/VAK_Device.h"

VAK_Bus::VAK_Bus() : VAK_Object("VAK_Bus") {}

VAK_Bus::~VAK_Bus()
{
    VAK_Bus::deleteDestroyedDevices();
}

VAK_Device* VAK_Bus::getDeviceById(const std::string& uniqueId)
{
    VAK_MutexLocker locker(*this);
    const auto found = deviceIndex.find(uniqueId);
    return found == deviceIndex.end() ? nullptr : getDevice(found->second);
}

void VAK_Bus::addDeviceFoundListener(CallBackOnDeviceFound* listener)
{
    deviceFoundListeners.addListener(listener);
}

void VAK_Bus::removeDeviceFoundListener(CallBackOnDeviceFound* listener)
{
    deviceFoundListeners.removeListener(listener);
}

void VAK_Bus::addHotPlugListener(CallBackHotPlug* listener)
{
    hotPlugListeners.addListener(listener);
}

void VAK_Bus::removeHotPlugListener(CallBackHotPlug* listener)
{
    hotPlugListeners.removeListener(listener);
}

bool VAK_Bus::isHotPlugListener(CallBackHotPlug* listener)
{
    return hotPlugListeners.hasListener(listener);
}

void VAK_Bus::lockAllDevices()
{
    lock();
    for (unsigned i = 0; i < getDeviceCount(); ++i)
        if (VAK_Device* device = getDevice(i)) device->lock();
}

bool VAK_Bus::tryLockAllDevices()
{
    if (!tryLock()) return false;
    for (unsigned i = 0; i < getDeviceCount(); ++i) {
        VAK_Device* device = getDevice(i);
        if (!device || device->tryLock()) continue;
        while (i-- > 0)
            if (VAK_Device* locked = getDevice(i)) locked->unlock();
        unlock();
        return false;
    }
    return true;
}

void VAK_Bus::unlockAllDevices()
{
    for (unsigned i = 0; i < getDeviceCount(); ++i)
        if (VAK_Device* device = getDevice(i)) device->unlock();
    unlock();
}

void VAK_Bus::deleteDestroyedDevices()
{
    std::vector<std::unique_ptr<VAK_Device>> devices;
    {
        VAK_MutexLocker locker(*this);
        devices.swap(destroyedDevices);
    }
    for (auto& device : devices) {
        // An operation that began before the device was taken out of use ends first.
        device->lock();
        device->unlock();
        device.reset();
    }
}

void VAK_Bus::destroyDevice(std::unique_ptr<VAK_Device> device)
{
    VAK_MutexLocker locker(*this);
    device->setState(VAK_Device::Destroyed);
    destroyedDevices.push_back(std::move(device));
}

void VAK_Bus::insertDeviceIndex(const std::string& uniqueId, int index)
{
    VAK_MutexLocker locker(*this);
    for (auto& [id, place] : deviceIndex)
        if (place >= index) ++place;
    deviceIndex[uniqueId] = index;
}

void VAK_Bus::eraseDeviceIndex(const std::string& uniqueId)
{
    VAK_MutexLocker locker(*this);
    const auto found = deviceIndex.find(uniqueId);
    if (found == deviceIndex.end()) return;
    const int index = found->second;
    deviceIndex.erase(found);
    for (auto& [id, place] : deviceIndex)
        if (place >= index) --place;
}

void VAK_Bus::clearDeviceIndex()
{
    VAK_MutexLocker locker(*this);
    deviceIndex.clear();
}

void VAK_Bus::notifyDeviceFound(int index, const std::string& description, const std::string& place)
{
    deviceFoundListeners.notify(&CallBackOnDeviceFound::onDeviceFound, getBusType(), index, description, place);
}

bool VAK_Bus::notifyDevicePlugged(VAK_Device* device, unsigned reason, const std::string& name,
                                  const std::string& place)
{
    return hotPlugListeners.notify(&CallBackHotPlug::onDevicePlugged, device, reason, getBusType(), name, place);
}

bool VAK_Bus::notifyDeviceUnplugged(VAK_Device* device)
{
    return hotPlugListeners.notify(&CallBackHotPlug::onDeviceUnplugged, device, getBusType());
}

void VAK_Bus::notifyDeviceListChanged()
{
    hotPlugListeners.notify(&CallBackHotPlug::onDeviceListChanged);
}
