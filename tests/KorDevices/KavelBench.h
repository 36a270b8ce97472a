#pragma once

#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"
#include "simulators/WaitUntil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <string>
#include <vector>

// A Kavel7A named "STAGE" in a USB socket, and the library's device for it, open.
class KavelBench : public testing::Test
{
protected:
    explicit KavelBench(int clockSpeed = 1) : clock(clockSpeed) {}

    void SetUp() override
    {
        registerUsbModels();
        std::memcpy(hardware->parameters.data() + 12, "STAGE", 5);
        usb.plug(hardware);
        bus = std::make_unique<VAK_WinUsbBus>(usb);
        ASSERT_TRUE(bus->enumerate(VAK_KeptFirmware::all()));
        device = dynamic_cast<VAK_Kavel7A*>(bus->getDevice(0));
        ASSERT_TRUE(device && device->open(true));
        hardware->takeTransfers();
    }

    // The vendor requests since the last call, as "request(value)", reads marked with "<".
    std::vector<std::string> takeRequests()
    {
        std::vector<std::string> requests;
        for (const SimulatedUsbDevice::Transfer& transfer : hardware->takeTransfers())
            if (transfer.endpoint == 0)
                requests.push_back((transfer.request.fromDevice ? "<" : "") + std::to_string(transfer.request.request) +
                                   "(" + std::to_string(transfer.request.value) + ")");
        return requests;
    }

    FastClock clock;
    SimulatedUsb usb;
    std::shared_ptr<SimulatedInterface> hardware = std::make_shared<SimulatedInterface>();
    std::unique_ptr<VAK_WinUsbBus> bus;
    VAK_Kavel7A* device = nullptr;
};

// The same where the hardware restarts or doesn't answer: nobody waits for that as long as it takes.
class FastKavelBench : public KavelBench
{
protected:
    FastKavelBench() : KavelBench(20) {}
};
