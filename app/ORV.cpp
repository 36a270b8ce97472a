/*
 * The application object ties the show, the main window, the DMX interface and the remote inputs
 * together. Messages from MIDI, the remote server and the interface's input ports all end in
 * `eRemoteMsgReceived`, which hands them to the GUI thread before anybody receives them. The show
 * is exchanged under the playback mutex, while boxes for the user are queued and opened one by one
 * without it. During `init` such boxes are only collected; they open once the event loop runs.
 */
#include "app/ORV.h"

#include "Core/commands/steps/LevelGesture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/UserOptions.h"
#include "app/input/KeyPressEater.h"
#include "app/input/MidiInput.h"
#include "app/input/QTapdeckServer.h"
#include "app/playback/DmxInterface.h"
#include "support/ClickFilter.h"
#include "support/HeldKeyFilter.h"
#include "support/NumberFilter.h"
#include "support/QtTralex.h"
#include "support/WheelFilter.h"
#include "support/dialogs/Dialogs.h"

#include <QDebug>
#include <QDir>
#include <QEvent>
#include <QScopedValueRollback>
#include <QThread>
#include <QUndoStack>

#include <malloc.h>
#include <utility>

namespace {

constexpr char kBuildId[] = "14.1223.10630.457";
constexpr char kBuildDate[] = "Dec 23 2014";

// Painting, and whatever changes a window itself, has to wait for the window system.
[[maybe_unused]] bool waitsForWindowSystem(const QObject& receiver, const QEvent& event)
{
    switch (event.type()) {
    case QEvent::Paint:
        return true;
    case QEvent::Show:
    case QEvent::Hide:
    case QEvent::Close:
    case QEvent::WindowTitleChange:
    case QEvent::ModifiedChange:
    case QEvent::WindowStateChange:
        // Events go to objects of every kind, so the widget test has to come before the cast.
        return receiver.isWidgetType() && static_cast<const QWidget&>(receiver).isWindow();
    default:
        return false;
    }
}

// Qt remembers a modifier key that was let go until the next event of the keyboard or mouse, and a hand on a MIDI desk
// causes none.
Qt::KeyboardModifiers modifiersFor(const CControlMessage& message)
{
    // Shift only types the key.
    if (message.getSource() == CControlMessage::Keyboard)
        return QGuiApplication::keyboardModifiers() & ~Qt::ShiftModifier;
    // What is held in another program isn't meant.
    const bool isActive = QGuiApplication::applicationState() == Qt::ApplicationActive;
    // Asks the window system for the keys held right now, instead of the state Qt remembers.
    return isActive ? QGuiApplication::queryKeyboardModifiers() : Qt::NoModifier;
}

} // namespace

ORV* theApp()
{
    // Null when there is no application object or it is of another class.
    return qobject_cast<ORV*>(QCoreApplication::instance());
}

ORV::ORV(int& argc, char** argv) : QApplication(argc, argv), undoStack_(new QUndoStack(this))
{
    setApplicationVersion(kBuildDate);
    ShowHost::setInstance(this);
    // The emitting thread sleeps until the slot has returned. Emitted in the GUI thread this would
    // deadlock, which is why askForMissingLibrary calls the slot directly there.
    connect(this, &ORV::zflMissingQuestion, this, &ORV::onZflMissingQuestion, Qt::BlockingQueuedConnection);
    Dialogs::setRunner([](const std::function<void()>& dialog) {
        // Held for as long as the dialog runs, so a handler that has the mutex doesn't stop
        // playback with its question.
        const QORVTimerUnlocker unlocker;
        dialog();
    });
}

ORV::~ORV()
{
    // The interface goes first, as its callback calls into this object. The undo stack is deleted
    // by hand: left to its parent, it would outlive the show.
    dmxInterface_.reset();
    midiInputs_.clear();
    delete undoStack_;
    show_.reset();
    remoteServer_.reset();
    ShowHost::setInstance(nullptr);
}

bool ORV::initDmxInterface()
{
    // The old interface has to be gone before the new one is built; the assignment alone would
    // build the new one first.
    dmxInterface_.reset();
    dmxInterface_ = std::make_unique<DmxInterface>([this](int input) { onInputPorts(input); });
    return dmxInterface_->init(static_cast<VAK_SoftwareCode>(CLivery::SoftwareType::MainProgram));
}

