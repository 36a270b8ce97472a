#pragma once

// Paces a broadcast: a network bus that sends to many networks at once waits here after each datagram.
class VAK_Delayer
{
public:
    virtual ~VAK_Delayer() = default;
    virtual void delay() = 0;
};
