#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDmxUniverse.h"
#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"
#include "devices/dmx/VAK_DmxTuningV1.h"

#include <array>
#include <memory>

// A DMX line of the second NXP family; its frames have as many bytes as it has channels. Input is fetched frame by
// frame (mode Input), or comes by itself (mode InputEvents): then one read is always pending, and its listeners are
// called on the bus's notification thread.
class VAK_KorVarnakNxpDevice::VAK_KorVarnakNxpDmxUniverse : public VAK_KorUsbDmxUniverse
{
public:
    static constexpr std::uint8_t kModeRequest = 48;

    VAK_KorVarnakNxpDmxUniverse(unsigned index, VAK_KorVarnakNxpDevice* device,
                                const VAK_DmxCapabilities& capabilities);

    bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override;
    bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
    unsigned getSize() override { return size; }
    bool hasCapability(unsigned mode) override;
    bool setMode(int mode) override;
    bool hasDmxTuning() override { return true; }
    VAK_DmxTuning* getDmxTuning() override { return &tuning; }
    int getKindCode() override { return 1; }

    // With the frames that the device itself has dropped, where its firmware counts them.
    std::uint64_t getSkippedFrameCount() override;
    void resetFrameCount() override;

    // The end of any transfer of the device, on the notification thread and without the device's lock.
    // False when input was to go on and can't.
    bool onTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count);

private:
    using Frame = std::array<std::uint8_t, VAK_DmxSecurisedBuffer::UniverseSize>;

    bool isKeyStreamReady();
    bool encryptDmxBuffer(std::uint8_t* buffer, std::size_t length);
    bool changeMode(int newMode);
    bool requestMode(int newMode);
    std::uint16_t counterIndex() const;

    bool startInputEvents();
    bool stopInputEvents();
    bool onInputFrame(std::uint32_t count);

    VAK_KorVarnakNxpDevice* const owner;
    const unsigned size;
    VAK_DmxTuningV1 tuning;
    bool inputStartDue = true;
    bool deviceCountsFrames = true;

    VAK_Mutex inputMutex;                         // guards what follows; taken after the device's lock
    std::weak_ptr<VAK_UsbTransfert> inputChannel; // empty unless input comes by itself
    Frame received{};
};
