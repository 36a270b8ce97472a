#pragma once

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "runtime/threads/VAK_Thread.h"

// Acts on discovery answers where that may take time or needs a device's lock.
class VAK_KorNetBus::AnswerThread : public VAK_Thread
{
public:
    explicit AnswerThread(VAK_KorNetBus& bus);

private:
    intptr_t run() override;

    VAK_KorNetBus& bus;
};

// Sends the keep-alives, and polls the networks while somebody listens for new interfaces.
class VAK_KorNetBus::KorNetAlive : public VAK_Thread
{
public:
    explicit KorNetAlive(VAK_KorNetBus& bus);

private:
    intptr_t run() override;
    bool isHotPlugHeard();
    // True when the interface is gone.
    static bool checkDevice(VAK_KorNetDevice& device);

    VAK_KorNetBus& bus;
};
