#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"
#include "devices/dmx/VAK_DmxUniverse.h"
#include "runtime/threads/VAK_Mutex.h"

class VAK_KorNetDevice;

// A DMX line of an Ethernet interface. Frames go out and come in as datagrams, unpaced and without the device lock; a
// change of direction is a command. One thread at a time sends.
class VAK_KorNetDmxUniverse : public VAK_DmxUniverse
{
public:
    VAK_KorNetDmxUniverse(unsigned index, VAK_KorNetDevice& device, const VAK_DmxCapabilities& capabilities);

    // A frame that comes during a file transfer is skipped.
    bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override;
    bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
    unsigned getSize() override { return KorNet::kMostLevels; }
    bool setMode(int mode) override;
    int getKindCode() override { return -1; }

    // On the bus's receive thread.
    void onDmxIn(const KorNet::DmxIn& input);

protected:
    virtual KorNet::DmxDatagram makeDatagram(const std::uint8_t* levels, std::size_t count);

    VAK_KorNetDevice& device;

private:
    const unsigned index;
    VAK_Mutex inputMutex;
    VAK_DmxSecurisedBuffer dmxIn{KorNet::kMostLevels};
};

// A line that is always an output; the interface is told nothing.
class KorNetOutputUniverse : public VAK_KorNetDmxUniverse
{
public:
    KorNetOutputUniverse(unsigned index, VAK_KorNetDevice& device, const VAK_DmxCapabilities& capabilities);

    bool hasCapability(unsigned wanted) override { return wanted == Output; }
    int getMode() override { return Output; }
    bool setMode(int wanted) override { return wanted == Output; }
    bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
};