void ORV::init()
{
    starting_ = true;
    if (UserOptions::current().StartWithLastShow)
        mainWindow_->openLastShow();
    else
        mainWindow_->newFile();
    mainWindow_->refreshAll();

    // Qt asks the filter installed last first, so HeldKeyFilter sees an event before the others
    // and NumberFilter after them. Changing the order changes who can swallow a key.
    installEventFilter(new NumberFilter(this));
    installEventFilter(new KeyPressEater(this));
    installEventFilter(new WheelFilter(this));
    installEventFilter(new ClickFilter(this));
    installEventFilter(new HeldKeyFilter(this));
    startMidiInputs();
    startRemoteServer();
    starting_ = false;
    // Boxes collected since `starting_` was set have posted nothing themselves, so this one call
    // opens them.
    if (!boxes_.isEmpty()) QMetaObject::invokeMethod(this, &ORV::openBoxes, Qt::QueuedConnection);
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
    // Sent before the mutex is taken here, while the old show is still in place.
    emit showAboutToChange();
    {
        const QORVTimerLocker locker("ORV::replaceShow ");
        LevelGesture::current() = {};
        undoStack_->clear();
        undoStack_->setClean();
        // Has to come before the swap, while both shows are at hand.
        if (show && show_) show->ContinueFrom(*show_);
        if (show) show->EnterMode(getCurrentTab());
        // A tick sees either the old show or the complete new one. Afterwards `show` holds the old
        // one, which is freed below.
        show_.swap(show);
    }
    // Freeing a large show takes its time, and the lights of the new one are on.
    const QORVTimerUnlocker unlocker;
    show.reset();
    // Otherwise the allocator keeps up to a gigabyte until the program ends.
    ::malloc_trim(0);
}

void ORV::finishChanges()
{
    // Held over both steps, so that no tick comes between the end of the changes and their
    // recording.
    const QORVTimerLocker locker("ORV::finishChanges ");
    emit changesAboutToEnd();
    LevelGesture::current().record();
}

void ORV::refreshAll()
{
    if (mainWindow_) mainWindow_->refreshAll();
}

void ORV::refreshView()
{
    if (mainWindow_) mainWindow_->refreshView();
}

bool ORV::allowsLtp() const
{
    return UserOptions::current().LTP;
}

QString ORV::askForMissingLibrary(const QString& libraryName)
{
    if (QThread::currentThread() == thread())
        onZflMissingQuestion(libraryName);
    else
        emit zflMissingQuestion(libraryName);
    // Either way the slot is through by now, so the answer belongs to this question.
    return missingLibraryAnswer_;
}

void ORV::onZflMissingQuestion(const QString& libraryName)
{
    // Without this, a question that is put off during the start would return the path chosen for
    // an earlier library.
    missingLibraryAnswer_.clear();
    QWidget* parent = activeModalWidget();
    const QString text = QString("Unable to find the %1 library").arg(libraryName);
    // The show starts without it. Opened from the menu, the file asks again.
    if (starting_) return warn(QtTralex::tr("Warning"), text);
    Dialogs::warning(parent, QtTralex::tr("Warning"), text);
    missingLibraryAnswer_ = Dialogs::openFileName(parent, libraryName, getLibraryFolder(), "zfl2 Files (*.zfl2)");
}

void ORV::warn(const QString& title, const QString& text)
{
    openLater([title, text] { Dialogs::warning(nullptr, title, text); });
}

void ORV::tell(const std::function<void()>& box)
{
    starting_ ? openLater(box) : box();
}

void ORV::openLater(const std::function<void()>& box)
{
    boxes_.append(box);
    // Only the first box posts a call. Later ones are found by the loop in openBoxes, and those
    // from the start by `init`.
    if (boxes_.size() == 1 && !starting_) QMetaObject::invokeMethod(this, &ORV::openBoxes, Qt::QueuedConnection);
}

