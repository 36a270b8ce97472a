/*
 * Puts simulated interfaces on a bus and checks which of them the dialog offers, preselects, opens
 * and keeps. start() attaches the devices, lets theApp() make its DmxInterface and has a new
 * dialog detect them. A test then presses buttons, or has set START_MODE and START_INTERFACE
 * before, and looks at the dialog's result and at the devices left in interfaces(). Those settings
 * have to be written before start(), because a remembered choice is applied from there on. One
 * test uses simulated hardware on the loopback network instead.
 */
#include "window/QDialogInterfaceList.h"

#include "KorDevices/KorNet/KorNetModels.h"
#include "app/playback/DmxInterface.h"
#include "devices/interfaces/VAK_EthernetInterface.h"
#include "runtime/VAK_Error.h"
#include "simulators/SimulatedEthernet.h"
#include "simulators/WaitUntil.h"
#include "tests/app/SimulatedBuses.h"
#include "tests/main/PrivateNetwork.h"
#include "tests/widgets/MouseHelp.h"
#include "tests/window/WindowTest.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>

namespace {

// An interface on USB, one in its boot loader, or one on the network at 192.168.0.7.
class ChoiceDevice : public SimulatedDevice, public VAK_EthernetInterface
{
public:
    // The transport is the interface id to which the device answers. VAK_Object is a virtual base,
    // so the most derived class has to initialise it.
    ChoiceDevice(const std::string& name, int transport)
        : VAK_Object("ChoiceDevice"), SimulatedDevice(name), transport(transport)
    {
    }

    bool hasInterface(int id) override
    {
        // One in its boot loader answers to two ids, its own and that of USB.
        const bool onUsb = id == VAK_UsbInterfaceId && transport == VAK_BootloaderInterfaceId;
        return id == transport || onUsb || SimulatedDevice::hasInterface(id);
    }
    VAK_Interface* getInterface(int id) override
    {
        // The network functions can be reached this way only if the device was made for the
        // network, though each object has them.
        if (id == VAK_EthernetInterfaceId && transport == id) return static_cast<VAK_EthernetInterface*>(this);
        return SimulatedDevice::getInterface(id);
    }

    // The name chooses the failure: Refused fails at every call, Keyless only when full is true,
    // so a first look with false finds nothing wrong. The error is set before false is returned,
    // so that the caller can ask for the reason.
    bool initialize(bool full) override
    {
        const std::string name = getDeviceName().toStdString();
        const bool isRefused = name == "Refused";
        if (!isRefused && !(full && name == "Keyless")) return SimulatedDevice::initialize(full);
        createError(isRefused ? VAK_PermissionDenied : VAK_MakerDataMissing);
        return false;
    }

    VAK_HostAddress getIpAddress() override { return address; }
    VAK_HostAddress getNetworkMask() override { return address; }
    // From here on the answer is no, and the arguments stay untouched.
    bool getMacAddress(std::vector<unsigned char>&) override { return false; }
    bool canSetAddress() override { return false; }
    Capabilities getCapabilities() override { return {}; }
    bool setConfiguration(const Configuration&) override { return false; }
    bool getConfiguration(Configuration&) override { return false; }
    bool locateOnNetwork(std::uint64_t*) override { return false; }

private:
    const int transport;
    const VAK_HostAddress address{192, 168, 0, 7};
};

class QDialogInterfaceListTest : public WindowTest
{
protected:
    // Closing takes a device out of the list, so the first place is asked until it is empty.
    ~QDialogInterfaceListTest() override
    {
        // A skipped test has made none.
        while (VAK_Device* device = dialog ? interfaces().getDevice(0) : nullptr)
            interfaces().closeDevice(device);
    }

    // Can be called again within a test: the dialog is replaced, but devices goes on growing. The
    // bus has to be filled before initDmxInterface() and the detection, which work with what is
    // there.
    void start(const std::vector<std::pair<const char*, VAK_InterfaceId>>& connected)
    {
        SimulatedBus& bus = startWithSimulatedUsb();
        for (const auto& [name, transport] : connected)
            devices.push_back(bus.attach(std::make_unique<ChoiceDevice>(name, transport)));
        theApp()->initDmxInterface();
        dialog = std::make_unique<QDialogInterfaceList>(QPixmap(100, 50));
        dialog->show();
        dialog->detectInterfaces();
    }

    static DmxInterface& interfaces() { return *theApp()->getDmxInterface(); }
    // Finds the first button with the text anywhere in its label. Null means that there is none,
    // by which tests see that something isn't offered.
    QRadioButton* choice(const QString& text) const
    {
        for (auto* button : dialog->findChildren<QRadioButton*>())
            if (button->text().contains(text)) return button;
        return nullptr;
    }
    void pressOk() const
    {
        dialog->findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok)->click();
        EXPECT_EQ(dialog->getResult(), QDialogInterfaceList::Accepted);
    }

