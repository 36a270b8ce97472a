#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "tests/KorDevices/UsbBench.h"
#include "tests/StandAlone/SampleShows.h"

#include <functional>
#include <numeric>

using namespace SampleShows;

namespace {

using Texts = std::vector<std::string>;
using Memory = VAK_DmxComputedStandAloneInterface;

constexpr char kConfiguration[] = "Show1\\conf.ini";
constexpr char kInfrared[] = "ir.ini";

VAK_ByteArray counting(std::size_t size)
{
    VAK_ByteArray data(size);
    std::iota(data.begin(), data.end(), 1);
    return data;
}

// Hardware whose vendor requests the test sees first, to let one of them fail.
class WatchedInterface : public SimulatedInterface
{
public:
    WatchedInterface() : SimulatedInterface(*findSimulatedModel("Kavel7A")) {}

    // With UsbSuccess the request goes on to the hardware.
    std::function<std::int32_t(const UsbConnection::Request&)> beforeRequest;

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override
    {
        const std::int32_t result = beforeRequest ? beforeRequest(request) : UsbSuccess;
        return result == UsbSuccess ? SimulatedInterface::onRequest(request, data) : result;
    }
};

class StandAloneTransferTest : public UsbBench, public Memory::CallBackOnProgress
{
protected:
    void SetUp() override { ASSERT_TRUE(plugAndOpen(watched)); }
    void listenTo(Memory* listened)
    {
        memory = listened;
        memory->addProgressListener(this);
        takeRequests();
    }

    void onWriteProgress(VAK_Device*, std::uint32_t done, std::uint32_t total, const VAK_WString& text) override
    {
        reports.push_back(std::to_string(done) + "/" + std::to_string(total) + " " + text.toStdString());
    }
    void onReadProgress(VAK_Device* source, std::uint32_t done, std::uint32_t total, const VAK_WString& text) override
    {
        onWriteProgress(source, done, total, text);
    }

    // The next `times` requests of that number and value fail.
    void fail(int number, int value, int times, std::int32_t result = UsbStalled)
    {
        watched->beforeRequest = [=](const UsbConnection::Request& request) mutable {
            return request.request == number && request.value == value && times-- > 0 ? result : UsbSuccess;
        };
    }

    std::shared_ptr<WatchedInterface> watched = std::make_shared<WatchedInterface>();
    Memory* memory = nullptr;
    Texts reports;
};

class UsbFilesTest : public StandAloneTransferTest
{
protected:
    void SetUp() override
    {
        StandAloneTransferTest::SetUp();
        listenTo(device->findInterface<Memory>());
        files = device->findInterface<VAK_FileManagerInterface>();
    }

