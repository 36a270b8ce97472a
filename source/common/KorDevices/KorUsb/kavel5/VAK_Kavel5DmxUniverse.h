#pragma once

#include "KorDevices/KorUsb/early/EarlyUsbDmxUniverse.h"
#include "KorDevices/KorUsb/kavel5/VAK_Kavel5.h"
#include "runtime/threads/VAK_Thread.h"

#include <memory>

// A DMX line of the Kavel5 family. As an input it has a thread that keeps the last frame for getDmxIn; listeners are
// not told of frames.
class VAK_Kavel5::VAK_Kavel5DmxUniverse : public EarlyUsbDmxUniverse
{
public:
    VAK_Kavel5DmxUniverse(unsigned index, VAK_Kavel5* device, const VAK_DmxCapabilities& capabilities);
    ~VAK_Kavel5DmxUniverse() override;

    bool setMode(int mode) override;
    bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
    int getKindCode() override { return static_cast<int>(index); }

    // Waits for the thread's end. The caller may hold the device's lock, and may be the thread itself.
    void stopReceiving();

private:
    class VAK_ReceivingThread;

    bool startReceiving();
    // Waits for one frame, without the device's lock.
    bool readDmxIn(VAK_UsbTransfert& channel, std::uint32_t timeout);

    VAK_Mutex inputMutex; // guards the frame
    VAK_DmxSecurisedBuffer received{VAK_DmxSecurisedBuffer::UniverseSize};
    std::unique_ptr<VAK_ReceivingThread> thread; // made on first use, under the device's lock
};
