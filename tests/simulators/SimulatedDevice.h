#pragma once

#include "devices/VAK_Device.h"
#include "devices/dmx/VAK_DmxIoInterface.h"
#include "runtime/VAK_Error.h"

#include <algorithm>
#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

// A DMX universe that keeps what it was sent.
class SimulatedUniverse : public VAK_DmxUniverse
{
public:
    using Frame = std::vector<uint8_t>;

    explicit SimulatedUniverse(VAK_Device& device)
        : VAK_Object("SimulatedUniverse"), VAK_DmxUniverse({512, true, true}), device(device)
    {
    }

    bool sendDmx(const VAK_DmxSecurisedBuffer& buffer) override
    {
        VAK_MutexLocker locker(device);
        if (!device.isOpen() || mode != Output) {
            createError(VAK_UsageError);
            return false;
        }
        ++frameCount;
        std::lock_guard<std::mutex> guard(framesMutex);
        frames.emplace_back(std::min(buffer.size(), getChannelCount()));
        buffer.getValues(frames.back().data(), frames.back().size());
        return true;
    }

    unsigned getSize() override { return 512; }
    int getKindCode() override { return 1; }
    bool setMode(int newMode) override
    {
        VAK_MutexLocker locker(device);
        if (!device.isOpen() || !hasCapability(newMode)) {
            createError(VAK_NotSupported);
            return false;
        }
        mode = newMode;
        return true;
    }

    // Everything sent since the last call.
    std::vector<Frame> takeFrames()
    {
        std::lock_guard<std::mutex> guard(framesMutex);
        return std::exchange(frames, {});
    }

private:
    VAK_Device& device;
    std::mutex framesMutex;
    std::vector<Frame> frames;
};

// A device with DMX lines and nothing behind them. Its opening can be made to fail; setState plays what else may happen
// to a device.
class SimulatedDevice : public VAK_Device, public VAK_DmxIoInterface
{
public:
    explicit SimulatedDevice(std::string uniqueId, unsigned universeCount = 1, int busType = 0)
        : VAK_Object("SimulatedDevice"), uniqueId(std::move(uniqueId)), universeCount(universeCount), busType(busType)
    {
    }

    // The error with which opening fails from now on, 0 for none: while connecting, or while initialising.
    std::atomic<int> connectError{VAK_NoError};
    std::atomic<int> initialiseError{VAK_NoError};
    std::atomic<int> productType{0};
    // What else happens while it connects.
    std::function<void()> whileConnecting;
    // What was asked of it, a letter each: c connect, i initialise.
    std::string calls;

    SimulatedUniverse& universe(unsigned index) { return *static_cast<SimulatedUniverse*>(getUniverse(index)); }

    bool hasInterface(int id) override { return id == VAK_DmxIoInterfaceId; }
    VAK_Interface* getInterface(int id) override { return hasInterface(id) ? this : nullptr; }
    int getProductType() override { return productType; }
    std::string getUniqueId() override { return uniqueId; }
    int getBusType() override { return busType; }
    VAK_WString getDeviceName() override { return VAK_WString(uniqueId); }

    unsigned getUniverseCount() override { return universeCount; }
    bool isDmxReady() override { return isOpen(); }
    bool applyDmxTimings() override { return true; }

protected:
    bool connect(bool) override
    {
        if (whileConnecting) whileConnecting();
        return answer('c', connectError);
    }
    bool initialize(bool) override { return answer('i', initialiseError); }
    std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned) override
    {
        return std::make_unique<SimulatedUniverse>(*this);
    }

private:
    bool answer(char call, int error)
    {
        calls += call;
        if (error == VAK_NoError) return true;
        createError(error);
        return false;
    }

    const std::string uniqueId;
    const unsigned universeCount;
    const int busType;
};
