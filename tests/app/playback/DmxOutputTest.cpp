#include "app/ORV.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "app/playback/DmxInterface.h"
#include "app/playback/QORVTimer.h"
#include "devices/kor/VAK_KorDevice.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"
#include "simulators/WaitUntil.h"

#include <QElapsedTimer>

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace {

// The program with one interface in a USB socket, playing.
class DmxOutputTest : public testing::Test
{
protected:
    void SetUp() override
    {
        usb.plug(hardware);
        theApp()->replaceShow(std::make_unique<CORVShow>());
        registerUsbBuses();
        ASSERT_TRUE(theApp()->initDmxInterface());
        interfaces = theApp()->getDmxInterface();
        device = interfaces->getLibraryDevice(0);
        ASSERT_TRUE(device && interfaces->openDevice(device, true));
        playback = std::make_unique<QORVTimer>([] { theApp()->processTask(); });
    }
    void TearDown() override
    {
        playback.reset();
        if (device) interfaces->closeDevice(device);
        VAK_VakLibrary::deleteInstance();
        theApp()->replaceShow(nullptr);
    }

    void setLevel(unsigned short channel, uchar level)
    {
        const QORVTimerLocker locker("DmxOutputTest::setLevel");
        theApp()->currentShow()->SetDmxValue({channel, 1}, level);
    }

    SimulatedUsb usb;
    std::shared_ptr<SimulatedInterface> hardware = std::make_shared<SimulatedInterface>();
    DmxInterface* interfaces = nullptr;
    VAK_Device* device = nullptr;
    std::unique_ptr<QORVTimer> playback;
};

TEST_F(DmxOutputTest, LevelIsOnTheWireWithinTwoTicks)
{
    ASSERT_TRUE(waitUntil([this] { return hardware->frameCount(0) > 0; }));
    setLevel(10, 127);
    setLevel(58, 58);
    setLevel(500, 50);
    const unsigned framesBefore = hardware->frameCount(0);
    ASSERT_TRUE(waitUntil([&] { return hardware->frameCount(0) >= framesBefore + 2; }));
    const std::vector<std::uint8_t> frame = hardware->lastFrame(0);
    EXPECT_EQ(frame[10], 127);
    EXPECT_EQ(frame[65], 58);
    EXPECT_EQ(frame[556], 50);
}

TEST_F(DmxOutputTest, UniverseThatLeavesTheShowGoesDark)
{
    {
        const QORVTimerLocker locker("the test");
        theApp()->currentShow()->SetNbUnivers(2);
        theApp()->currentShow()->SetDmxValue({1, 2}, 200);
    }
    ASSERT_TRUE(waitUntil([this] { return hardware->frameCount(1) > 0 && hardware->levels(1)[0] == 200; }));
    theApp()->replaceShow(std::make_unique<CORVShow>());
    EXPECT_TRUE(waitUntil([this] { return hardware->levels(1)[0] == 0; }));
}

class InputLineTest : public DmxOutputTest
{
protected:
    InputLineTest() { hardware = makeSimulatedInterface("Kavel5C"); }
};

TEST_F(InputLineTest, IsNotSentTheSecondUniverse)
{
    playback.reset();
    theApp()->currentShow()->SetNbUnivers(2);
    setLevel(1, 200);

    static int failures;
    failures = 0;
    const QtMessageHandler previous = qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString& text) { failures += text == "DmxOut failed"; });
    const unsigned framesBefore = hardware->frameCount(0);
    EXPECT_TRUE(waitUntil([&] {
        theApp()->processTask();
        return hardware->frameCount(0) >= framesBefore + 3;
    }));
    qInstallMessageHandler(previous);
    EXPECT_EQ(hardware->lastFrame(0)[0], 200);
    EXPECT_EQ(failures, 0);
}

