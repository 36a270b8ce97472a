#include "KorDevices/KorNet/remote/RemoteControlProtocol.h"
#include "tests/KorDevices/KorNet/NetBench.h"

#include "devices/interfaces/VAK_RemoteControlInterface.h"

#include <utility>

namespace {

class KorNetRemoteControlTest : public NetBench, private VAK_RemoteControlInterface::StateListener
{
protected:
    using NetBench::NetBench;

    bool start(const std::string& model)
    {
        if (!plug(add(model))) return false;
        remote = device->findInterface<VAK_RemoteControlInterface>();
        remote->addStateListener(this);
        return waitUntil([this] { return remote->start(); }) &&
               waitUntil([this] { return hardware->state()->remoteConnections > 0; });
    }

    // What the listener hears of these records, up to the end of a status.
    std::string report(const std::vector<Bytes>& records)
    {
        for (const Bytes& record : records)
            hardware->sendOnRemote(record);
        std::string text;
        waitUntil([&] {
            const std::lock_guard lock(mutex);
            text += std::exchange(heard, {});
            return text.find("EndStatusMessage") != std::string::npos;
        });
        return text;
    }

    VAK_RemoteControlInterface* remote = nullptr;
    std::atomic<int> stopCode{-1};

private:
    void textValueChanged(const std::string& name, const std::string& text) override
    {
        const std::lock_guard lock(mutex);
        heard += name + "=" + text + " ";
    }
    void intValueChanged(const std::string& name, int value) override { textValueChanged(name, std::to_string(value)); }
    void stopped(int errorCode) override { stopCode = errorCode; }

    std::mutex mutex;
    std::string heard;
};

class PatientRemoteControlTest : public KorNetRemoteControlTest
{
protected:
    PatientRemoteControlTest() : KorNetRemoteControlTest(20) {}
};

TEST_F(KorNetRemoteControlTest, ReportsWhatChanges)
{
    ASSERT_TRUE(start("Kavel7CNet"));
    const Bytes status = hardware->record({35, 1, 1, 1, 2, 3, 0, 4, 5, 6, 7, 0, 8, 9, 10, 11});
    const std::string all = "SceneNumber=257 ZoneNumber=2 DimmerValue=3 ColorValueR=4 ColorValueG=5 ColorValueB=6 "
                            "SpeedValue=7 RemoteClientCount=8 LiveModeIsActive=9 ScreenCurrent=10 ZoneCount=11 "
                            "EndStatusMessage=1 ";
    EXPECT_EQ(report({Bytes(10, 'x'), hardware->record({35, 2}), status}), all);
    Bytes changed = status;
    changed[12] = 9;
    EXPECT_EQ(report({status, changed}), "ZoneNumber=9 EndStatusMessage=1 ");
    remote->requestFullStatus();
    EXPECT_EQ(report({status}), all);

    hardware->sendOnRemote(hardware->record({35, 3}));
    EXPECT_TRUE(waitUntil([this] { return stopCode == VAK_FirmwareTooRecent; }));
    EXPECT_FAILS(remote->sendEvent("Zone", 1, 1), VAK_UsageError);
    EXPECT_TRUE(remote->start());
}

TEST(RemoteControlProtocol, TheFullestStatusReportsEveryVariableButTheVersion)
{
    for (const RemoteControlProtocol* protocol :
         {&RemoteControlProtocol::bront3A(), &RemoteControlProtocol::kavel7C()}) {
        std::vector<std::string> reported{"Version"};
        for (const RemoteControlProtocol::Field& field : protocol->layouts.back().fields)
            reported.emplace_back(field.name);
        EXPECT_EQ(reported, protocol->variableNames);
    }
}

TEST_F(KorNetRemoteControlTest, ReadsEachStatusOfTheBront3A)
{
    ASSERT_TRUE(start("Bront3ANet"));
    report({hardware->record({34}, 48)});

    struct Case
    {
        Bytes header;
        std::size_t size, nameOffset;
        const char* expected;
    };
    for (const Case& row : {Case{{34}, 48, 22, "ZoneName=zzzzzzzzzz DimmerValue=31354 SceneState=7"},
                            Case{{35, 1}, 53, 25, "ZoneName=zzzzzzzzzzzz SceneState=7"},
                            Case{{35, 2}, 55, 25, "ZoneName=zzzzzzzzzzzz SceneImgFullScreen=7"},
                            Case{{35, 3}, 61, 25, "ZoneName=zzzzzzzzzzzz ColorValue_3=1792"}}) {
        Bytes status = hardware->record(row.header, row.size);
        std::fill_n(&status[row.nameOffset], 12, 'z');
        status.back() = 7;
        EXPECT_EQ(report({status}), row.expected + std::string(" EndStatusMessage=1 "));
    }
}

TEST_F(KorNetRemoteControlTest, SendsKeysAndCommands)
{
    ASSERT_TRUE(start("Bront3ANet"));
    EXPECT_FAILS(remote->sendEvent("Zone", 1, 1), VAK_UsageError);
    ASSERT_TRUE(remote->sendEvent("Slider", 8, 0x1FF) && remote->sendCommand(1, 0x0302, 4, 5, 0x09080706));
    ASSERT_TRUE(waitUntil([this] { return hardware->state()->remoteRecords.size() == 3; }));
    EXPECT_EQ(hardware->snapshot().remoteRecords,
              (std::vector<Bytes>{hardware->record({9, 0, 8}, 600), hardware->record({101, 10, 8, 0xFF}),
                                  hardware->record({109, 0, 2, 3, 0, 1, 4, 0, 5, 0, 0, 0, 6, 7, 8, 9})}));
    remote->stop();
    EXPECT_EQ(stopCode, 0);
}

TEST_F(KorNetRemoteControlTest, ReadsFiles)
{
    ASSERT_TRUE(start("Kavel7CNet"));
    hardware->state()->files["picture"] = pattern(1024);
    Bytes read;
    ASSERT_TRUE(remote->readFile("picture", read));
    EXPECT_EQ(read, pattern(1024));
    EXPECT_EQ(hardware->state()->remoteRecords.size(), 3u);
    EXPECT_FAILS(remote->readFile("missing", read), VAK_FileNotFound);
    hardware->state()->faults = {{0, Fault::Lost}};
    EXPECT_FAILS(remote->readFile("picture", read), VAK_TimeOut);
}

TEST_F(PatientRemoteControlTest, GivesUpOnAnInterfaceThatSaysNothing)
{
    ASSERT_TRUE(start("Kavel7CNet"));
    ASSERT_TRUE(waitUntil([this] { return stopCode != -1; }));
    // On a busy machine a poll may go unanswered before the six reconnects are over.
    if (stopCode != VAK_DeviceDisconnected) {
        EXPECT_EQ(stopCode, VAK_NetworkTimeOut);
        EXPECT_TRUE(waitUntil([this] { return hardware->state()->remoteConnections == 7; }));
    }
}

TEST_F(KorNetRemoteControlTest, GivesUpOnARefusedPort)
{
    add("Bront3ANet").state()->refusesRemote = true;
    ASSERT_TRUE(plug(interfaces.back()) && device->waitPoolAnswer(60000));
    EXPECT_FAILS(device->findInterface<VAK_RemoteControlInterface>()->start(), VAK_ConnectionRefused);
}

} // namespace
