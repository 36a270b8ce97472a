#include "app/ORV.h"

#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/UserOptions.h"
#include "app/input/KeyPressEater.h"
#include "app/input/MidiInput.h"
#include "app/input/QTapdeckServer.h"
#include "app/playback/DmxInterface.h"
#include "devices/VAK_Device.h"
#include "devices/dmx/VAK_DmxUniverse.h"
#include "devices/interfaces/VAK_IoPortInterface.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QDebug>
#include <QDir>
#include <QEvent>
#include <QThread>
#include <QUndoStack>

#include <algorithm>
#include <malloc.h>
#include <utility>

namespace {

constexpr char kBuildId[] = "14.1223.10630.457";
constexpr char kBuildDate[] = "Dec 23 2014";
// A failed interface is opened again on every sixth tick.
constexpr int kTicksBetweenOpenings = 5;

// A hanging interface blocks for a second, so the show must not be locked meanwhile.
bool readInputPorts(VAK_IoPortInterface& ports, int& input)
{
    const QORVTimerUnlocker unlocker;
    return ports.getInputPorts(input);
}

// Events whose handlers work on the show.
bool needsPlaybackMutex(QEvent::Type type)
{
    return type == QEvent::MouseButtonRelease || type == QEvent::MouseMove || type == QEvent::Paint ||
           type == QEvent::MetaCall || type == QEvent::UpdateRequest;
}

} // namespace

ORV* theApp()
{
    return qobject_cast<ORV*>(QCoreApplication::instance());
}

ORV::ORV(int& argc, char** argv) : QApplication(argc, argv), undoStack_(new QUndoStack(this))
{
    setApplicationVersion(kBuildDate);
    ShowHost::setInstance(this);
    connect(this, &ORV::zflMissingQuestion, this, &ORV::onZflMissingQuestion, Qt::BlockingQueuedConnection);
    Dialogs::setRunner([](const std::function<void()>& dialog) {
        const QORVTimerUnlocker unlocker;
        dialog();
    });
}

ORV::~ORV()
{
    dmxInterface_.reset();
    midiInputs_.clear();
    delete undoStack_;
    show_.reset();
    remoteServer_.reset();
    ShowHost::setInstance(nullptr);
}

bool ORV::initDmxInterface()
{
    dmxInterface_.reset();
    dmxInterface_ = std::make_unique<DmxInterface>();
    return dmxInterface_->init(static_cast<VAK_SoftwareCode>(CLivery::SoftwareType::MainProgram));
}

void ORV::init()
{
    if (UserOptions::current().StartWithLastShow)
        mainWindow_->openLastShow();
    else
        mainWindow_->newFile();
    mainWindow_->refreshAll();

    installEventFilter(new KeyPressEater(this));
    startMidiInputs();
    startRemoteServer();
}

int ORV::getCurrentTab() const
{
    return mainWindow_ ? mainWindow_->currentTab() : SetupTab;
}

QString ORV::getLibraryFolder()
{
    const QString here = QDir::currentPath() + "/Zephora/";
    return QDir(here).exists() ? here : applicationDirPath() + "/Zephora/";
}

QString ORV::buildId() const
{
    return kBuildId;
}

void ORV::replaceShow(std::unique_ptr<CORVShow> show)
{
    emit showAboutToChange();
    {
        const QORVTimerLocker locker("ORV::replaceShow ");
        undoStack_->clear();
        undoStack_->setClean();
        show_.swap(show);
    }
    // Freeing a large show takes its time, and the lights of the new one are on.
    const QORVTimerUnlocker unlocker;
    show.reset();
    // Otherwise the allocator keeps up to a gigabyte until the program ends.
    ::malloc_trim(0);
}

void ORV::refreshAll()
{
    if (mainWindow_) mainWindow_->refreshAll();
}

void ORV::refreshView()
{
    if (mainWindow_) mainWindow_->refreshView();
}

QString ORV::askForMissingLibrary(const QString& libraryName)
{
    if (QThread::currentThread() == thread())
        onZflMissingQuestion(libraryName);
    else
        emit zflMissingQuestion(libraryName);
    return missingLibraryAnswer_;
}

void ORV::onZflMissingQuestion(const QString& libraryName)
{
    missingLibraryAnswer_.clear();
    QWidget* parent = activeModalWidget();
    Dialogs::warning(parent, QtTralex::tr("Warning"), QString("Unable to find the %1 library").arg(libraryName));
    missingLibraryAnswer_ = Dialogs::openFileName(parent, libraryName, getLibraryFolder(), "zfl2 Files (*.zfl2)");
}

void ORV::warn(const QString& title, const QString& text)
{
    warnings_.append({title, text});
    if (warnings_.size() == 1) QMetaObject::invokeMethod(this, &ORV::showWarnings, Qt::QueuedConnection);
}