TEST_F(DmxOutputTest, LightComesBackWithThePlug)
{
    setLevel(1, 200);
    ASSERT_TRUE(waitUntil([this] { return hardware->frameCount(0) > 0; }));
    usb.unplug(hardware);
    ASSERT_TRUE(waitUntil([this] { return device->getState() == VAK_Device::Disconnected; }));
    const unsigned framesBefore = hardware->frameCount(0);
    usb.plug(hardware);
    ASSERT_TRUE(waitUntil([&] { return hardware->frameCount(0) > framesBefore; }));
    EXPECT_EQ(hardware->levels(0)[0], 200);
    EXPECT_EQ(interfaces->getLibraryDevice(0), device);
}

TEST_F(DmxOutputTest, LightComesBackAfterASleepWithoutPower)
{
    const auto mode = [this] {
        const std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        return hardware->mode;
    };
    ASSERT_TRUE(waitUntil([this] { return hardware->frameCount(0) > 0; }));
    hardware->startAnew();
    ASSERT_EQ(mode(), 3);
    OutputThread::pretendSleep(1000);
    EXPECT_TRUE(waitUntil([&] { return mode() == 2; }));
}

TEST_F(DmxOutputTest, AnInterfaceThatIsClosedAfterASleepStaysClosed)
{
    playback.reset();
    ASSERT_TRUE(waitUntil([this] { return interfaces->isIdle(); }));
    {
        const VAK_MutexLocker locker(*device);
        OutputThread::pretendSleep(1000);
        theApp()->processTask();
        std::this_thread::sleep_for(std::chrono::milliseconds(50)); // the other thread finds it open
        device->close(VAK_Device::Closed);
    }
    ASSERT_TRUE(waitUntil([this] { return interfaces->isIdle(); }));
    EXPECT_EQ(device->getState(), VAK_Device::Closed);
}

// An interface that loses what it is told right after it was opened.
class LoosePlugTest : public DmxOutputTest
{
protected:
    LoosePlugTest() { hardware->stalledRequests = {SimulatedInterface::LineDirection}; }
};

TEST_F(LoosePlugTest, LightComesAsSoonAsThePlugHolds)
{
    EXPECT_EQ(device->getState(), VAK_Device::Error);
    {
        std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        hardware->stalledRequests.clear();
    }
    EXPECT_TRUE(waitUntil([this] { return hardware->frameCount(0) > 0; }));
}

TEST_F(DmxOutputTest, AClosedInputPortTellsOnceThatItWasClosed)
{
    std::vector<CControlMessage> messages;
    const auto connection = QObject::connect(theApp(), &ORV::remoteMsgReceived, theApp(),
                                             [&](const CControlMessage& message) { messages.push_back(message); });
    {
        const std::lock_guard<std::recursive_mutex> guard(hardware->mutex);
        hardware->ports[0] = 0xFC;
    }
    EXPECT_TRUE(waitUntil([&] {
        QCoreApplication::processEvents();
        return messages.size() >= 3;
    }));
    playback.reset();
    QObject::disconnect(connection);
    for (const CControlMessage& message : messages) {
        EXPECT_EQ(message.getSource(), CControlMessage::InterfaceInput);
        EXPECT_EQ(message.getKey(), 3);
        EXPECT_EQ(message.getEvent(), &message == &messages.front() ? CControlMessage::Down : CControlMessage::Move);
    }
}

TEST_F(DmxOutputTest, NamelessInterfaceIsCalledByItsModel)
{
    EXPECT_EQ(DmxInterface::productName(*device), "KAVEL7A");
    dynamic_cast<VAK_KorDevice&>(*device).setNameParameter("STAGE");
    EXPECT_EQ(DmxInterface::productName(*device), "STAGE");
}

TEST_F(DmxOutputTest, WindowGoesOnWhileTheInterfaceHangs)
{
    hardware->hangs = true;
    qint64 longestWait = 0;
    EXPECT_TRUE(waitUntil([&] {
        QElapsedTimer wait;
        wait.start();
        const QORVTimerLocker locker("the window");
        longestWait = std::max(longestWait, wait.elapsed());
        return device->getState() == VAK_Device::Error;
    }));
    EXPECT_LT(longestWait, 500);
    hardware->hangs = false;
    EXPECT_TRUE(waitUntil([this] { return device->isOpen(); }));
}

} // namespace
