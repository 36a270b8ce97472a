#include "tests/KorDevices/KorNet/NetBench.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "devices/interfaces/VAK_RtcInterface.h"
#include "host/network/VAK_Network.h"

#include <future>

namespace {

class KorNetSessionTest : public NetBench
{
protected:
    using NetBench::NetBench;
    VAK_FileManagerInterface& files() { return *device->findInterface<VAK_FileManagerInterface>(); }
    VAK_DmxComputedStandAloneInterface& memory()
    {
        return *device->findInterface<VAK_DmxComputedStandAloneInterface>();
    }
};

class PatientKorNetSessionTest : public KorNetSessionTest
{
protected:
    PatientKorNetSessionTest() : KorNetSessionTest(10) {}
};

TEST_F(KorNetSessionTest, NumbersTheChunksOfAFile)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    const std::string longest(32, 'n');
    ASSERT_TRUE(files().writeFile(longest, pattern(33000)));
    std::vector<int> expected{0};
    for (int sequence = 3; sequence <= 127; sequence += 2)
        expected.push_back(sequence);
    expected.insert(expected.end(), {1, 255});
    EXPECT_EQ(hardware->snapshot().sequenceBytes, expected);
    EXPECT_EQ(hardware->snapshot().files[longest], pattern(33000));

    Bytes read;
    EXPECT_FAILS(files().writeFile(longest + "n", read), VAK_UsageError);
    EXPECT_FAILS(files().readFile(longest, read), VAK_UsageError);
    EXPECT_FAILS(files().readFile("missing", read), VAK_FileNotFound);
    for (const std::size_t size : {0, 300, 512, 1025}) {
        const std::string name = "Show1\\" + std::to_string(size);
        ASSERT_TRUE(files().writeFile(name, pattern(size)) && files().readFile(name, read));
        EXPECT_EQ(read, pattern(size));
    }
}

// The device lock keeps the keep-alives from using up the faults.
TEST_F(KorNetSessionTest, AFileArrivesWholeThoughAcknowledgementsAreLateOrLost)
{
    ASSERT_TRUE(plugAndOpen("Bront3ANet"));
    const VAK_MutexLocker locker(*device);
    hardware->state()->faults = {{1, Fault::Late}, {4, Fault::HalfLate}, {7, Fault::Lost}};
    ASSERT_TRUE(files().writeFile("file", pattern(4000)));
    EXPECT_EQ(hardware->snapshot().files["file"], pattern(4000));

    // A surplus acknowledgement would hide that the end of this file is refused.
    hardware->state()->faults = {{1, Fault::Late}, {3, Fault::Wrong}};
    EXPECT_FAILS(files().writeFile("file", pattern(1024)), VAK_CommunicationError);
    EXPECT_TRUE(device->sendAlive());
}

TEST_F(PatientKorNetSessionTest, AFailedTransferSaysSo)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    const VAK_MutexLocker locker(*device);
    ASSERT_TRUE(waitUntil([this] { return device->open(true) && device->updateParameters(true); }));
    hardware->state()->silent = true;
    EXPECT_FAILS(files().writeFile("file", pattern(2000)), VAK_NetworkTimeOut);
}

// The cable and Wi-Fi are in one network. The system reaches the interface by the cable.
TEST_F(KorNetSessionTest, TheLinkDependsOnNoOtherAdapterThanTheFrames)
{
    const VAK_HostAddress mask(255, 0, 0, 0);
    VAK_Network::setLocalNetWorks({{{"cable", {127, 0, 0, 1}, mask}, {"Wi-Fi", {127, 0, 0, 8}, mask}}});
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    const Bytes request = hardware->snapshot().connectRequest;
    EXPECT_EQ(Bytes(&request[10], &request[14]), Bytes({0, 127, 1, 0}));
}

TEST_F(KorNetSessionTest, ABrokenReadLeavesNoData)
{
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    hardware->state()->files["file"] = pattern(2000);
    for (const auto& [fault, error] : {std::pair{Fault::Wrong, VAK_CommunicationError},
                                       {Fault::TooMuchData, VAK_CommunicationError},
                                       {Fault::LinkLost, VAK_DisconnectedByPeer}}) {
        hardware->state()->faults = {{1, fault}};
        Bytes read(1);
        EXPECT_FAILS(files().readFile("file", read), error);
        EXPECT_TRUE(read.empty());
    }
    EXPECT_EQ(device->getState(), VAK_Device::Disconnected);
}

