// One evening from end to end, on interfaces that speak their real protocols: a fixture from the library editor is
// patched, a scene is recorded and one generated, both are played, written into the memory, read back, saved and
// opened.
#include "Core/show/QORVTimerLocker.h"
#include "KorDevices/KorNet/KorNetModels.h"
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "editor/formats/LibraryFile.h"
#include "simulators/SimulatedEthernet.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"
#include "simulators/WaitUntil.h"
#include "tests/editor/model/SampleFixtures.h"
#include "tests/main/PrivateNetwork.h"
#include "tests/scenebuilder/BuilderUser.h"
#include "tests/window/WindowUserTest.h"

#include <set>

namespace {

using Frame = std::vector<std::uint8_t>;
using Frames = std::set<Frame>;

// Two heads, each with pan and tilt in 16 bits, colour wheel, dimmer, red, green and blue.
constexpr int kChannels = 18;

class EveningTest : public WindowUserTest, protected BuilderUser, public testing::WithParamInterface<const char*>
{
protected:
    void SetUp() override
    {
        VAK_VakLibrary::deleteInstance(); // another test's
        if (SimulatedEthernet::findModel(GetParam())) {
            if (!hasPrivateNetwork()) GTEST_SKIP() << "it would poll the real network";
            onEthernet.emplace(GetParam());
            registerEthernetBus();
        } else {
            onUsb = makeSimulatedInterface(GetParam());
            usb.plug(onUsb);
            registerUsbBuses();
        }
        ASSERT_TRUE(theApp()->initDmxInterface());
        device = theApp()->getDmxInterface()->getLibraryDevice(0);
        ASSERT_TRUE(device && theApp()->getDmxInterface()->openDevice(device, true));
    }
    void TearDown() override
    {
        if (device) theApp()->getDmxInterface()->closeDevice(device);
        VAK_VakLibrary::deleteInstance();
        QDir::setCurrent(startFolder);
    }

    void makeFixture()
    {
        using zephora::ChannelType;
        zephora::CLibZFL head = zephora::sampleHead();
        for (const ChannelType type : {ChannelType::Red, ChannelType::Green, ChannelType::Blue})
            addChannel(*head.modes[0], type);
        ASSERT_TRUE(QDir(folder.path()).mkpath("Zephora/Mine"));
        ASSERT_TRUE(saveZfl2File(head, path("Zephora/Mine/My Head.zfl2")));
        QDir::setCurrent(folder.path());
    }

    void transfer(const QString& command, const QString& result)
    {
        goTo(StandAloneTab);
        expectMessage(QMessageBox::Ok);
        for (QPushButton* button : window->findChildren<QPushButton*>("viewStandAlone"))
            if (button->text() == command) button->click();
        EXPECT_EQ(lastMessage, result);
    }

    // What the faders show in so many ticks, made by hand.
    Frames shownFrames(int ticks)
    {
        Frames frames;
        for (int i = 0; i < ticks; ++i) {
            {
                const QORVTimerLocker locker("tick");
                theApp()->processTask();
            }
            QCoreApplication::processEvents();
            Frame frame;
            for (int address = 1; address <= kChannels; ++address)
                frame.push_back(fader(address).value());
            frames.insert(frame);
        }
        return frames;
    }

    // Lets the playback clock run until each frame has arrived. One that is missed comes again in the next loop.
    void expectAtTheInterface(Frames missing)
    {
        const QORVTimer playback([] { theApp()->processTask(); });
        waitUntil([&] {
            Frame frame = onUsb ? onUsb->levels(0) : onEthernet->levels(0);
            frame.resize(kChannels);
            missing.erase(frame);
            return missing.empty();
        });
        EXPECT_EQ(missing, Frames());
    }

    Frames play(int scene)
    {
        goTo(LiveTab);
        callScene(scene);
        Frames frames = shownFrames(20);
        expectAtTheInterface(frames);
        return frames;
    }

    const QString startFolder = QDir::currentPath();
    SimulatedUsb usb;
    LoopbackAdapter adapter;
    std::shared_ptr<SimulatedInterface> onUsb;
    std::optional<SimulatedEthernet> onEthernet;
    VAK_Device* device = nullptr;
};
INSTANTIATE_TEST_SUITE_P(UsbAndEthernet, EveningTest, testing::Values("Kavel7A", "Kavel7BNet"));

TEST_P(EveningTest, AFixtureOfOnesOwnPlaysTheSameAfterMemoryAndFile)
{
    ASSERT_NO_FATAL_FAILURE(makeFixture());
    openWindow();
    patch("my head", 2);
    ASSERT_EQ(show().GetNumberofFixture(), 2);

    // The first head pans by one coarse level, which only its fine channel can fade, while the second one dims up.
    goTo(EditorTab);
    fitFaders(*window);
    drag(1, 100);
    typeTime(0, QStepItemModel::HoldTime, "0.08");
    use("Add");
    drag(1, 101);
    drag(15, 200);
    typeTime(1, QStepItemModel::FadeTime, "0.16");
    Frames recorded;
    for (const auto& [pan, finePan, dimmer] :
         {std::tuple(100, 0, 0), {100, 64, 50}, {100, 128, 100}, {100, 192, 150}, {101, 0, 200}}) {
        Frame frame(kChannels);
        std::tie(frame[0], frame[1], frame[14]) = std::tie(pan, finePan, dimmer);
        recorded.insert(frame);
    }

    builder = window->findChild<QView2D*>();
    use("Scene builder");
    BuilderUser::settle();
    setDuration(8);
    trigger("Select all fixtures");
    setSlider(addEffect("Position effect"), "Phasing", 100);
    addMatrix("Chasing", QRectF(centreOf(0), centreOf(1)).normalized().adjusted(-40, -40, 40, 40));
    expectMessage(QMessageBox::Yes);
    trigger("Generate");
    builder->close();

    EXPECT_EQ(play(1), recorded);
    const Frames generated = play(2);
    for (const auto& [first, count] : {std::pair(0, 4), {6, 3}, {9, 4}, {15, 3}}) { // each head's position and colour
        Frames values;
        for (const Frame& frame : generated)
            values.emplace(frame.begin() + first, frame.begin() + first + count);
        EXPECT_GT(values.size(), 2u) << "from channel " << first + 1;
    }

    transfer("Write memory...", "Memory written successfully.");
    expectMessage(QMessageBox::No);
    window->newFile();
    transfer("Read memory...", "Memory read successfully.");
    EXPECT_EQ(play(1), recorded);
    EXPECT_EQ(play(2), generated);

    // The show carries its fixture types.
    ASSERT_TRUE(QFile::remove(path("Zephora/Mine/My Head.zfl2")));
    expectFileDialog(path("evening.kwm"));
    use("&Save");
    expectMessage(QMessageBox::Yes); // the show is still playing
    EXPECT_TRUE(window->close());
    window.reset();
    theApp()->replaceShow(nullptr);
    openWindow();
    expectFileDialog(path("evening.kwm"));
    use("Open...");
    EXPECT_EQ(play(1), recorded);
    EXPECT_EQ(play(2), generated);
}

} // namespace
