#include "app/ORV.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "KorDevices/KorNet/KorNetModels.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "simulators/FastClock.h"
#include "simulators/SimulatedEthernet.h"
#include "simulators/WaitUntil.h"
#include "tests/main/PrivateNetwork.h"

#include <gtest/gtest.h>

namespace {

// The program with one interface on the network, playing.
TEST(EthernetOutputTest, LightFollowsTheInterfaceWithoutAClick)
{
    if (!hasPrivateNetwork()) GTEST_SKIP() << "it would poll the real network";
    VAK_VakLibrary::deleteInstance(); // another test's
    const FastClock clock(5);
    const LoopbackAdapter adapter;
    SimulatedEthernet hardware("Kavel7BNet");
    theApp()->replaceShow(std::make_unique<CORVShow>());
    registerEthernetBus();
    ASSERT_TRUE(
        waitUntil([] { return theApp()->initDmxInterface() && theApp()->getDmxInterface()->getLibraryDevice(0); }));
    DmxInterface& interfaces = *theApp()->getDmxInterface();
    VAK_Device* device = interfaces.getLibraryDevice(0);
    ASSERT_TRUE(interfaces.openDevice(device, true));

    const auto arrives = [&](uchar level) {
        {
            const QORVTimerLocker locker("the test");
            theApp()->currentShow()->SetDmxValue({1, 1}, level);
        }
        return waitUntil([&] { return !hardware.levels(0).empty() && hardware.levels(0)[0] == level; });
    };
    {
        const QORVTimer playback([] { theApp()->processTask(); });
        EXPECT_TRUE(arrives(255));
        hardware.dropLink();
        EXPECT_TRUE(arrives(100));
        hardware.moveTo(3);
        EXPECT_TRUE(arrives(50));
    }
    interfaces.closeDevice(device);
    EXPECT_TRUE(waitUntil([&] { return !hardware.state()->linked; }));
    EXPECT_EQ(hardware.state()->mode, 3);
    EXPECT_EQ(hardware.snapshot().commands.back(), 60);
    VAK_VakLibrary::deleteInstance();
    theApp()->replaceShow(nullptr);
}

} // namespace
