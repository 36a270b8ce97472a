/*
 * Grows the start-up picture into a window where the user picks demo mode, a USB interface or one
 * on the network. detectInterfaces opens what it finds, builds the choices and either accepts the
 * remembered one unseen or shows the boxes. accept closes the interfaces that were not chosen, and
 * waitForChoice blocks until closeEvent reports the decision. The ids of the radio buttons tie the
 * parts together: they lead back to the device lists, so both must keep the same order.
 */
#include "window/QDialogInterfaceList.h"

#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "app/playback/DmxInterface.h"
#include "devices/VAK_Device.h"
#include "devices/interfaces/VAK_EthernetInterface.h"
#include "runtime/VAK_Error.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "window/RunWithEvents.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QDialogButtonBox>
#include <QEventLoop>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QMouseEvent>
#include <QPainter>
#include <QPushButton>
#include <QRadioButton>
#include <QScreen>
#include <QScrollArea>
#include <QThread>
#include <QVBoxLayout>

#include <algorithm>

namespace {

// The height that the window will need below the top of the picture, to centre it on the screen.
constexpr int kExpectedHeight = 500;
// An interface on the network takes this long to be free for another connection.
constexpr int kReconnectMilliseconds = 1000;

// An interface that an interrupted update left in its boot loader opens, but can't do anything without firmware.
int firmwareStateOf(VAK_Device& device)
{
    return device.hasInterface(VAK_BootloaderInterfaceId) ? VAK_Device::NeedsUpgrade : device.getState();
}

// Users name their interfaces, and a button would swallow the "&" of "Bar & Stage".
QString withoutMnemonic(QString text)
{
    return text.replace('&', "&&");
}

QString describeUsbDevice(VAK_Device& device)
{
    const QString name = DmxInterface::productName(device);
    switch (firmwareStateOf(device)) {
    case VAK_Device::NeedsUpgrade:
        return QtTralex::tr("Please update the firmware to use this interface: %1").arg(name);
    case VAK_Device::NeedsDowngrade:
        return QtTralex::tr("You must download the latest release of the software to use this interface:") + " " + name;
    default:
        return QtTralex::tr("Click here to work with the USB-DMX interface: ") + " " + name;
    }
}

QString describeEthernetDevice(VAK_Device& device)
{
    // Not checked for null: only devices that openInterfaces found to have an Ethernet interface
    // may come here.
    auto* ethernet = device.findInterface<VAK_EthernetInterface>();
    // One call puts in all three texts, so a "%2" inside a product name is not taken for a place
    // to fill.
    return QString("%1 - S/N: %2 - IP: %3 ")
        .arg(DmxInterface::productName(device), QString::number(DmxInterface::serialNumber(device)),
             QString::fromStdString(ethernet->getHostAddress().toString()));
}

} // namespace

QDialogInterfaceList::QDialogInterfaceList(const QPixmap& picture)
    : splash_(picture), picture_(new QLabel(this)), demoBox_(new QGroupBox(QtTralex::tr("DEMO"), this)),
      usbBox_(new QGroupBox(QtTralex::tr("USB"), this)), ethernetBox_(new QGroupBox(QtTralex::tr("ETHERNET"), this)),
      choices_(new QButtonGroup(this)), ethernetChoices_(new QButtonGroup(this)),
      keepMode_(new QCheckBox(QtTralex::tr("Do not ask this question again. Keep the current mode"), this)),
      buttons_(new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this))
{
    // It has to be a dialog for the window manager: a splash gets no keyboard, and some hide one that is clicked.
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);

    auto* layout = new QVBoxLayout(this);
    // The window follows its size hint, so it grows by itself when the boxes are shown.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(picture_);
    // Each box gets the layout that the offer methods fill later, and stays hidden until there is
    // something to choose.
    for (QGroupBox* box : {demoBox_, usbBox_, ethernetBox_}) {
        new QVBoxLayout(box);
        layout->addWidget(box);
        box->hide();
    }
    layout->addWidget(keepMode_);
    layout->addWidget(buttons_);
    keepMode_->hide();
    buttons_->hide();
    // Enter presses the button that has the focus, as in a QDialog.
    for (const auto button : {QDialogButtonBox::Ok, QDialogButtonBox::Cancel})
        buttons_->button(button)->setAutoDefault(true);

    connect(buttons_, &QDialogButtonBox::accepted, this, &QDialogInterfaceList::accept);
    connect(buttons_, &QDialogButtonBox::rejected, this, &QDialogInterfaceList::reject);
    // buttonClicked reports clicks of the user only; a button checked by the program does not
    // reach OnCheckRadio.
    connect(choices_, QOverload<QAbstractButton*>::of(&QButtonGroup::buttonClicked), this,
            &QDialogInterfaceList::OnCheckRadio);

    updatePicture();
    moveToCenter();
}

