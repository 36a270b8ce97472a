#pragma once

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "runtime/VAK_Error.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedEthernet.h"
#include "simulators/WaitUntil.h"

#include <gtest/gtest.h>

#include <list>
#include <mutex>

// The Ethernet bus on the loopback network, with simulated interfaces that are listed as they announce themselves.
class NetBench : public testing::Test, private VAK_Bus::CallBackHotPlug, private VAK_Bus::CallBackOnDeviceFound
{
protected:
    using Bytes = SimulatedEthernet::Bytes;
    using Fault = SimulatedEthernet::Fault;

    // On a fast clock a busy machine can make an answer miss its time: only tests that try again use one.
    explicit NetBench(int clockSpeed = 1) : clock(clockSpeed) {}
    void SetUp() override;
    void TearDown() override;

    SimulatedEthernet& add(const std::string& model);
    // Sets `hardware` and `device`.
    bool plug(SimulatedEthernet& added);
    bool plugAndOpen(const std::string& model);
    // Sends a new frame on each universe, and opens a failed device as the playback does, until the hardware has it.
    testing::AssertionResult playFrame();
    // Of the command link, without keep-alives, once the last one has arrived.
    std::vector<int> takeCommandsUpTo(int last);
    // What the listeners have heard.
    std::vector<std::string> getEvents();

    static Bytes pattern(std::size_t size);

    FastClock clock;
    LoopbackAdapter adapter;
    std::list<SimulatedEthernet> interfaces;
    std::unique_ptr<VAK_KorNetBus> bus;
    SimulatedEthernet* hardware = nullptr;
    VAK_KorNetDevice* device = nullptr;
    std::atomic<bool> acceptsDevices{true};
    std::atomic<bool> letsDevicesGo{false};

private:
    void onDeviceFound(int, int reason, const std::string& description, const std::string& place) override;
    bool onDevicePlugged(VAK_Device*, unsigned reason, int, const std::string& name, const std::string& place) override;
    bool onDeviceUnplugged(VAK_Device* gone, int) override;
    void onDeviceListChanged() override { hear("changed"); }
    void hear(const std::string& event);

    std::mutex eventsMutex;
    std::vector<std::string> events;
    int frameNumber = 0;
};

class FastNetBench : public NetBench
{
protected:
    FastNetBench() : NetBench(10) {}
};

// The call returns false and records this error.
#define EXPECT_FAILS(call, error)                                                                                      \
    do {                                                                                                               \
        createError(VAK_NoError);                                                                                      \
        EXPECT_FALSE(call);                                                                                            \
        EXPECT_EQ(lastError(), error);                                                                                 \
    } while (false)
