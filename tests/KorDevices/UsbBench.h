#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "runtime/VAK_Error.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"
#include "simulators/WaitUntil.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// A USB bus with a simulated interface of any model, and the library's device for it. Stand-ins are accepted.
class UsbBench : public testing::Test
{
protected:
    explicit UsbBench(int clockSpeed = 20);
    ~UsbBench() override;

    // Plugs the hardware in, lists it and opens its device. Use with ASSERT_TRUE.
    testing::AssertionResult plugAndOpen(const std::string& model);
    testing::AssertionResult plugAndOpen(std::shared_ptr<SimulatedInterface> interface);
    // With its devices.
    void removeBus();

    // The vendor requests since the last call, as "request(value)", reads marked with "<".
    std::vector<std::string> takeRequests();
    // Throws when the device has no such item.
    VAK_SettingItem& item(const std::string& name);

    FastClock clock;
    SimulatedUsb usb;
    std::shared_ptr<SimulatedInterface> hardware;
    std::unique_ptr<VAK_WinUsbBus> bus;
    std::unique_ptr<VAK_UsbDevice> unlisted; // of a model that the bus can make but doesn't list
    VAK_KorUsbDevice* device = nullptr;
};
