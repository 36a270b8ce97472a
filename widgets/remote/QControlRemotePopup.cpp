/*
 * Learns one Tapdeck command into a CControlMessage that belongs to the caller and must stay alive
 * while it is set here. Once a command is known, messages that match it go to applyCommand.
 * Without a message to learn into, the menu's actions are disabled.
 */
#include "widgets/remote/QControlRemotePopup.h"

#include "app/ORV.h"
#include "support/QtTralex.h"

#include <QActionGroup>

QControlRemotePopup::QControlRemotePopup(QWidget* parent, int elementType)
    : QControlPopup(parent), elementType_(elementType)
{
}

void QControlRemotePopup::setLearnMessage(CControlMessage* message)
{
    // Learning that is still under way would otherwise store its result in the new message.
    stopLearning();
    learned_ = message;
    if (learned_ && !learned_->isNull()) connectRemoteMessages();
}

QActionGroup* QControlRemotePopup::learnMenu()
{
    QActionGroup* group = learnActions(QtTralex::tr("Learn Tapdeck command..."), QtTralex::tr("Clear Tapdeck command"));
    group->actions()[0]->setEnabled(learned_ && theApp()->isRemoteLearnAvailable());
    group->actions()[1]->setEnabled(learned_ && !learned_->isNull());
    return group;
}

void QControlRemotePopup::OnMenuRemote(QAction* action)
{
    if (action == learnMenu()->actions()[0]) {
        startLearning({CControlMessage::Remote});
    } else if (learned_) {
        learned_->clear();
        markShowModified();
        disconnectRemoteMessages();
    }
}

void QControlRemotePopup::OnMessageReceived(CControlMessage message)
{
    if (isLearning(message)) {
        stopLearning();
        if (message.isNull()) return;
        // A message from another type of element ends the learning, too, but leaves the old
        // command as it was.
        if (learned_ && message.getType() == elementType_) {
            learned_->set(message);
            markShowModified();
        }
        connectRemoteMessages();
    } else if (learned_ && isCommand(*learned_, message)) {
        applyCommand(message);
    }
}

void QControlRemotePopup::OnCancelLearningMessage()
{
    stopLearning();
}