    VAK_FileManagerInterface* files = nullptr;
};

TEST_F(UsbFilesTest, FilesOfEverySizeComeBack)
{
    const std::string longestPath(31, 'x');
    for (const std::size_t size : {0, 1, 64, 128, 511, 512, 513, 1024}) {
        VAK_ByteArray read{9};
        ASSERT_TRUE(files->writeFile(longestPath, counting(size)) && files->readFile(longestPath, read));
        EXPECT_EQ(read, counting(size));
    }
    EXPECT_FALSE(files->writeFile(longestPath + "x", counting(1)));
    EXPECT_EQ(lastError(), VAK_UsageError);

    takeRequests();
    ASSERT_TRUE(files->writeFile("a", counting(1024)));
    EXPECT_EQ(takeRequests(), (Texts{"3(0)", "3(1)", "3(1)", "3(65535)"}));
}

TEST_F(UsbFilesTest, StallsMeanMissingFileEndOfFileOrTryAgain)
{
    VAK_ByteArray read;
    EXPECT_FALSE(files->readFile("a", read));
    EXPECT_EQ(lastError(), VAK_FileNotFound);

    fail(SimulatedInterface::FileToWrite, 0, 2);
    ASSERT_TRUE(files->writeFile("a", counting(128)));

    watched->beforeRequest = [pieces = 0](const UsbConnection::Request& request) mutable {
        return request.fromDevice && ++pieces > 2 ? UsbStalled : UsbSuccess;
    };
    EXPECT_TRUE(files->readFile("a", read));
    EXPECT_EQ(read, counting(128));
    EXPECT_TRUE(device->isOpen());
    EXPECT_TRUE(files->writeFile("a", counting(300)));

    fail(SimulatedInterface::FileToWrite, 0, 3);
    EXPECT_FALSE(files->writeFile("a", counting(1)));
    EXPECT_EQ(device->getState(), VAK_Device::Error);
}

TEST_F(UsbFilesTest, AFileIsNeitherMissingNorCutShortForAPassingFault)
{
    hardware->files["a"] = counting(300);
    VAK_ByteArray read;
    for (const int fault : {UsbStalled, UsbFailure}) {
        fail(SimulatedInterface::FileToRead, 0, 2, fault);
        EXPECT_TRUE(files->readFile("a", read));
        EXPECT_EQ(read, counting(300));
    }
    for (const int fault : {UsbStalled, UsbFailure, UsbTimedOut}) {
        ASSERT_TRUE(device->open(true));
        watched->beforeRequest = [=, pieces = 0](const UsbConnection::Request& request) mutable {
            return request.fromDevice && ++pieces == 3 ? fault : UsbSuccess;
        };
        EXPECT_FALSE(files->readFile("a", read));
        EXPECT_TRUE(read.empty());
    }
    ASSERT_TRUE(device->open(true));
    fail(SimulatedInterface::FileToRead, 0, 3, UsbFailure);
    EXPECT_FALSE(files->readFile("a", read));
    EXPECT_EQ(lastError(), VAK_InternalUsbError);
}

TEST_F(UsbFilesTest, BrokenStreamIsNotClosedAsAFile)
{
    std::istream broken(nullptr);
    EXPECT_FALSE(files->writeFile("a", broken, 0));
    EXPECT_TRUE(hardware->files.empty());
}

TEST_F(UsbFilesTest, ShowReplacesTheOldOneAndKeepsTheConfiguration)
{
    hardware->files = {{kConfiguration, counting(13)}, {"Show1\\Scene_9.sdv", {1}}};
    ASSERT_TRUE(memory->writeShow(*introAndHold(), "Show1", true));
    EXPECT_EQ(hardware->files[kConfiguration], counting(13));
    EXPECT_EQ(hardware->files.count("Show1\\Scene_9.sdv"), 0u);
    EXPECT_EQ(hardware->files["Show1\\Scene_1.sdv"].size(), 84u);

    EXPECT_EQ(reports.back(), "13/0 Read 13Bytes"); // the device still has the configuration
    EXPECT_EQ(reports.end()[-3], "0/0 DONE");
    EXPECT_EQ(reports.end()[-6], "14/15 Writing Show parameters (Writing... 100.00 %)");
    reports.resize(10);
    EXPECT_EQ(reports, (Texts{"0/0 Saving previous configuration file", "13/0 Read 13Bytes", "13/0 Read 13Bytes",
                              "0/0 Erasing Previous Show ", "0/0 Restoring previous configuration file",
                              "0/0 Start to export Show", "0/15 Writing values of scene Intro",
                              "0/15 Writing values of scene Intro (Opening File for writing)",
                              "0/15 Writing values of scene Intro (Writing... 84 bytes written )",
                              "0/15 Writing values of scene Intro (Closing File )"}));

    ASSERT_TRUE(memory->writeShow(*plain(4, 1), "Show1", false));
    EXPECT_EQ(hardware->files.count("Show1\\Scene_2.sdv"), 1u) << "nothing is erased without the flag";
}

TEST_F(UsbFilesTest, OldShowStaysWhenTheNewOneIsRefusedOrTheConfigurationCannotBeSaved)
{
    ASSERT_TRUE(memory->writeShow(*introAndHold(), "Show1", true));
    const auto before = hardware->files;
    EXPECT_FALSE(memory->writeShow(*plain(4, memory->getMaxScenes() + 1), "Show1", true));
    EXPECT_EQ(lastError(), VAK_TooManyScenes);
    EXPECT_EQ(hardware->files, before);

    fail(SimulatedInterface::FileToRead, 0, 1, UsbTimedOut);
    EXPECT_FALSE(memory->writeShow(*plain(4, 1), "Show1", true));
    EXPECT_EQ(hardware->files, before);
    EXPECT_FALSE(memory->isShowBroken());
}

TEST_F(UsbFilesTest, OldShowStaysWhenTheFilesOfTheNewOneNeedMoreThanTheCard)
{
    ASSERT_TRUE(memory->writeShow(*introAndHold(), "Show1", true));
    const auto before = hardware->files;
    const VAK_ByteArray big(memory->getMemorySize() - 1000);
    EXPECT_FALSE(memory->writeShowWithEntry(*introAndHold(), "show.kwm", big, "Show1"));
    EXPECT_EQ(lastError(), VAK_ShowTooBig);
    EXPECT_FALSE(memory->writeShowWithEntry(*introAndHold(), std::string(26, 'x'), {1}, "Show1"));
    EXPECT_EQ(lastError(), VAK_UsageError);
    EXPECT_EQ(hardware->files, before);
}

TEST_F(UsbFilesTest, EraseAndWriteKeepTheSettings)
{
    const std::map<std::string, VAK_ByteArray> settings{{kConfiguration, counting(13)}, {kInfrared, counting(1353)}};
    hardware->files = settings;
    hardware->files["Show1\\Scene_9.sdv"] = {1};
    ASSERT_TRUE(memory->eraseShow());
    EXPECT_EQ(hardware->files, settings);
    ASSERT_TRUE(memory->writeShow(*plain(4, 1), "Show1", true));
    EXPECT_EQ(hardware->files[kConfiguration], counting(13));
    EXPECT_EQ(hardware->files[kInfrared], counting(1353));
}

TEST_F(UsbFilesTest, NextWritePutsBackTheConfigurationThatABrokenOneHasLost)
{
    const VAK_ByteArray configuration = counting(128);
    for (const auto& [failing, goodOnes] : {std::pair{SimulatedInterface::EraseFiles, 0},
                                            {SimulatedInterface::FileToWrite, 0},
                                            {SimulatedInterface::FileToWrite, 2}}) {
        hardware->files = {{kConfiguration, configuration}};
        watched->beforeRequest = [number = failing, left = goodOnes](const UsbConnection::Request& request) mutable {
            return request.request == number && request.value == 0 && left-- <= 0 ? UsbTimedOut : UsbSuccess;
        };
        EXPECT_FALSE(memory->writeShow(*plain(4, 1), "Show1", true));
        EXPECT_TRUE(memory->isShowBroken());

        hardware->files = {{kConfiguration, {1, 2}}}; // as far as it came
        watched->beforeRequest = nullptr;
        ASSERT_TRUE(device->open(true));
        ASSERT_TRUE(memory->writeShow(*plain(4, 1), "Show1", true));
        EXPECT_EQ(hardware->files[kConfiguration], configuration);
        EXPECT_FALSE(memory->isShowBroken());
    }
    // What somebody has written since then is newer.
    hardware->files[kConfiguration] = {1, 2};
    ASSERT_TRUE(memory->writeShow(*plain(4, 1), "Show1", true));
    EXPECT_EQ(hardware->files[kConfiguration], (VAK_ByteArray{1, 2}));
}

using OldestFileSetTest = UsbBench;

TEST_F(OldestFileSetTest, OldShowStaysWhenTheParameterFileHasNoRoomForTheNewOnesPages)
{
    ASSERT_TRUE(plugAndOpen("Bront1A1K"));
    Memory* memory = device->findInterface<Memory>();
    const auto show = plain(4, 1);
    ASSERT_TRUE(memory->writeShow(*show, "Show1", true));
    const auto before = hardware->files;
    addStep(addScene(*show, 49), 0, 1); // on the seventh page
    EXPECT_FALSE(memory->writeShow(*show, "Show1", true));
    EXPECT_EQ(lastError(), VAK_TooManyPages);
    EXPECT_EQ(hardware->files, before);
}

TEST_F(UsbFilesTest, ConfigurationThatCouldNotBeReadIsNotReplacedByDefaults)
{
    hardware->files[kConfiguration] = VAK_ByteArray(13, 7);
    fail(SimulatedInterface::FileToRead, 0, 100, UsbTimedOut);
    item("Dimmer").setValue(VAK_Variant(false), false);
    watched->beforeRequest = nullptr;
    ASSERT_TRUE(device->open(true));
    device->commitSettings();
    EXPECT_EQ(hardware->files[kConfiguration], VAK_ByteArray(13, 7));
}

TEST_F(UsbFilesTest, ReloadPutsBackTheConfigurationThatABrokenCommitOrWriteHasLost)
{
    const VAK_ByteArray before(13, 7);
    hardware->files[kConfiguration] = before;
    const auto commit = [this] {
        item("Dimmer").setValue(VAK_Variant(false), false);
        return device->commitSettings();
    };
    const auto write = [this] { return memory->writeShow(*plain(4, 1), "Show1", true); };
    for (const std::function<bool()>& change : {std::function<bool()>(commit), std::function<bool()>(write)}) {
        fail(SimulatedInterface::FileToWrite, 1, 1, UsbTimedOut);
        EXPECT_FALSE(change());
        hardware->files.clear();
        ASSERT_TRUE(device->open(true) && device->reloadSettings());
        EXPECT_EQ(hardware->files[kConfiguration], before);
    }
}

TEST_F(UsbFilesTest, MemoryTestGivesTheUniversesTheirModesBack)
{
    VAK_DmxUniverse* universe = device->getUniverse(1);
    ASSERT_TRUE(universe->setMode(VAK_DmxUniverse::Output) && memory->startTest());
    EXPECT_EQ(hardware->mode, VAK_KorUsbDevice::StandAlone);
    ASSERT_TRUE(memory->stopTest());
    EXPECT_EQ(hardware->mode, VAK_KorUsbDevice::LiveDmx);
    EXPECT_EQ(universe->getMode(), VAK_DmxUniverse::Output);
}

// The image transport, on the same hardware: the simulator has both kinds of memory.
class UsbImageTest : public StandAloneTransferTest
{
protected:
    struct ImageMemory : VAK_UsbCsaDevice
    {
        explicit ImageMemory(VAK_KorUsbDevice* device) : VAK_Object("ImageMemory"), VAK_UsbCsaDevice(device) {}
        const StandAloneLimits& getStandAloneLimits() const override { return limits; }
        const StandAloneLimits limits = StandAloneLimits::image(99, 100, 512, 255, 131072);
    };

