// The mix-in of every control that the user can bind to a key, a MIDI message or an element of the remote-control app
// by example: choose "Learn ...", operate the thing, and from then on it works the control. The control keeps its
// learned commands itself and decides what a command does; this class runs the learning step, with one waiting dialog
// for the whole program, and the control's connection to the application's stream of control messages.
// GUI thread only. The owner is the control itself; it outlives the mix-in as its first base.
#pragma once

#include "Core/show/CControlMessage.h"

#include <QMetaObject>
#include <QVector>

class QActionGroup;
class QObject;
class QProgressDialog;

class QRemoteItem
{
public:
    // The entries of the learn menu, by their position in the action group.
    enum MenuEntry { LearnKeyboard, ClearKeyboard, LearnMidi, ClearMidi, LearnRemote, ClearRemote };

    explicit QRemoteItem(QObject* owner);
    QRemoteItem(const QRemoteItem&) = delete;
    QRemoteItem& operator=(const QRemoteItem&) = delete;

    // A control message arrived: to be learned if isLearning(message), to be obeyed otherwise.
    virtual void OnMessageReceived(CControlMessage message) = 0;
    // The user gave up the learning step.
    virtual void OnCancelLearningMessage() = 0;

    // Waits for the next message of these sources, which comes through OnMessageReceived. The control calls
    // stopLearning there. A control that was listening goes on listening afterwards, whatever came of the step.
    void startLearning(const QVector<int>& sources);
    void stopLearning();
    bool isLearning(const CControlMessage& message) const;

    // A control listens for as long as it has a learned command. Connecting twice changes nothing.
    void connectRemoteMessages();
    void disconnectRemoteMessages();

    // The six entries, made when they are first asked for.
    QActionGroup* actionGroup();
    // What one of the learn entries waits for.
    static int sourceOf(int learnEntry);
    // Enables the entries that make sense for a control with these commands.
    void updateActionGroup(const CControlMessage& keyboard, const CControlMessage& midi, const CControlMessage& remote);

    // True when the message is the learned command operated again: the same element of the same source. A control
    // without a command obeys nothing.
    static bool isCommand(const CControlMessage& learned, const CControlMessage& message);

protected:
    ~QRemoteItem();

    // Learned commands are saved with the show.
    static void markShowModified();

private:
    // Shows it while some control learns. It opens and closes when the playback mutex is free.
    static void updateWaitingDialog();

    // Shared by all: the dialog of the running step, the control that learns, and how many controls there are.
    static QProgressDialog* waitingDialog_;
    static QRemoteItem* learner_;
    static int items_;

    QObject* owner_;
    QActionGroup* actionGroup_ = nullptr;
    QMetaObject::Connection messages_;
    QMetaObject::Connection canceled_;
    bool wasListening_ = false;
};
