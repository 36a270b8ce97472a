#include "tests/KorDevices/KorNet/NetBench.h"

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"
#include "devices/kor/VAK_MakerData.h"
#include "tests/KorDevices/SmallShow.h"

#include <set>

namespace {

struct Case
{
    const char* model;
    const char* uniqueId;
    std::set<int> interfaces; // of the open device, beside Ethernet, DMX, stand-alone memory and firmware
    unsigned universeCount;
    std::size_t settingCount;
    const char* firmwareFile; // null where it isn't updated over Ethernet
    std::size_t firmwareSize;
};

std::ostream& operator<<(std::ostream& stream, const Case& row)
{
    return stream << row.model;
}

const Case kModels[] = {
    {"Lnk1", "KOR:LNK1:3608000", {8, 15}, 1, 2, nullptr, 0},
    {"Bront1ANet", "KOR:BRONT1:1001", {6, 15, 16}, 2, 36, nullptr, 0},
    {"Bront1BNet", "KOR:BRONT1B:20001", {6, 15, 16}, 2, 35, nullptr, 0},
    {"Bront3ANet", "KOR:BRONT3:650123", {6, 14, 15, 16}, 2, 6, "VAK_Bront3A_Firmware.bin", 470152},
    {"Kavel7BNet", "KOR:KAVEL7B:107123", {6, 16}, 3, 0, nullptr, 0},
    {"Kavel7CNet", "KOR:KAVEL7C:107456", {6, 14, 15, 16}, 3, 5, "VAK_Kavel7C_Firmware.bin", 429900},
};

// The same steps for each model as on USB.
class EveryNetModel : public NetBench, public testing::WithParamInterface<Case>
{
protected:
    void SetUp() override
    {
        NetBench::SetUp();
        if (IsSkipped()) return;
        ASSERT_TRUE(plugAndOpen(GetParam().model));
    }
    ~EveryNetModel() override { VAK_MakerData::acceptStandIns(false); }
};

TEST_P(EveryNetModel, OpensPlaysAndLeavesTheInterfaceToItsShow)
{
    EXPECT_EQ(device->getUniqueId(), GetParam().uniqueId);
    std::set<int> expected = GetParam().interfaces, offered;
    expected.insert({1, 3, 5, 10});
    for (int id = 0; id < 20; ++id)
        if (device->hasInterface(id) && device->getInterface(id)) offered.insert(id);
    EXPECT_EQ(offered, expected);
    EXPECT_EQ(device->getUniverseCount(), GetParam().universeCount);
    EXPECT_FALSE(device->getUniverse(0)->hasCapability(VAK_DmxUniverse::Input));
    EXPECT_EQ(hardware->snapshot().connectRequest, hardware->record({7, 0, 0, 0x7F, 1, 0, 0x7E, 9}));

    for (int frame = 0; frame < 10; ++frame)
        ASSERT_TRUE(playFrame()) << frame;
    EXPECT_TRUE(device->sendAlive());
    EXPECT_TRUE(waitUntil([this] { return hardware->state()->mode == 2; }));

    device->close();
    const std::vector<int> commands = takeCommandsUpTo(60);
    EXPECT_EQ(commands.front(), 70);
    EXPECT_EQ(commands[commands.size() - 2], 5);
    EXPECT_EQ(hardware->state()->mode, 3);
    EXPECT_FAILS(device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512)), VAK_DeviceNotOpen);
}

TEST_P(EveryNetModel, PlaysOnAfterALostLinkAndAtANewAddress)
{
    ASSERT_TRUE(playFrame());
    hardware->dropLink();
    EXPECT_TRUE(waitUntil([this] { return !device->sendAlive(); }));
    ASSERT_TRUE(playFrame());

    // Here the bus opens it, without the host.
    hardware->moveTo(77);
    hardware->announce();
    ASSERT_TRUE(waitUntil([this] { return hardware->state()->sessions == 3 && device->isOpen(); }));
    EXPECT_EQ(device->getIpAddress(), VAK_HostAddress(127, 0, 0, 77));
    EXPECT_TRUE(playFrame());
}

