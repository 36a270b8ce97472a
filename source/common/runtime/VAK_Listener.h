#pragma once

// Base of every listener of the hardware library. The user owns the listener and removes it before destroying it.
class VAK_Listener
{
public:
    // Called by VAK_ListenerManager when it registers the listener; a listener class may declare its own.
    void attached() {}

protected:
    VAK_Listener() = default;
    ~VAK_Listener() = default;
};
