/*
 * Stands in for a hardware bus, so that tests decide when devices appear, vanish or fail to
 * enumerate. A device enters by attach, where it waits for enumerate to probe it, or by plug,
 * which probes it at once; both paths end in list, which keeps the device vector and the index of
 * the base class in step. The bus owns its devices, and its own mutex guards both vectors.
 */
#pragma once

#include "devices/VAK_VakLibrary.h"
#include "devices/kor/VAK_KorBus.h"
#include "runtime/VAK_Error.h"
#include "simulators/SimulatedDevice.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

// A bus without wires. Devices attached to it are found at the next enumeration; those plugged in are there at once,
// with the notices that a real bus gives.
class SimulatedBus : public VAK_KorBus
{
public:
    explicit SimulatedBus(int busType = VAK_UsbBus) : VAK_Object("SimulatedBus"), busType(busType) {}
    ~SimulatedBus() override { SimulatedBus::removeAllDevices(); }

    // Registers a simulated transport with the library.
    static void install(int busType)
    {
        // The library owns the bus, and the map keeps a plain pointer to it, good only as long as
        // the library keeps the bus. Making another bus of the same type replaces the entry, and
        // asking for a type before its bus is made throws.
        VAK_VakLibrary::registerBus(busType, [busType] {
            auto bus = std::make_unique<SimulatedBus>(busType);
            madeBuses[busType] = bus.get();
            return bus;
        });
    }
    // The bus that the library has made of it, and owns.
    static SimulatedBus& made(int busType) { return *madeBuses.at(busType); }

    // The error with which enumerating fails from now on, 0 for none.
    std::atomic<int> enumerateError{VAK_NoError};

    // How often somebody has looked for a device by its id.
    std::atomic<int> lookUps{0};

    // The returned pointer stays good while the device waits, but enumerate deletes a device that
    // its probe turns down.
    SimulatedDevice* attach(std::unique_ptr<SimulatedDevice> device)
    {
        VAK_MutexLocker locker(*this);
        attached.push_back(std::move(device));
        return attached.back().get();
    }

    bool plug(std::unique_ptr<SimulatedDevice> device)
    {
        unsigned reason = 0;
        if (!probeDevice(device.get(), reason, VAK_KeptFirmware::all())) return false;
        notifyDevicePlugged(device.get(), reason, device->getUniqueId(), "Simulated");
        // After the notice, like the Art-Net bus.
        {
            // The lock ends with this block, so the list-changed notice goes out without it and
            // finds the device listed.
            VAK_MutexLocker locker(*this);
            list(std::move(device));
        }
        notifyDeviceListChanged();
        return true;
    }

    bool unplug(const std::string& uniqueId)
    {
        VAK_MutexLocker locker(*this);
        const auto found = std::find_if(devices.begin(), devices.end(),
                                        [&](const auto& device) { return device->getUniqueId() == uniqueId; });
        if (found == devices.end()) return false;
        // The device leaves the vector and the index before it is closed and the notices go out,
        // so a listener that counts devices no longer sees it, while the pointer in the notice is
        // still good.
        std::unique_ptr<SimulatedDevice> device = std::move(*found);
        devices.erase(found);
        eraseDeviceIndex(uniqueId);
        device->close(VAK_Device::Disconnected);
        notifyDeviceUnplugged(device.get());
        destroyDevice(std::move(device));
        notifyDeviceListChanged();
        return true;
    }

    bool enumerate(VAK_KeptFirmware kept) override
    {
        VAK_MutexLocker locker(*this);
        deleteDestroyedDevices();
        // A failure leaves the attached devices waiting, and a later enumeration can still find
        // them.
        if (enumerateError != VAK_NoError) {
            createError(enumerateError);
            return false;
        }
        // Emptying the vector first means that a device is probed once. The notice goes out for a
        // refused device too.
        for (std::unique_ptr<SimulatedDevice>& device : std::exchange(attached, {})) {
            unsigned reason = 0;
            const bool isKept = probeDevice(device.get(), reason, kept);
            notifyDeviceFound(reason, device->getUniqueId(), "Simulated");
            if (isKept) list(std::move(device));
        }
        return true;
    }

    unsigned getDeviceCount() override
    {
        VAK_MutexLocker locker(*this);
        return devices.size();
    }
    VAK_Device* getDevice(unsigned index) override
    {
        VAK_MutexLocker locker(*this);
        return index < devices.size() ? devices[index].get() : nullptr;
    }
    VAK_Device* getDeviceById(const std::string& uniqueId) override
    {
        ++lookUps;
        return VAK_KorBus::getDeviceById(uniqueId);
    }
    bool containsDevice(VAK_Device* wanted) override
    {
        VAK_MutexLocker locker(*this);
        // Compares addresses only, so the pointer asked about is not followed.
        return std::any_of(devices.begin(), devices.end(),
                           [wanted](const auto& device) { return device.get() == wanted; });
    }
    void removeAllDevices() override
    {
        VAK_MutexLocker locker(*this);
        clearDeviceIndex();
        for (std::unique_ptr<SimulatedDevice>& device : std::exchange(devices, {})) {
            device->close(VAK_Device::Closed);
            destroyDevice(std::move(device));
        }
    }
    int getBusType() override { return busType; }

private:
    void list(std::unique_ptr<SimulatedDevice> device)
    {
        // The size before the push is the index that the device is about to get, and the id has to
        // be read before the device is moved away.
        insertDeviceIndex(device->getUniqueId(), devices.size());
        devices.push_back(std::move(device));
    }

    static inline std::map<int, SimulatedBus*> madeBuses;

    const int busType;
    std::vector<std::unique_ptr<SimulatedDevice>> attached;
    std::vector<std::unique_ptr<SimulatedDevice>> devices;
};
