/*
 * Stores a copy of the newest DMX frame and passes each one on to the listeners. Raw bytes enter
 * through dispatchDmxInBytes, which makes a frame of them for dispatchDmxIn. getDmxIn copies the
 * stored frame out under the read lock.
 */
#include "devices/dmx/VAK_DmxInEvent.h"

VAK_DmxInEvent::VAK_DmxInEvent() : lastFrame(VAK_DmxSecurisedBuffer::UniverseSize) {}

bool VAK_DmxInEvent::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    VAK_RWLLocker locker(frameLock, VAK_RWLLocker::Read);
    frame = lastFrame;
    return true;
}

void VAK_DmxInEvent::addDmxInListener(DmxInEventCallBack* listener)
{
    dmxInListeners.addListener(listener);
}

void VAK_DmxInEvent::removeDmxInListener(DmxInEventCallBack* listener)
{
    dmxInListeners.removeListener(listener);
}

void VAK_DmxInEvent::dispatchDmxIn(VAK_Device* device, int universe, int value, const VAK_DmxSecurisedBuffer& frame)
{
    {
        // The lock ends before notify, so a listener can call getDmxIn and gets this frame or a
        // newer one.
        VAK_RWLLocker locker(frameLock, VAK_RWLLocker::Write);
        lastFrame = frame;
    }
    dmxInListeners.notify(&DmxInEventCallBack::onDmxIn, device, universe, value, frame);
}

void VAK_DmxInEvent::dispatchDmxInBytes(VAK_Device* device, int universe, int value, const uint8_t* bytes, size_t count)
{
    VAK_DmxSecurisedBuffer frame(count);
    frame.setValues(bytes, count);
    dispatchDmxIn(device, universe, value, frame);
}