// On a low screen the picture shrinks, so that the choices and the buttons stay in reach.
void QDialogInterfaceList::fitScreen()
{
    // If 900 pixels are wanted and 768 are there, the excess is 132, and a picture 300 high
    // shrinks to 168. Scaling counts in device pixels, so at a pixel ratio of 2 it is scaled to
    // 336.
    const int excess = sizeHint().height() - QGuiApplication::primaryScreen()->availableGeometry().height();
    if (excess <= 0) return;
    const int height = qMax(0, picture_->sizeHint().height() - excess);
    const QPixmap whole = picture_->pixmap(Qt::ReturnByValue);
    picture_->setPixmap(whole.scaledToHeight(qRound(height * whole.devicePixelRatio()), Qt::SmoothTransformation));
    picture_->setAlignment(Qt::AlignCenter);
    picture_->setFixedHeight(height);
    // The new size has to be in force before moveToCenter reads the window's height.
    layout()->activate();
}

void QDialogInterfaceList::moveToCenter()
{
    const QRect screen = QGuiApplication::primaryScreen()->availableGeometry();
    // splash_ measures in device pixels, the screen in logical ones.
    const int pictureWidth = static_cast<int>(splash_.width() / splash_.devicePixelRatio());
    // With many interfaces it is higher, and its buttons have to stay on the screen.
    const int top = qMin((screen.height() - kExpectedHeight) / 2, screen.height() - height());
    // On 1080 usable pixels a window 700 high starts at 290, the smaller of 290 and 380. On 768 it
    // starts at 68 instead of 134, so its lower edge just fits. A window higher than the screen
    // starts at the top.
    move(screen.center().x() - pictureWidth / 2, screen.y() + qMax(0, top));
}

void QDialogInterfaceList::addMessage(const QString& text, const QColor& color)
{
    QORVSplashScreen::addMessage(text, color);
    updatePicture();
    // Paints at once instead of waiting for the event loop, which may not run for a while during
    // start-up.
    repaint();
}

void QDialogInterfaceList::updatePicture()
{
    // The lines are drawn on a copy. On splash_ itself the old lines would remain under the new
    // ones.
    QPixmap shown = splash_;
    if (!shown.isNull()) {
        // In logical pixels, as a painter on a pixmap with a pixel ratio counts in them.
        const QRect area(QPoint(), shown.size() / shown.devicePixelRatio());
        QPainter painter(&shown);
        // The lines come in white, for dark pictures; this one is light.
        painter.setPen(palette().color(QPalette::WindowText));
        int line = 0;
        for (const Message& message : messages())
            painter.drawText(QRectF(messageRect(area, line++)), message.text);
    }
    picture_->setPixmap(shown);
}

void QDialogInterfaceList::detectInterfaces()
{
    // Fills the device lists that the three offers read, so it has to be finished before them.
    runWithEvents([this] { openInterfaces(); });

    // This order decides the button ids: demo mode gets 0, the USB interfaces follow from 1, and
    // the network choice comes last.
    offerDemoMode();
    offerUsbDevices();
    offerEthernetDevices();

    if (QAbstractButton* button = rememberedChoice()) {
        button->setChecked(true);
        // The boxes and buttons are still hidden here, which openEthernetDevice takes as the sign
        // that nobody was asked.
        accept();
        return;
    }
    for (QWidget* widget : std::initializer_list<QWidget*>{demoBox_, usbBox_, ethernetBox_, keepMode_, buttons_})
        widget->show();
    // Some window managers move it when it grows.
    layout()->activate();
    // Shrinking changes the height that moveToCenter works with, so it goes first.
    fitScreen();
    moveToCenter();
    activateWindow();
    buttons_->button(QDialogButtonBox::Ok)->setFocus();
}