// One at a time: each further box would open inside the event loop of the one before.
void ORV::openBoxes()
{
    while (!boxes_.isEmpty() && !starting_) {
        // A copy, because the list may grow while the box is open.
        const std::function<void()> box = boxes_.first();
        box();
        // Removed only after it is closed: until then the list isn't empty, so openLater posts no
        // second openBoxes into the event loop of this box.
        boxes_.removeFirst();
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
        // A port that fails to open is reported and the others are still tried.
        if (input)
            midiInputs_.push_back(std::move(input));
        else
            warn("Midi", error);
    }
}

void ORV::MidiInProc(const std::vector<unsigned char>& bytes)
{
    if (bytes.size() < 2) return;
    CControlMessage message;
    // A message of two bytes, such as C0 05, gets 0 as its third.
    message.setMidiBytes(bytes[0], bytes[1], bytes.size() == 3 ? bytes[2] : 0);
    eRemoteMsgReceived(message);
    for (size_t i = 0; i < bytes.size(); ++i)
        qDebug().noquote() << "Midi Record:" << i << "=" << bytes[i];
}

void ORV::startRemoteServer()
{
    remoteServer_ = std::make_unique<QTapdeckServer>();
    // Runs in the thread that emits; eRemoteMsgReceived does the change of thread itself, through
    // the inbox.
    connect(remoteServer_.get(), &QTapdeckServer::msgReceived, this, &ORV::eRemoteMsgReceived, Qt::DirectConnection);
    remoteServer_->start();
}

void ORV::eRemoteMsgReceived(CControlMessage message)
{
    if (QThread::currentThread() == thread()) {
        if (isLeftover(message)) return;
        // Both values hold only while the receivers run and are put back afterwards, also when one
        // of them throws.
        const QScopedValueRollback teaching(teaching_, learnedSources_.contains(message.getSource()));
        // Asked here, since the window system may take its time, and receivers hold the playback mutex.
        const QScopedValueRollback modifiers(commandModifiers_, std::optional(modifiersFor(message)));
        emit remoteMsgReceived(message);
    } else if (inbox_.put(message)) {
        QMetaObject::invokeMethod(this, &ORV::deliverMessages, Qt::QueuedConnection);
    }
}

bool ORV::isLeftover(const CControlMessage& message)
{
    if (learnedSources_.contains(message.getSource())) {
        // While a source is being learned, its last message is kept, to recognise its echo once
        // learning is over.
        taught_ = message;
        return false;
    }
    // A different message passes and leaves the kept one waiting.
    if (taught_.isNull() || taught_ != message) return false;
    // Counts once: the next equal message passes. This one is swallowed if it is a release or no
    // press at all.
    taught_.clear();
    return !message.isPress() || message.getEvent() == CControlMessage::Up;
}

void ORV::deliverMessages()
{
    // In the GUI thread now, so each message takes the direct branch. One call empties the inbox,
    // however many messages have gathered.
    for (const CControlMessage& message : inbox_.takeAll())
        eRemoteMsgReceived(message);
}

void ORV::processTask()
{
    if (show_) {
        // Computed before it is sent, so the interface gets the levels of this tick.
        show_->Process();
        if (dmxInterface_) dmxInterface_->send(*show_);
    }
    if (mainWindow_) mainWindow_->processTask();
}

void ORV::onInputPorts(int input)
{
    // The last input is stored even when it is 0. So 3, 3 gives Down and Move, while 3, 0, 3 gives
    // Down twice.
    const bool isHeld = input == std::exchange(lastInput_, input);
    if (input == 0) return;
    CControlMessage message;
    message.setInterfaceInput(input);
    message.event = isHeld ? CControlMessage::Move : CControlMessage::Down;
    eRemoteMsgReceived(message);
}

bool ORV::notify(QObject* receiver, QEvent* event)
{
    // Waiting for the window system with the mutex held would stop the lights, so debug builds
    // halt here.
    Q_ASSERT(!QORVTimerLocker::isHeld() || !waitsForWindowSystem(*receiver, *event));
    try {
        return QApplication::notify(receiver, event);
    } catch (const std::exception& error) {
        // Exceptions must not travel through Qt's event loop. The event counts as not handled and
        // the program goes on.
        qDebug() << "Exception thrown:" << error.what();
        return false;
    }
}
