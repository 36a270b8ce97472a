/*
 * Runs the learning step for controls that take outside commands. startLearning makes one control
 * the learner, tells the application which sources to capture and has the waiting dialog shown;
 * the message then comes through the connection made here to that control's OnMessageReceived, and
 * stopLearning takes the step back. The dialog, the learner and the number of controls are static,
 * so a new step first ends the running one.
 */
#include "widgets/remote/QRemoteItem.h"

#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "app/ShowEdit.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"

#include <QAction>
#include <QActionGroup>
#include <QApplication>
#include <QPointer>
#include <QProgressDialog>
#include <QShortcut>
#include <QShowEvent>

QProgressDialog* QRemoteItem::waitingDialog_ = nullptr;
QRemoteItem* QRemoteItem::learner_ = nullptr;
int QRemoteItem::items_ = 0;

namespace {

// A dialog that opens meanwhile would lie behind this one, which stays on top.
class WaitingDialog : public QProgressDialog
{
public:
    using QProgressDialog::QProgressDialog;

protected:
    bool event(QEvent* event) override
    {
        // Reported as a cancellation, which ends the learning step through the connection that
        // startLearning made.
        if (event->type() == QEvent::WindowBlocked) emit canceled();
        return QProgressDialog::event(event);
    }
    void showEvent(QShowEvent* event) override
    {
        // Read before the dialog comes up and may become the active window itself. A spontaneous
        // event comes from the window system, after minimizing for instance, and must not replace
        // the window noted first.
        if (!event->spontaneous()) formerWindow_ = QApplication::activeWindow();
        QProgressDialog::showEvent(event);
    }
    void hideEvent(QHideEvent* event) override
    {
        QProgressDialog::hideEvent(event);
        if (!event->spontaneous()) Dialogs::returnKeyboard(formerWindow_);
    }

private:
    // Becomes null by itself if that window is deleted while the dialog is open.
    QPointer<QWidget> formerWindow_;
};

QProgressDialog* makeWaitingDialog()
{
    // A tool window: any other kind would close the open picker that is learning.
    auto* dialog = new WaitingDialog(QtTralex::tr("Waiting command..."), QtTralex::tr("Abort"), 0, 0, nullptr,
                                     Qt::Tool | Qt::FramelessWindowHint | Qt::WindowTitleHint |
                                         Qt::WindowStaysOnTopHint | Qt::CustomizeWindowHint);
    dialog->setWindowTitle(QCoreApplication::applicationName());
    dialog->setWindowModality(Qt::WindowModal);
    // The user may go on in the main window, where the keyboard is then.
    auto* escape = dialog->findChild<QShortcut*>();
    escape->setContext(Qt::ApplicationShortcut);
    // A level that is being typed has an Escape of its own, and of two Qt would obey neither.
    QObject::connect(escape, &QShortcut::activatedAmbiguously, dialog, &QProgressDialog::canceled);
    // The main window can be closed before it, and the program ends then.
    dialog->setAttribute(Qt::WA_QuitOnClose, false);
    return dialog;
}

} // namespace

QRemoteItem::QRemoteItem(QObject* owner) : owner_(owner)
{
    ++items_;
}

QRemoteItem::~QRemoteItem()
{
    // The step ends first, so that learner_ never points to a destroyed control. The dialog has no
    // parent, so the last control deletes it; a call that updateWaitingDialog still has pending
    // then finds null and does nothing.
    stopLearning();
    disconnectRemoteMessages();
    if (--items_ == 0) {
        delete waitingDialog_;
        waitingDialog_ = nullptr;
    }
}

void QRemoteItem::startLearning(const QVector<int>& sources)
{
    // This may be the same control. Its old step has to end before wasListening_ is read, or the
    // connection made only for learning would count as listening and stay for good.
    if (learner_) learner_->stopLearning();

    wasListening_ = bool(messages_);
    connectRemoteMessages();
    if (!waitingDialog_) waitingDialog_ = makeWaitingDialog();
    canceled_ =
        QObject::connect(waitingDialog_, &QProgressDialog::canceled, owner_, [this] { OnCancelLearningMessage(); });
    learner_ = this;
    theApp()->setLearning(sources);
    updateWaitingDialog();
}

void QRemoteItem::stopLearning()
{
    // Only the learner can end the step, so the destructor of another control leaves it alone.
    if (learner_ != this) return;

    learner_ = nullptr;
    theApp()->setLearning({});
    // The dialog is shared: a connection left here would bring the cancellation of a later step to
    // this control as well.
    QObject::disconnect(canceled_);
    updateWaitingDialog();
    if (!wasListening_) disconnectRemoteMessages();
}

bool QRemoteItem::isLearning(const CControlMessage& message) const
{
    return learner_ == this && theApp()->isLearning(message.getSource());
}

// A control may have to stop while the show changes.
void QRemoteItem::updateWaitingDialog()
{
    // learner_ is read when the call runs, not when it is posted. A stop followed at once by a new
    // start therefore leaves the dialog open.
    QORVTimerLocker::afterwards([] {
        if (waitingDialog_) learner_ ? waitingDialog_->show() : waitingDialog_->cancel();
    });
}

void QRemoteItem::connectRemoteMessages()
{
    if (messages_) return;
    // Only the source being learned is held back: while one control learns MIDI, a key still works
    // the others.
    const auto receive = [this](const CControlMessage& message) {
        // What one control learns, no other one obeys.
        if (isLearning(message) || !theApp()->isLearning(message.getSource())) OnMessageReceived(message);
    };
    messages_ = QObject::connect(theApp(), &ORV::remoteMsgReceived, owner_, receive);
}

void QRemoteItem::disconnectRemoteMessages()
{
    QObject::disconnect(messages_);
    messages_ = {};
}

QActionGroup* QRemoteItem::actionGroup()
{
    // The texts stand in the order of MenuEntry, because the entries are found by their position.
    if (!actionGroup_) {
        actionGroup_ = new QActionGroup(owner_);
        for (const char* text : {"Learn keyboard command...", "Clear keyboard command...", "Learn MIDI command...",
                                 "Clear MIDI command...", "Learn Tapdeck command...", "Clear Tapdeck command..."})
            actionGroup_->addAction(new QAction(QtTralex::tr(text), owner_));
    }
    return actionGroup_;
}

int QRemoteItem::sourceOf(int learnEntry)
{
    // Meant for the learn entries alone; whatever is not one of the first two comes out as Remote.
    if (learnEntry == LearnKeyboard) return CControlMessage::Keyboard;
    return learnEntry == LearnMidi ? CControlMessage::Midi : CControlMessage::Remote;
}

void QRemoteItem::updateActionGroup(const CControlMessage& keyboard, const CControlMessage& midi,
                                    const CControlMessage& remote)
{
    const QList<QAction*> actions = actionGroup()->actions();
    actions[ClearKeyboard]->setEnabled(!keyboard.isNull());
    actions[LearnMidi]->setEnabled(theApp()->isMidiLearnAvailable());
    actions[ClearMidi]->setEnabled(!midi.isNull());
    actions[LearnRemote]->setEnabled(theApp()->isRemoteLearnAvailable());
    actions[ClearRemote]->setEnabled(!remote.isNull());
}

bool QRemoteItem::isCommand(const CControlMessage& learned, const CControlMessage& message)
{
    return !learned.isNull() && learned == message && learned.getSource() == message.getSource();
}

// The leading :: picks the global function; without it this one would call itself endlessly.
void QRemoteItem::markShowModified()
{
    ::markShowModified();
}