QAbstractButton* QDialogInterfaceList::rememberedChoice()
{
    const QORVGlobalIni settings;
    // The very interface that was saved wins, wherever it is listed now. Only if it is not found
    // does the saved mode count.
    const std::string chosen = settings.value(kStartInterfaceKey).toString().toStdString();
    const auto isChosen = [&chosen](VAK_Device* device) { return device->getUniqueId() == chosen; };
    const auto placeIn = [&](const QList<VAK_Device*>& devices) {
        const auto found = std::find_if(devices.begin(), devices.end(), isChosen);
        return found == devices.end() ? -1 : int(found - devices.begin());
    };
    if (const int place = placeIn(usbDevices_); place >= 0) return choices_->button(kDemoId + 1 + place);
    if (const int place = placeIn(ethernetDevices_); place >= 0) {
        // Two buttons are needed here: this one picks the interface within the list, the returned
        // one the network mode.
        ethernetChoices_->button(place)->setChecked(true);
        return ethernetChoice_;
    }
    bool isNumber = false;
    // Without a saved mode isNumber stays false, and the user is asked. If mode 1 was saved with
    // an interface that is gone, button 1 is now the first USB interface listed. If no USB
    // interface is left, it can be the network choice, which the last line turns down.
    const int mode = settings.value(kStartModeKey).toInt(&isNumber);
    QAbstractButton* button = isNumber ? choices_->button(mode) : nullptr;
    // Another interface in the same socket may take the place of the one before, but not one elsewhere on the network.
    return button == ethernetChoice_ && !chosen.empty() ? nullptr : button;
}

void QDialogInterfaceList::rememberChoice(VAK_Device* chosen) const
{
    QORVGlobalIni settings;
    settings.setValue(kStartModeKey, choices_->checkedId());
    // Demo mode has no interface; the empty entry replaces one saved earlier, so that the mode
    // alone decides at the next start.
    settings.setValue(kStartInterfaceKey, chosen ? QString::fromStdString(chosen->getUniqueId()) : QString());
}

void QDialogInterfaceList::openInterfaces()
{
    DmxInterface& interfaces = *theApp()->getDmxInterface();
    for (int i = 0; i < interfaces.getLibraryDeviceCount(); ++i) {
        VAK_Device* device = interfaces.getLibraryDevice(i);
        if (!device) continue;
        if (device->hasInterface(VAK_UsbInterfaceId)) {
            // What opens here stays open while the user chooses; accept closes the rest.
            if (interfaces.openDevice(device, true)) {
                usbDevices_.append(device);
            } else if (VAK_Object::getLastError() == VAK_MakerDataMissing) {
                // Only the name is kept, for the message in usbProblems. The device gets no
                // button.
                keylessUsbDevices_.append(DmxInterface::productName(*device));
                device->close();
            }
        } else if (device->hasInterface(VAK_EthernetInterfaceId)) {
            // An interface on the network that does not open is left out without a message.
            if (interfaces.openDevice(device, false)) ethernetDevices_.append(device);
        }
    }
}

QAbstractButton* QDialogInterfaceList::addChoice(QGroupBox* box, const QString& text, bool checked)
{
    auto* button = new QRadioButton(withoutMnemonic(text), box);
    // The number of buttons so far becomes the id, so ids run from 0 without gaps. The buttons lie
    // in different boxes, and it is the group that makes them exclude one another across these.
    choices_->addButton(button, choices_->buttons().size());
    // Comes after joining the group, so that checking this button unchecks the one before.
    button->setChecked(checked);
    box->layout()->addWidget(button);
    return button;
}

void QDialogInterfaceList::offerDemoMode()
{
    // An interface that was found but can't be opened counts as well: usbProblems has a message
    // for it, and saying that none was detected would contradict that.
    const bool noneFound = usbDevices_.isEmpty() && usbProblems().isEmpty() && ethernetDevices_.isEmpty();
    addChoice(demoBox_,
              noneFound ? QtTralex::tr("There was no DMX interface detected. The software will start in DEMO mode.")
                        : QtTralex::tr("Click here to work in DEMO mode."),
              usbDevices_.isEmpty());
}

