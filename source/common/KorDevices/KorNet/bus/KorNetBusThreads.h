#pragma once

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "runtime/threads/VAK_Thread.h"

// Polls the networks, and acts on answers, and on their absence, where that may take time or needs a lock. The library
// listens for new interfaces from the start; a bus without listeners doesn't poll.
class VAK_KorNetBus::AnswerThread : public VAK_Thread
{
public:
    explicit AnswerThread(VAK_KorNetBus& bus);

private:
    intptr_t run() override;
    bool isHotPlugHeard();

    VAK_KorNetBus& bus;
};

// Sends the keep-alives, on time whatever the rest of the bus is doing: it never takes the bus lock.
class VAK_KorNetBus::KorNetAlive : public VAK_Thread
{
public:
    explicit KorNetAlive(VAK_KorNetBus& bus);

private:
    intptr_t run() override;
    // True when the interface is gone.
    static bool checkDevice(VAK_KorNetDevice& device);

    VAK_KorNetBus& bus;
};
