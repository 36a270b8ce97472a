#include "simulators/SimulatedDevice.h"

#include <gtest/gtest.h>

namespace {

struct StateLog : VAK_Device::DeviceStateChangeListener
{
    void onDeviceStateChanged(VAK_Device* device, int, int newState) override
    {
        states.push_back(newState);
        if (removeAt == newState) device->removeStateChangeListener(this);
    }
    std::vector<int> states;
    int removeAt = -1;
};

struct Disconnector : VAK_Device::DeviceStateChangeListener
{
    void onDeviceStateChanged(VAK_Device* device, int, int newState) override
    {
        if (newState == VAK_Device::Open) device->close(VAK_Device::Disconnected);
    }
};

using States = std::vector<int>;

} // namespace

TEST(VAK_Device, OpensAccordingToItsState)
{
    using Device = VAK_Device;
    constexpr int kNone = -1; // no error is recorded
    const struct
    {
        int state;
        bool full;
        bool opens;
        const char* calls;
        int newState;
        int error;
    } cases[] = {
        {Device::Closed, true, true, "ci", Device::Open, kNone},
        {Device::Closed, false, true, "ci", Device::OpenPartial, kNone},
        {Device::NotInitialised, true, true, "i", Device::Open, kNone},
        {Device::NeedsUpgrade, true, true, "i", Device::Open, kNone},
        {Device::Open, true, true, "", Device::Open, VAK_DeviceAlreadyOpen},
        {Device::Open, false, true, "i", Device::OpenPartial, kNone},
        {Device::OpenPartial, false, true, "", Device::OpenPartial, VAK_DeviceAlreadyOpen},
        {Device::OpenPartial, true, true, "i", Device::Open, kNone},
        {Device::Disconnected, true, true, "ci", Device::Open, kNone},
        {Device::Destroyed, true, false, "", Device::Destroyed, VAK_DeviceDisconnected},
        {Device::Busy, true, false, "", Device::Busy, VAK_DeviceUsedByOtherProgram},
        {99, true, false, "", 99, VAK_UnknownError},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.state);
        SimulatedDevice device("A");
        device.setState(test.state);
        createError(kNone);
        EXPECT_EQ(device.open(test.full), test.opens);
        EXPECT_EQ(device.calls, test.calls);
        EXPECT_EQ(device.getState(), test.newState);
        EXPECT_EQ(lastError(), test.error);
    }
}

TEST(VAK_Device, FailedOpeningKeepsWhatWasReached)
{
    Disconnector disconnector;
    SimulatedDevice device("A");
    device.connectError = VAK_DeviceUsedByOtherProgram;
    EXPECT_FALSE(device.open(true));
    EXPECT_EQ(device.getState(), VAK_Device::Closed);
    EXPECT_EQ(lastError(), VAK_DeviceUsedByOtherProgram);
    device.connectError = VAK_NoError;
    device.initialiseError = VAK_CommunicationError;
    EXPECT_FALSE(device.open(true));
    EXPECT_EQ(device.getState(), VAK_Device::NotInitialised);
    device.initialiseError = VAK_NoError;
    device.addStateChangeListener(&disconnector);
    EXPECT_FALSE(device.open(true)) << "it went in the moment in which it was open";
    EXPECT_EQ(device.getState(), VAK_Device::Disconnected);
}

TEST(VAK_Device, TellsEveryChangeOfStateOnce)
{
    StateLog log, leaving;
    leaving.removeAt = 1;
    {
        SimulatedDevice device("A");
        device.addStateChangeListener(nullptr);
        device.addStateChangeListener(&leaving);
        device.addStateChangeListener(&log);
        device.open(true);
        device.close();
        device.close();
        device.setState(VAK_Device::Destroyed);
        device.setState(VAK_Device::Closed);
        EXPECT_EQ(device.getState(), VAK_Device::Destroyed);
    }
    EXPECT_EQ(log.states, (States{1, 5, 0, 12}));
    EXPECT_EQ(leaving.states, States{1});

    {
        SimulatedDevice device("B"); // goes without a word of its bus
        device.addStateChangeListener(&log);
    }
    EXPECT_EQ(log.states, (States{1, 5, 0, 12, 12}));
}

TEST(VAK_Device, SendsAgainAfterItCameBack)
{
    SimulatedDevice device("A", 3);
    device.open(true);
    device.universe(0).setMode(VAK_DmxUniverse::Output);
    device.universe(2).setMode(VAK_DmxUniverse::InputEvents);
    const VAK_DmxSecurisedBuffer frame(512);
    EXPECT_TRUE(device.universe(0).sendDmx(frame));

    // Unplugged, found closed, closed again by its host.
    device.setState(VAK_Device::Disconnected);
    device.close();
    device.close();
    EXPECT_EQ(device.universe(0).getMode(), VAK_DmxUniverse::Unassigned);
    EXPECT_FALSE(device.universe(0).sendDmx(frame));

    device.open(true);
    EXPECT_TRUE(device.universe(0).sendDmx(frame));
    EXPECT_EQ(device.universe(0).takeFrames().size(), 2u);
    EXPECT_EQ(device.universe(1).getMode(), VAK_DmxUniverse::Unassigned);
    EXPECT_EQ(device.universe(2).getMode(), VAK_DmxUniverse::InputEvents);
}

TEST(VAK_DmxIoInterface, MakesUniversesOnRequest)
{
    SimulatedDevice device("A", 3);
    VAK_DmxUniverse* universe = device.getUniverse(2);
    ASSERT_NE(universe, nullptr);
    EXPECT_EQ(device.getUniverse(2), universe);
    EXPECT_EQ(device.getUniverse(3), nullptr);
    EXPECT_EQ(lastError(), VAK_OutOfBounds);
    EXPECT_EQ(device.findInterface<VAK_DmxIoInterface>(), &device);
}