QStringList QDialogInterfaceList::usbProblems() const
{
    const QString keyless = QtTralex::tr("This software does not have the maker's keys for this interface: %1");
    const QString refused = QtTralex::tr("The interface %1 cannot be opened.\nAnother program uses it, or the command "
                                         "for USB in the README has not been run yet.");
    QStringList problems;
    for (const QString& name : keylessUsbDevices_)
        problems += keyless.arg(name);
    for (const QString& name : theApp()->getDmxInterface()->refusedUsbDevices())
        problems += refused.arg(name);
    return problems;
}

void QDialogInterfaceList::offerUsbDevices()
{
    QStringList messages = usbProblems();
    if (usbDevices_.isEmpty() && messages.isEmpty())
        messages += QtTralex::tr("There is no USB-DMX interface connected.");
    for (const QString& message : qAsConst(messages)) {
        auto* label = new QLabel(message, usbBox_);
        // A name with "<" in it could otherwise be taken for markup.
        label->setTextFormat(Qt::PlainText);
        usbBox_->layout()->addWidget(label);
    }
    for (VAK_Device* device : qAsConst(usbDevices_)) {
        const int state = firmwareStateOf(*device);
        // An interface with unsuitable firmware is still offered, but not preselected. Each usable
        // one is checked in turn, so of several the last stays selected.
        const bool usable = state != VAK_Device::NeedsUpgrade && state != VAK_Device::NeedsDowngrade;
        addChoice(usbBox_, describeUsbDevice(*device), usable);
    }
}

void QDialogInterfaceList::offerEthernetDevices()
{
    // ethernetChoice_ and ethernetList_ are not set on this path, which is why other methods test
    // them before use.
    if (ethernetDevices_.isEmpty()) {
        ethernetBox_->layout()->addWidget(new QLabel(
            QtTralex::tr("There is no ETHERNET-DMX interface connected to the local network."), ethernetBox_));
        return;
    }
    ethernetChoice_ =
        addChoice(ethernetBox_, QtTralex::tr("Click here to work with a local ETHERNET-DMX interface:"), false);

    auto* area = new QScrollArea(ethernetBox_);
    area->setObjectName("transparent");
    area->setWidgetResizable(true);
    ethernetList_ = new QWidget(area);
    ethernetList_->setObjectName("transparent");
    // Stays disabled until the network choice itself is clicked; see OnCheckRadio.
    ethernetList_->setEnabled(false);
    auto* layout = new QVBoxLayout(ethernetList_);
    layout->setContentsMargins(20, 0, 5, 0);
    for (VAK_Device* device : qAsConst(ethernetDevices_)) {
        auto* button = new QRadioButton(withoutMnemonic(describeEthernetDevice(*device)), ethernetList_);
        // The id is the position in ethernetDevices_, by which accept and rememberedChoice find
        // the device.
        ethernetChoices_->addButton(button, ethernetChoices_->buttons().size());
        layout->addWidget(button);
    }
    // The list has at least one entry here. With one always checked, accept gets a valid position
    // from checkedId.
    ethernetChoices_->button(0)->setChecked(true);
    layout->addStretch();
    area->setWidget(ethernetList_);
    ethernetBox_->layout()->addWidget(area);
}

void QDialogInterfaceList::OnCheckRadio(QAbstractButton* button)
{
    if (ethernetList_) ethernetList_->setEnabled(button == ethernetChoice_);
}