TEST_F(KorNetSessionTest, FramesDontWaitForACommand)
{
    ASSERT_TRUE(plugAndOpen("Bront3ANet"));
    const VAK_MutexLocker locker(*device);
    auto played = std::async(std::launch::async, [this] { return bool(playFrame()); });
    EXPECT_TRUE(played.get());
}

TEST_F(KorNetSessionTest, ClosingEndsTheWaitForAnErase)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    auto erased = std::async(std::launch::async, [this] {
        const VAK_MutexLocker locker(*device);
        hardware->state()->faults = {{2, Fault::Lost}}; // after those of the two settings files
        return memory().eraseShow();
    });
    takeCommandsUpTo(33);
    device->close();
    EXPECT_FALSE(erased.get());
}

TEST_F(PatientKorNetSessionTest, ALateAnswerIsNotTakenForAnother)
{
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    hardware->state()->files["file"] = pattern(600);
    hardware->state()->requestsUntilCut = 1;
    Bytes read;
    EXPECT_FALSE(files().readFile("file", read));

    auto again = std::async(std::launch::async, [&] { return files().readFile("file", read); });
    EXPECT_TRUE(waitUntil([this] { return device->isTransferringFile() || !device->isOpen(); }));
    hardware->state()->silent = false;
    EXPECT_TRUE(!again.get() || read == pattern(600));
}

TEST_F(PatientKorNetSessionTest, LightComesBackWithTheCable)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    hardware->state()->silent = true;
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected; }));
    EXPECT_FALSE(device->open(true));
    hardware->moveTo(9); // only the bus's own polls can find it there
    hardware->state()->silent = false;
    EXPECT_TRUE(playFrame());
}

TEST_F(PatientKorNetSessionTest, LightComesBackAfterATestThatTheInterfaceDidNotHearEndOrBegin)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    for (const bool isBeginning : {true, false}) {
        ASSERT_TRUE(playFrame());
        EXPECT_TRUE(isBeginning || memory().startTest());
        hardware->state()->silent = true;
        EXPECT_FALSE(isBeginning ? memory().startTest() : memory().stopTest());
        hardware->state()->silent = false; // now it hears it
        EXPECT_TRUE(playFrame()) << isBeginning;
    }
}

TEST_F(PatientKorNetSessionTest, LightComesBackAfterARestartForWhichNobodyWaits)
{
    ASSERT_TRUE(plugAndOpen("Kavel7CNet"));
    hardware->state()->staysAway = true;
    EXPECT_FALSE(device->restart(false, true));
    hardware->state()->silent = hardware->state()->staysAway = false;
    EXPECT_TRUE(playFrame());

    EXPECT_TRUE(device->restart(false, false));
    EXPECT_TRUE(playFrame());
}

TEST_F(KorNetSessionTest, NewerFirmwareOpensWhenItSpeaksOurProtocol)
{
    SimulatedEthernet& newer = add("Bront3ANet");
    ASSERT_TRUE(plug(newer));
    for (const auto& [version, state] : {std::pair{9, VAK_Device::NeedsDowngrade}, {8, VAK_Device::Open}}) {
        newer.state()->firmware = 110;
        newer.state()->protocolVersion = version;
        ASSERT_TRUE(waitUntil([&] { return !newer.state()->linked; }) && device->waitPoolAnswer(60000));
        device->open(true);
        EXPECT_EQ(device->getState(), state);
        device->close();
    }
}

struct InputListener : VAK_DmxInEvent::DmxInEventCallBack
{
    void onDmxIn(VAK_Device* device, int universe, int, const VAK_DmxSecurisedBuffer& frame) override
    {
        error = dynamic_cast<VAK_KorDevice*>(device)->setMode(2) ? VAK_NoError : lastError();
        heard = 1000 * universe + frame[511];
    }
    std::atomic<int> heard{0};
    std::atomic<int> error{0};
};