TEST_P(EveryNetModel, LookingAtSettingsChangesNothing)
{
    auto* settings = device->findInterface<VAK_KorSettingsInterface>();
    if (!settings) return;
    const Bytes block = hardware->snapshot().parameters;
    EXPECT_EQ(settings->getSettingItemCount(), GetParam().settingCount);
    for (std::size_t index = 0; index < settings->getSettingItemCount(); ++index)
        EXPECT_TRUE(settings->getSettingItem(index)->getValue().isValid()) << index;

    // The Kavel7C restarts at every commit, and answers one more poll before it does.
    EXPECT_TRUE(settings->commitSettings()) << lastError();
    EXPECT_TRUE(playFrame());
    const SimulatedEthernet::State state = hardware->snapshot();
    EXPECT_EQ(state.restarts, GetParam().model == std::string("Kavel7CNet"));
    EXPECT_EQ(state.parameters, block);
    EXPECT_TRUE(state.files.empty());
}

TEST_P(EveryNetModel, AnAnswerLeavesAnEditAlone)
{
    device->setNameParameter("FOYER");
    ASSERT_TRUE(device->waitPoolAnswer(60000));
    EXPECT_EQ(device->getNameParameter(), "FOYER");

    // Only the Lnk1 takes a parameter block over Ethernet.
    if (GetParam().model == std::string("Lnk1")) {
        ASSERT_TRUE(device->commitSettings());
        EXPECT_TRUE(waitUntil([this] { return hardware->state()->name == "FOYER"; }));
        EXPECT_EQ(hardware->snapshot().password, "secret");
    } else {
        EXPECT_FAILS(device->commitSettings(), VAK_NotSupported);
        ASSERT_TRUE(device->reloadSettings());
        EXPECT_EQ(device->getNameParameter(), "HALL");
    }
}

TEST_P(EveryNetModel, KeepsAShowAndPlaysOn)
{
    auto& memory = *device->findInterface<VAK_DmxComputedStandAloneInterface>();
    const std::unique_ptr<VAK_CsaShow> show = makeSmallShow(2);
    if (memory.getShowFormatVersion() == StandAloneLimits::SampledFiles) {
        const VAK_ByteArray document = pattern(1024);
        ASSERT_TRUE(memory.writeShowWithEntry(*show, "show.kwm", document, "Show1")) << lastError();
        VAK_ByteArray read;
        ASSERT_TRUE(memory.readShowFile("show.kwm", read, "Show1"));
        EXPECT_EQ(read, document);
    } else {
        ASSERT_TRUE(memory.writeShow(*show, "Show1", true)) << lastError();
        VAK_CsaShow read(0, 0);
        ASSERT_TRUE(memory.readShow(read));
        ASSERT_EQ(read.sceneCount(), 2u);
        EXPECT_EQ(read.scene(2)->step(0)->valueAt(0), 2);
    }
    ASSERT_TRUE(memory.startTest());
    EXPECT_FAILS(device->getUniverse(0)->sendDmx(VAK_DmxSecurisedBuffer(512)), VAK_UsageError);
    ASSERT_TRUE(memory.stopTest());
    EXPECT_TRUE(playFrame());
}

TEST_P(EveryNetModel, TakesNewFirmwareAndPlaysOn)
{
    const char* file = GetParam().firmwareFile;
    EXPECT_EQ(device->isFirmwareUpdateSupported(), file != nullptr);
    VAK_MakerData::acceptStandIns(false);
    EXPECT_FAILS(device->updateFirmware(VAK_FirmwareChannel::Stable), file ? VAK_MakerDataMissing : VAK_NotSupported);
    if (!file) return;

    VAK_MakerData::acceptStandIns(true);
    hardware->state()->memoryUnits = GetParam().firmwareSize / 1024;
    ASSERT_TRUE(device->waitPoolAnswer(60000));
    EXPECT_FAILS(device->updateFirmware(VAK_FirmwareChannel::Stable), VAK_NotSupported);
    EXPECT_TRUE(hardware->state()->sequenceBytes.empty());

    hardware->state()->memoryUnits = 1024;
    ASSERT_TRUE(device->waitPoolAnswer(60000));
    EXPECT_EQ(device->getFirmwareBuildTime(), 1407143640);
    ASSERT_TRUE(device->updateFirmware(VAK_FirmwareChannel::Stable)) << lastError();
    EXPECT_EQ(hardware->state()->files[file].size(), 136 + GetParam().firmwareSize);
    EXPECT_EQ(hardware->state()->restarts, 1);
    EXPECT_TRUE(playFrame());
}

INSTANTIATE_TEST_SUITE_P(Ethernet, EveryNetModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

} // namespace
