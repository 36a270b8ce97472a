#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

// The input ports and function buttons of one of the maker's USB interfaces, which reports them in N bytes: first the
// ports, then the buttons, a bit cleared while active. A part of its device; the model's description names the buttons.
// Any thread may ask as often as it likes: the device is read once in 10 ms at most, unless the model's own refresh
// does it each time (Kavel5).
template <std::size_t N>
class VAK_UsbIoPortDevice : public VAK_IoPortInterface
{
public:
    explicit VAK_UsbIoPortDevice(VAK_KorUsbDevice* device) : device(device)
    {
        states.fill(kIdle);
        device->offerInterface(InterfaceId, this);
    }

    bool getInputPorts(int& ports) override
    {
        std::uint8_t active = 0;
        if (!readActive(PortsByte, active)) return false;
        ports = active;
        return true;
    }
    int getInputPortMask() override { return device->getModel().inputPortMask; }

    int getButtonCount() override
    {
        const auto& names = device->getModel().buttons;
        return static_cast<int>(std::find(names.begin(), names.end(), nullptr) - names.begin());
    }
    std::string getButtonName(int index) override
    {
        return isButtonIndex(index, VAK_UsbIoPortDevice::getButtonCount()) ? device->getModel().buttons[index] : "";
    }
    bool getButtonState(int index, bool& pressed) override
    {
        std::uint8_t active = 0;
        if (!isButtonIndex(index, kButtonBits) || !readActive(ButtonsByte + index / 8, active)) return false;
        pressed = (active >> index % 8 & 1) != 0;
        return true;
    }

    int getOutputPortCount() override { return 0; }
    std::string getOutputPortName(int) override { return {}; }
    int getOutputPortMask(int) override { return 0; }
    bool setOutputPort(int, int, int) override
    {
        createError(VAK_NotSupported);
        return false;
    }

    bool refresh() override
    {
        VAK_MutexLocker locker(device);
        if (fresh && sinceRead.elapsedMilliseconds() < kRefreshInterval) return true;
        fresh = false;
        if (!device->checkTransferReady(false)) return false;
        std::array<std::uint8_t, N> received = states; // what the answer lacks stays as it was
        std::uint32_t count = 0;
        if (!device->readControlTransfert({kPortsRequest, 0, 0, received.data(), received.size(), &count})) {
            device->handleLastUsbError();
            return false;
        }
        states = received;
        sinceRead.restart();
        return fresh = true;
    }

protected:
    enum StateByte { PortsByte, ButtonsByte };

    // One of the N bytes, inverted.
    bool readActive(std::size_t byte, std::uint8_t& active)
    {
        VAK_MutexLocker locker(device);
        if (!refresh()) return false;
        active = static_cast<std::uint8_t>(~states[byte]);
        return true;
    }

    std::array<std::uint8_t, N> states; // as refresh has read them; guarded by the device's lock

private:
    static constexpr std::uint8_t kPortsRequest = 8;
    static constexpr std::uint64_t kRefreshInterval = 10; // milliseconds
    static constexpr std::uint8_t kIdle = 0xFF;
    static constexpr int kButtonBits = N > 2 ? 16 : 8;

    bool isButtonIndex(int index, int count)
    {
        const bool hasButtons = device->getModel().buttons[0] != nullptr;
        if (hasButtons && index >= 0 && index < count) return true;
        createError(hasButtons ? VAK_OutOfBounds : VAK_NotSupported);
        return false;
    }

    VAK_KorUsbDevice* const device;
    VAK_ElapsedTimer sinceRead;
    bool fresh = false;
};