// One at a time: an edit may cause hundreds, and each box would open inside the event loop of the one before.
void ORV::showWarnings()
{
    while (!warnings_.isEmpty()) {
        const auto [title, text] = warnings_.first();
        Dialogs::warning(nullptr, title, text);
        warnings_.removeFirst();
    }
}

bool ORV::isMidiLearnAvailable() const
{
    return !midiInputs_.empty();
}

bool ORV::isRemoteLearnAvailable() const
{
    return remoteServer_ && remoteServer_->isReady();
}

void ORV::sendRemoteValue(const CControlMessage& message)
{
    if (remoteServer_) remoteServer_->sendElementValue(message);
}

void ORV::startMidiInputs()
{
    const int count = MidiInput::portCount();
    for (int port = 0; port < count; ++port) {
        QString error;
        auto input = MidiInput::open(
            port, [this](const auto& message) { MidiInProc(message); }, &error);
        if (!input) {
            Dialogs::warning(nullptr, "Midi", error);
            return;
        }
        midiInputs_.push_back(std::move(input));
    }
}

void ORV::MidiInProc(const std::vector<unsigned char>& bytes)
{
    if (bytes.size() < 2) return;
    CControlMessage message;
    message.setMidiBytes(bytes[0], bytes[1], bytes.size() == 3 ? bytes[2] : 0);
    emit remoteMsgReceived(message);
    for (size_t i = 0; i < bytes.size(); ++i)
        qDebug().noquote() << "Midi Record:" << i << "=" << bytes[i];
}

void ORV::startRemoteServer()
{
    remoteServer_ = std::make_unique<QTapdeckServer>();
    connect(remoteServer_.get(), &QTapdeckServer::msgReceived, this, &ORV::eRemoteMsgReceived, Qt::DirectConnection);
    remoteServer_->start();
}

void ORV::eRemoteMsgReceived(CControlMessage message)
{
    const bool waits = QThread::currentThread() != thread();
    if (waits && !remoteMessagesLeft_.tryAcquire()) return;
    const QORVTimerLocker locker("ORV::eRemoteMsgReceived ");
    emit remoteMsgReceived(message);
    // Comes after the message itself.
    if (waits)
        QMetaObject::invokeMethod(
            this, [this] { remoteMessagesLeft_.release(); }, Qt::QueuedConnection);
}

void ORV::processTask()
{
    if (show_) {
        show_->Process();
        sendDmx();
        pollInputPorts();
    }
    if (mainWindow_) mainWindow_->processTask();
}

void ORV::sendDmx()
{
    VAK_Device* device = dmxInterface_ ? dmxInterface_->getDevice(0) : nullptr;
    if (!device || dmxInterface_->isReopening()) return;

    if (DmxInterface::canBeReopened(*device) && ticksSinceOpening_++ >= kTicksBetweenOpenings) {
        ticksSinceOpening_ = 0;
        dmxInterface_->startReopening(*device);
        return;
    }
    if (!device->isOpen()) return;
    ticksSinceOpening_ = 0;

    const int count = show_->GetNbUnivers();
    litUniverses_ = std::max(litUniverses_, count);
    for (int i = 0; i < litUniverses_; ++i) {
        VAK_DmxUniverse* universe = dmxInterface_->getUniverse(0, i);
        if (!universe) break;
        if (!universe->hasCapability(VAK_DmxUniverse::Output)) continue; // the Kavel5's second line only receives
        const VAK_DmxSecurisedBuffer& frame =
            i < count ? *show_->GetOutputBuffer(i) : VAK_DmxSecurisedBuffer::emptyUniverse();
        if (!universe->sendDmx(frame)) qDebug("DmxOut failed");
    }
}

void ORV::pollInputPorts()
{
    int input = 0;
    VAK_IoPortInterface* ports = dmxInterface_ ? dmxInterface_->getIoPortInterface(0) : nullptr;
    if (!ports || dmxInterface_->isReopening() || !readInputPorts(*ports, input)) return;
    const bool isHeld = input == std::exchange(lastInput_, input);
    if (input == 0) return;
    CControlMessage message;
    message.setInterfaceInput(input);
    message.event = isHeld ? CControlMessage::Move : CControlMessage::Down;
    emit remoteMsgReceived(message);
}

bool ORV::notify(QObject* receiver, QEvent* event)
{
    try {
        if (QThread::currentThread() != thread() || !needsPlaybackMutex(event->type()))
            return QApplication::notify(receiver, event);
        const QORVTimerLocker locker("ORV::notify ");
        return QApplication::notify(receiver, event);
    } catch (const std::exception& error) {
        qDebug() << "Exception thrown:" << error.what();
        return false;
    }
}
