#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "runtime/VAK_Error.h"
#include "simulators/WaitUntil.h"
#include "tests/app/SimulatedBuses.h"

#include <chrono>
#include <future>
#include <gtest/gtest.h>
#include <thread>

namespace {

using namespace std::chrono_literals;

// The application with one simulated interface of two universes, and ticks made by hand.
class OutputTest : public testing::Test
{
protected:
    OutputTest()
    {
        device = startWithSimulatedUsb().attach(std::make_unique<SimulatedDevice>("KOR:TEST:1", 2));
        theApp()->initDmxInterface();
        EXPECT_TRUE(theApp()->getDmxInterface()->openDevice(device, true));

        auto show = std::make_unique<CORVShow>();
        show->SetNbUnivers(3);
        for (int universe = 1; universe <= 3; ++universe)
            show->SetDmxValue(CDmxAddr(7, universe), 10 * universe);
        theApp()->replaceShow(std::move(show));
    }
    ~OutputTest() override
    {
        theApp()->getDmxInterface()->closeDevice(device);
        VAK_VakLibrary::deleteInstance();
        theApp()->replaceShow(nullptr);
    }

    static void tick()
    {
        const QORVTimerLocker locker("tick");
        theApp()->processTask();
    }
    // Until the interface has done what the tick gave it.
    static void tickAndWait()
    {
        tick();
        EXPECT_TRUE(waitUntil([] { return theApp()->getDmxInterface()->isIdle(); }));
    }
    size_t framesOf(unsigned universe) { return device->universe(universe).takeFrames().size(); }

    SimulatedDevice* device;
};

TEST_F(OutputTest, SendsEachUniverseThatTheInterfaceHas)
{
    tickAndWait();
    for (unsigned universe = 0; universe < 2; ++universe) {
        const auto frames = device->universe(universe).takeFrames();
        ASSERT_EQ(frames.size(), 1u);
        EXPECT_EQ(frames[0][6], 10 * (universe + 1));
    }
}

TEST_F(OutputTest, OpensAFailedInterfaceOnEverySixthTick)
{
    framesOf(0);
    device->close(VAK_Device::Disconnected);
    device->connectError = VAK_DeviceDisconnected;
    device->calls.clear();
    std::vector<int> attempts;
    for (int i = 1; i <= 25; ++i) {
        const size_t before = device->calls.size();
        tickAndWait();
        if (device->calls.size() != before) attempts.push_back(i);
    }
    EXPECT_EQ(attempts, (std::vector<int>{6, 12, 18, 24}));
    EXPECT_EQ(framesOf(0), 0u);

    // Once it opens, the light is back with the next tick, on every universe.
    device->connectError = VAK_NoError;
    for (int i = 0; i < 5; ++i)
        tickAndWait();
    EXPECT_EQ(framesOf(0), 0u);
    tickAndWait();
    EXPECT_EQ(framesOf(0), 1u);
    EXPECT_EQ(framesOf(1), 1u);
}

TEST_F(OutputTest, AHangingInterfaceGetsTheNewestFrameWhenItIsBack)
{
    {
        const VAK_MutexLocker hanging(*device);
        for (int level = 100; level <= 200; ++level) {
            const QORVTimerLocker locker("the test");
            theApp()->currentShow()->SetDmxValue({7, 1}, level);
            tick();
        }
    }
    ASSERT_TRUE(waitUntil([] { return theApp()->getDmxInterface()->isIdle(); }));
    const auto frames = device->universe(0).takeFrames();
    ASSERT_GE(frames.size(), 1u);
    EXPECT_LE(frames.size(), 2u); // the first may have been on its way
    EXPECT_EQ(frames.back()[6], 200);
}

// Connecting can take seconds; neither the show nor the window may stand still for so long.
TEST_F(OutputTest, TicksGoOnWhileAnInterfaceIsOpened)
{
    device->close(VAK_Device::Disconnected);
    std::promise<void> ticked;
    device->whileConnecting = [&] { EXPECT_EQ(ticked.get_future().wait_for(60s), std::future_status::ready); };
    for (int i = 0; i < 5; ++i)
        tickAndWait();
    for (int i = 0; i < 20; ++i)
        tick();
    ticked.set_value();
    tickAndWait();
    EXPECT_TRUE(device->isOpen());
}

TEST(QORVTimerTest, TicksEndWithTheClock)
{
    constexpr int kTicks = 3;
    std::promise<void> enough;
    int ticks = 0;
    const auto start = QORVTimer::Clock::now();
    {
        const QORVTimer clock([&] {
            if (++ticks == kTicks) enough.set_value();
        });
        enough.get_future().wait();
    }
    EXPECT_GE(QORVTimer::Clock::now() - start, kTicks * 40ms);
    const int count = ticks;
    std::this_thread::sleep_for(60ms);
    EXPECT_EQ(ticks, count);
}

TEST(QORVTimerTest, DelaysDontAddUpAndNothingIsCaughtUp)
{
    const QORVTimer::Clock::time_point due;
    EXPECT_EQ(QORVTimer::nextTick(due, due + 5ms), due + 40ms);
    EXPECT_EQ(QORVTimer::nextTick(due, due + 39ms), due + 40ms);
    EXPECT_EQ(QORVTimer::nextTick(due, due + 100ms), due + 100ms);
}

} // namespace