void QDialogInterfaceList::accept()
{
    // Opening an interface on the network takes over a second. A click or key of that time arrives afterwards.
    if (result_ != Undecided) return;
    buttons_->setEnabled(false);

    const int choice = choices_->checkedId();
    DmxInterface& interfaces = *theApp()->getDmxInterface();

    // With two USB interfaces, choice 2 gives the entry at position 1. The network choice then has
    // id 3, and value(2) lies past the end and gives null, so no USB interface is kept.
    VAK_Device* kept = choice > kDemoId ? usbDevices_.value(choice - 1) : nullptr;
    for (VAK_Device* device : qAsConst(usbDevices_))
        if (device != kept) interfaces.closeDevice(device);
    // Its plug was moved meanwhile. The window shows only what an open interface offers.
    if (kept && OutputThread::canBeReopened(*kept))
        runWithEvents([&] { interfaces.openDevice(kept, true); }, QEventLoop::ExcludeUserInputEvents);
    // chosen is what the user picked, kept what stays open. They differ when an interface on the
    // network can't be opened.
    VAK_Device* chosen = kept;
    if (ethernetChoice_ && ethernetChoice_->isChecked()) {
        chosen = ethernetDevices_.at(ethernetChoices_->checkedId());
        kept = openEthernetDevice(*chosen) ? chosen : nullptr;
    }
    // After a failed opening kept is null, so the chosen interface is closed along with the
    // others.
    for (VAK_Device* device : qAsConst(ethernetDevices_))
        if (device != kept) interfaces.closeDevice(device);

    // The pick is saved even if it could not be opened this time. On an automatic start the box is
    // unchecked, and the saved choice stays untouched.
    if (keepMode_->isChecked()) rememberChoice(chosen);
    // Set before closing, because closeEvent takes an undecided window for a cancelled one.
    result_ = Accepted;
    close();
}

bool QDialogInterfaceList::openEthernetDevice(VAK_Device& device)
{
    int error = 0;
    runWithEvents(
        [&] {
            // The wait lies inside the task given to runWithEvents, together with the opening,
            // rather than in front of it.
            QThread::msleep(kReconnectMilliseconds);
            theApp()->getDmxInterface()->openDevice(&device, true);
            // Read right after the opening, before another call can replace the error.
            error = VAK_Object::getLastError();
        },
        QEventLoop::ExcludeUserInputEvents);
    // The state of the device decides, not the result of openDevice.
    if (device.isOpen()) return true;
    const QString title = QtTralex::tr("Error");
    const QString text = QtTralex::tr("Unable to open the interface !") + QString("\nError %0").arg(error);
    // Whoever isn't asked for an interface isn't held up by it either.
    if (buttons_->isHidden())
        theApp()->warn(title, text);
    else
        Dialogs::critical(this, title, text);
    return false;
}

void QDialogInterfaceList::reject()
{
    if (result_ != Undecided) return;
    result_ = Cancelled;
    close();
}

QDialogInterfaceList::Result QDialogInterfaceList::waitForChoice()
{
    // A remembered choice has closed the window already. Its decided signal is past, and a loop
    // started now would wait for it forever.
    if (result_ == Undecided) {
        QEventLoop loop;
        connect(this, &QDialogInterfaceList::decided, &loop, &QEventLoop::quit);
        loop.exec();
    }
    return result_;
}

void QDialogInterfaceList::closeEvent(QCloseEvent* event)
{
    // Closed without an answer.
    if (result_ == Undecided) result_ = Cancelled;
    QORVSplashScreen::closeEvent(event);
    // Accepting, cancelling and closing by the window manager all end here. The result is settled
    // before the signal lets waitForChoice return it.
    emit decided();
}

void QDialogInterfaceList::keyPressEvent(QKeyEvent* event)
{
    // While the interfaces are being searched there is nothing to confirm or cancel yet.
    if (buttons_->isHidden()) return;
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        accept();
    else if (event->key() == Qt::Key_Escape)
        reject();
}

void QDialogInterfaceList::mousePressEvent(QMouseEvent* event)
{
    drag_.emplace().begin(event->globalPos(), event->globalPos());
    // The way from the pointer to the window's corner. With the window at (100, 100) and a press
    // at (140, 130) it is (-40, -30); a pointer at (200, 200) then puts the window at (160, 170).
    grip_ = pos() - event->globalPos();
    event->ignore();
}

void QDialogInterfaceList::mouseMoveEvent(QMouseEvent* event)
{
    // A button passes on the moves of its press as soon as the pointer has left it.
    if (!drag_) return;
    // The window stays where it is as long as the drag returns no position.
    if (const auto pointer = drag_->move(event->globalPos())) move(pointer->toPoint() + grip_);
}

void QDialogInterfaceList::mouseReleaseEvent(QMouseEvent*)
{
    // Moves that arrive after this are ignored until the next press.
    drag_.reset();
}