    void SetUp() override
    {
        StandAloneTransferTest::SetUp();
        listenTo(&image.emplace(device));
    }

    std::optional<ImageMemory> image;
};

TEST_F(UsbImageTest, ImageGoesInWholePages)
{
    for (const std::size_t size : {200, 512, 1000}) {
        hardware->showImage.clear();
        reports.clear();
        VAK_ByteArray written = counting(size);
        ASSERT_TRUE(memory->writeShow(written));
        written.resize((size + 255) / 256 * 256);
        EXPECT_EQ(hardware->showImage, written);
        EXPECT_EQ(reports.size(), size / 256 + 1);
    }
    EXPECT_EQ(reports.back(), "3/3 Writing Flash");
    EXPECT_EQ(memory->getMemorySize(), hardware->memorySize);
}

TEST_F(UsbImageTest, ShowBeyond64KiBComesBack)
{
    const auto show = plain(512, 1, 130);
    addStep(*show->scene(1), 3, 4, counting(512));
    VAK_CsaShow read(2, 1);
    ASSERT_TRUE(memory->writeShow(*show, "Show1", true) && memory->readShow(read));
    EXPECT_EQ(read.scene(1)->step(130)->values(), counting(512));
    EXPECT_EQ(reports.back(), "1088/1088 Reading Flash");
}

TEST_F(UsbImageTest, StalledWriteBeginsAgainTwice)
{
    fail(SimulatedInterface::ShowMemory, 256, 2);
    EXPECT_TRUE(memory->writeShow(counting(512)));
    EXPECT_EQ(takeRequests(), (Texts{"<32(0)", "21(0)", "21(256)", "21(0)", "21(256)", "21(0)", "21(256)"}));

    fail(SimulatedInterface::ShowMemory, 256, 3);
    EXPECT_FALSE(memory->writeShow(counting(512)));
    EXPECT_EQ(lastError(), VAK_UsbPipeError);
    EXPECT_EQ(device->getState(), VAK_Device::Error);
    EXPECT_EQ(memory->getMemorySize(), 0u);

    ASSERT_TRUE(device->open(true));
    fail(SimulatedInterface::ShowMemory, 0, 1, UsbTimedOut);
    EXPECT_FALSE(memory->writeShow(counting(512)));
}

TEST_F(UsbImageTest, ImageThatIsLongerThanTheMemoryIsRefused)
{
    hardware->memorySize = 512;
    ASSERT_TRUE(memory->writeShow(counting(512)));
    EXPECT_FALSE(memory->writeShow(counting(513)));
    EXPECT_EQ(lastError(), VAK_ShowTooBig);
    EXPECT_FALSE(memory->isShowBroken());
    EXPECT_EQ(hardware->showImage, counting(512));
}

TEST_F(UsbImageTest, NothingIsWrittenDuringTheTest)
{
    ASSERT_TRUE(memory->startTest());
    EXPECT_FALSE(memory->eraseShow());
    EXPECT_EQ(lastError(), VAK_OperationNotPermitted);
    EXPECT_TRUE(hardware->showImage.empty());
    EXPECT_TRUE(memory->stopTest() && memory->eraseShow());
}

} // namespace
