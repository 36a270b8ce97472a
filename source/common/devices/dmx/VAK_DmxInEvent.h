#pragma once

#include "runtime/VAK_DmxSecurisedBuffer.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/threads/VAK_ReadWriteLock.h"

#include <cstddef>
#include <cstdint>

class VAK_Device;

// Something from which DMX can be read.
class VAK_DmxIn
{
public:
    virtual ~VAK_DmxIn() = default;
    // Fills the buffer with the last frame, taking over its size.
    virtual bool getDmxIn(VAK_DmxSecurisedBuffer& frame) = 0;
};

// Keeps the last received frame and tells listeners of each new one. Frames arrive on the receive thread of the
// device's family and may be read on any thread.
class VAK_DmxInEvent : public VAK_DmxIn
{
public:
    // Called on the receive thread.
    class DmxInEventCallBack : public VAK_Listener
    {
    public:
        virtual ~DmxInEventCallBack() = default;
        virtual void onDmxIn(VAK_Device* device, int universe, int value, const VAK_DmxSecurisedBuffer& frame) = 0;
    };

    VAK_DmxInEvent();

    // Before the first frame: 512 slots at 0.
    bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;

    virtual void addDmxInListener(DmxInEventCallBack* listener);
    virtual void removeDmxInListener(DmxInEventCallBack* listener);

    // For the families: stores a received frame and tells the listeners. The value is the family's own.
    void dispatchDmxIn(VAK_Device* device, int universe, int value, const VAK_DmxSecurisedBuffer& frame);
    void dispatchDmxInBytes(VAK_Device* device, int universe, int value, const uint8_t* bytes, size_t count);

private:
    VAK_DmxSecurisedBuffer lastFrame;
    VAK_ReadWriteLock frameLock;
    VAK_ListenerManager<DmxInEventCallBack> dmxInListeners;
};