    // Not owned, and in the order in which they were attached.
    std::vector<SimulatedDevice*> devices;
    std::unique_ptr<QDialogInterfaceList> dialog;
};

TEST_F(QDialogInterfaceListTest, KeepsTheChosenInterfaceOnly)
{
    start({{"First", VAK_UsbInterfaceId}, {"Second", VAK_UsbInterfaceId}, {"Far", VAK_EthernetInterfaceId}});
    // The last one on USB is preselected; the one on the network isn't, although it comes later.
    EXPECT_TRUE(choice("Second")->isChecked());
    EXPECT_EQ(interfaces().getDeviceCount(), 3);
    dialog->findChild<QCheckBox*>()->setChecked(true);
    pressOk();
    ASSERT_EQ(interfaces().getDeviceCount(), 1);
    EXPECT_EQ(interfaces().getDevice(0), devices[1]);
    EXPECT_FALSE(devices[0]->isOpen());
    EXPECT_FALSE(devices[2]->isOpen());
    // The mode is the place in the list counted from 1, and the name is kept beside it.
    EXPECT_EQ(QORVGlobalIni().value("START_MODE").toInt(), 2);
    EXPECT_EQ(QORVGlobalIni().value("START_INTERFACE").toString(), "Second");
}

// Window managers give a splash no keyboard, and KDE's hides it at a click.
TEST_F(QDialogInterfaceListTest, IsADialogForTheWindowManager)
{
    start({});
    EXPECT_EQ(dialog->windowType(), Qt::Dialog);
}

// The focus must not be on the box that keeps the choice.
TEST_F(QDialogInterfaceListTest, SpaceAndEnterPressTheButtonThatHasTheFocus)
{
    for (const auto key : {Qt::Key_Space, Qt::Key_Return})
        for (const auto result : {QDialogInterfaceList::Accepted, QDialogInterfaceList::Cancelled}) {
            start({});
            // OK has the focus at first, and one Tab leads to Cancel.
            if (result == QDialogInterfaceList::Cancelled) QTest::keyClick(dialog->focusWidget(), Qt::Key_Tab);
            QTest::keyClick(dialog->focusWidget(), key);
            EXPECT_EQ(dialog->getResult(), result);
            EXPECT_FALSE(QORVGlobalIni().contains("START_MODE"));
        }
}

TEST_F(QDialogInterfaceListTest, OpensTheChosenInterfaceAgainWhosePlugWasMoved)
{
    start({{"First", VAK_UsbInterfaceId}});
    // The device stays on the bus but is closed, so OK has to open it again and not just keep it.
    devices[0]->close(VAK_Device::Disconnected);
    pressOk();
    EXPECT_TRUE(devices[0]->isOpen());
}

TEST_F(QDialogInterfaceListTest, MovesOnlyAfterAPressOfItsOwn)
{
    start({});
    const QPoint place = dialog->pos();
    // As a button passes it on, which was pressed and left.
    moveTo(*dialog, {60, 60});
    press(*dialog, {50, 50});
    // Only 2 to the right and 3 down from the press, too little for a drag.
    moveTo(*dialog, {52, 53});
    EXPECT_EQ(dialog->pos(), place);
    moveTo(*dialog, {150, 50});
    EXPECT_GT(dialog->pos().x(), place.x() + 50);

    release(*dialog, {150, 50});
    const QPoint moved = dialog->pos();
    moveTo(*dialog, {300, 300});
    EXPECT_EQ(dialog->pos(), moved);
}

TEST_F(QDialogInterfaceListTest, OpensTheRememberedOneOfSeveralOnTheNetwork)
{
    // The mode alone doesn't say which one on the network is meant, so the name has to decide.
    QORVGlobalIni().setValue("START_MODE", 1);
    QORVGlobalIni().setValue("START_INTERFACE", "Far");
    start({{"Near", VAK_EthernetInterfaceId}, {"Far", VAK_EthernetInterfaceId}});
    EXPECT_EQ(dialog->waitForChoice(), QDialogInterfaceList::Accepted);
    EXPECT_EQ(interfaces().getDevice(0), devices[1]);
}

TEST_F(QDialogInterfaceListTest, AsksWhenTheRememberedOneOnTheNetworkIsOff)
{
    QORVGlobalIni().setValue("START_MODE", 1);
    QORVGlobalIni().setValue("START_INTERFACE", "Far");
    start({{"Near", VAK_EthernetInterfaceId}});
    // Near isn't taken in place of the missing Far, though the mode would fit it.
    EXPECT_EQ(dialog->getResult(), QDialogInterfaceList::Undecided);
}

TEST_F(QDialogInterfaceListTest, AsksForFirmwareForAnInterfaceInItsBootloader)
{
    start({{"First", VAK_UsbInterfaceId}, {"Second", VAK_BootloaderInterfaceId}});
    // Second would be preselected as the last one on USB, but it can't be used before an update.
    EXPECT_TRUE(choice("First")->isChecked());
    EXPECT_EQ(choice("Second")->text(), "Please update the firmware to use this interface: Second");
}