TEST_F(KorNetSessionTest, ReceivesDmx)
{
    ASSERT_TRUE(plugAndOpen("Kavel7BNet"));
    VAK_DmxUniverse& universe = *device->getUniverse(1);
    VAK_DmxSecurisedBuffer frame;
    EXPECT_FAILS(universe.getDmxIn(frame), VAK_UsageError);
    ASSERT_TRUE(universe.setMode(VAK_DmxUniverse::Input));
    EXPECT_FAILS(universe.sendDmx(frame), VAK_UsageError);
    hardware->sendDmxIn(7, {1}, 1);
    hardware->sendDmxIn(1, {5, 6, 7}, 2);
    ASSERT_TRUE(waitUntil([&] { return universe.getDmxIn(frame) && frame[1] == 6; }));
    EXPECT_EQ(frame[2], 0);

    InputListener listener;
    universe.addDmxInListener(&listener);
    ASSERT_TRUE(universe.setMode(VAK_DmxUniverse::InputEvents));
    hardware->sendDmxIn(1, pattern(512), 65535);
    EXPECT_TRUE(waitUntil([&] { return listener.heard == 1009; }));
    EXPECT_EQ(listener.error, VAK_WrongThread);
    universe.removeDmxInListener(&listener);

    device->close();
    takeCommandsUpTo(60);
    EXPECT_EQ(hardware->snapshot().universeModes,
              (std::vector<Bytes>{{0, 0, 1, 0}, {1, 0, 1, 0}, {2, 0, 1, 0}, {1, 0, 0, 0}}));
}

using Lnk1Test = KorNetSessionTest;

TEST_F(Lnk1Test, SettingTheClockLeavesTheRestOfTheBlock)
{
    ASSERT_TRUE(plugAndOpen("Lnk1"));
    hardware->state()->parameters[36] = 4;  // the weekday
    hardware->state()->parameters[55] = 99; // changed by somebody else since the opening
    Bytes expected = hardware->snapshot().parameters;
    const Bytes time{24, 0, 12, 0, 14, 0, 18, 0, 30, 0, 5, 0};
    std::copy(time.begin(), time.end(), &expected[38]);

    ASSERT_TRUE(device->waitPoolAnswer(60000));
    auto& clock = *device->findInterface<VAK_RtcInterface>();
    ASSERT_TRUE(clock.setDateTime({24, 12, 2014, 18, 30, 5}));
    VAK_RtcDateTime read;
    ASSERT_TRUE(waitUntil([&] { return clock.getDateTime(read); }));
    EXPECT_TRUE(read == VAK_RtcDateTime(24, 12, 2014, 18, 30, 5));
    EXPECT_EQ(read.dayOfWeek, 4);
    EXPECT_EQ(hardware->snapshot().parameters, expected);
}

TEST_F(Lnk1Test, AStoredNameOutlastsAReloadAndTheNextCommit)
{
    ASSERT_TRUE(plugAndOpen("Lnk1"));
    device->setNameParameter("FOYER");
    ASSERT_TRUE(device->commitSettings());
    ASSERT_TRUE(device->reloadSettings()); // the last discovery answer still has the old name
    EXPECT_EQ(device->getNameParameter(), "FOYER");

    device->setPasswordParameter("other");
    ASSERT_TRUE(device->commitSettings());
    ASSERT_TRUE(waitUntil([this] { return hardware->state()->password == "other"; }));
    EXPECT_EQ(hardware->snapshot().name, "FOYER");
}

TEST_F(Lnk1Test, MovesToTheAddressThatItIsGiven)
{
    ASSERT_TRUE(plugAndOpen("Lnk1"));
    VAK_EthernetInterface::Configuration configuration;
    ASSERT_TRUE(device->getConfiguration(configuration));
    EXPECT_EQ(configuration.address, VAK_HostAddress(127, 0, 0, 2));
    EXPECT_EQ(configuration.mask, VAK_HostAddress(255, 0, 0, 0));

    configuration.address.set(127, 0, 0, 40);
    ASSERT_TRUE(device->setConfiguration(configuration)) << lastError();
    EXPECT_EQ(device->getIpAddress(), configuration.address);
    EXPECT_TRUE(playFrame());
    configuration.dhcp = true;
    EXPECT_FAILS(device->setConfiguration(configuration), VAK_NotSupported);
}

TEST_F(Lnk1Test, NumbersItsFramesAndChunks)
{
    ASSERT_TRUE(plugAndOpen("Lnk1"));
    ASSERT_TRUE(waitUntil([this] { return hardware->state()->mode == 2; }));
    for (const std::uint8_t sequence : {0, 1}) {
        ASSERT_TRUE(device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(24)));
        const Bytes expected = hardware->record({20, 0, sequence, 0, 24}, 526);
        EXPECT_TRUE(waitUntil([&] { return hardware->state()->frames[0] == expected; }));
    }

    Bytes image = pattern(792), read;
    ASSERT_TRUE(memory().writeShow(image) && memory().readShow(read));
    image.resize(2 * 792);
    EXPECT_EQ(read, image);
    hardware->state()->faults = {{1, Fault::TooMuchData}};
    EXPECT_FAILS(memory().readShow(read), VAK_CommunicationError);
}

} // namespace
