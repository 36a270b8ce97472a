// Where control messages from other threads wait for the GUI thread. Of each control only the newest level waits, so a
// flood of them takes no memory and nothing that is out of date is done; a press and its release both wait. Owned by
// the application object.
#pragma once

#include "Core/show/CControlMessage.h"

#include <QHash>
#include <QMutex>

#include <list>

class ControlInbox
{
public:
    // True when it was empty: the GUI thread has to be told.
    bool put(const CControlMessage& message);
    // All that waits, in the order in which it came.
    std::list<CControlMessage> takeAll();

private:
    // Makes room for another control: what one did before its newest message goes first. False if there is none such.
    bool dropOutdated();

    QMutex mutex_;
    std::list<CControlMessage> waiting_;
    QHash<qint64, std::list<CControlMessage>::iterator> newest_; // of each control
};