TEST_F(QDialogInterfaceListTest, SaysWhyAConnectedInterfaceCannotBeChosen)
{
    const std::pair<const char*, const char*> cases[] = {{"Refused", "The interface Refused cannot be opened."},
                                                         {"Keyless", "keys for this interface: Keyless"}};
    for (const auto& [name, reason] : cases) {
        start({{name, VAK_UsbInterfaceId}});
        QString labels;
        for (const QLabel* label : dialog->findChildren<QLabel*>())
            labels += label->text();
        EXPECT_TRUE(labels.contains(reason)) << name;
        EXPECT_FALSE(labels.contains("no USB-DMX interface")) << name;
        EXPECT_FALSE(choice("no DMX interface detected")) << name;
    }
    // This is Keyless, from the last round. It mustn't stay open after its full start has failed.
    EXPECT_EQ(devices.back()->getState(), VAK_Device::Closed);
}

TEST_F(QDialogInterfaceListTest, AppliesARememberedChoice)
{
    QORVGlobalIni().setValue("START_MODE", 1);
    // No name is remembered here, so the place alone chooses: 1 is First.
    start({{"First", VAK_UsbInterfaceId}, {"Second", VAK_UsbInterfaceId}});
    EXPECT_EQ(dialog->waitForChoice(), QDialogInterfaceList::Accepted);
    EXPECT_EQ(interfaces().getDevice(0), devices[0]);
    EXPECT_EQ(interfaces().getDeviceCount(), 1);
}

TEST_F(QDialogInterfaceListTest, AsksWhenTheRememberedChoiceIsGone)
{
    // There is no second place in a list of one.
    QORVGlobalIni().setValue("START_MODE", 2);
    start({{"First", VAK_UsbInterfaceId}});
    EXPECT_EQ(dialog->getResult(), QDialogInterfaceList::Undecided);
    EXPECT_TRUE(choice("First")->isVisible());
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_EQ(dialog->getResult(), QDialogInterfaceList::Cancelled);
}

TEST_F(QDialogInterfaceListTest, OpensANetworkInterfaceWhenChosen)
{
    start({{"Near", VAK_EthernetInterfaceId}, {"Far", VAK_EthernetInterfaceId}});
    EXPECT_TRUE(choice("DEMO")->isChecked());
    EXPECT_FALSE(choice("no DMX interface detected"));
    EXPECT_EQ(choice("Near")->text(), "Near - S/N: 0 - IP: 192.168.0.7 ");
    // The single network interfaces stay disabled until ETHERNET is chosen.
    EXPECT_FALSE(choice("Far")->isEnabled());
    choice("ETHERNET")->click();
    choice("Far")->click();
    pressOk();
    EXPECT_EQ(interfaces().getDevice(0), devices[1]);
    EXPECT_EQ(devices[1]->getState(), VAK_Device::Open);
    EXPECT_FALSE(devices[0]->isOpen());

    // Keys that were pressed while the interface was being opened change nothing.
    choice("DEMO")->click();
    QTest::keyClick(dialog.get(), Qt::Key_Return);
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_EQ(dialog->getResult(), QDialogInterfaceList::Accepted);
    EXPECT_TRUE(devices[1]->isOpen());
}

TEST_F(QDialogInterfaceListTest, OffersAndOpensAnInterfaceThatAnswersOnTheNetwork)
{
    if (!hasPrivateNetwork()) GTEST_SKIP() << "it would poll the real network";
    // Adapter and hardware must be there before start(), whose detection asks the network.
    const LoopbackAdapter adapter;
    SimulatedEthernet hardware("Kavel7BNet");
    registerEthernetBus();
    start({});
    ASSERT_TRUE(choice("HALL"));
    EXPECT_EQ(choice("HALL")->text(), "HALL - S/N: 107123 - IP: 127.0.0.2 ");
    // An interface is listed without a session being opened on it.
    EXPECT_EQ(hardware.state()->sessions, 0);

    choice("ETHERNET")->click();
    pressOk();
    ASSERT_EQ(interfaces().getDeviceCount(), 1);
    EXPECT_TRUE(interfaces().getDevice(0)->isOpen());
    EXPECT_TRUE(waitUntil([&] { return hardware.state()->mode == 2; }));
}

TEST_F(QDialogInterfaceListTest, StartsWithoutANetworkInterfaceThatFails)
{
    start({{"Far", VAK_EthernetInterfaceId}});
    // Set after the detection, so that the device is offered and fails only when it is opened.
    devices[0]->initialiseError = VAK_DeviceDisconnected;
    choice("ETHERNET")->click();
    // Prepared first, since the message box comes up inside the click on OK.
    expectMessage(QMessageBox::Ok);
    pressOk();
    EXPECT_TRUE(lastMessage.startsWith("Unable to open the interface !\nError "));
    EXPECT_EQ(interfaces().getDeviceCount(), 0);
}

} // namespace
