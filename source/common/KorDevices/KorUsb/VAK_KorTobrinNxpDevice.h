#pragma once

#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/KorUsb/VAK_KorUsbDmxUniverse.h"
#include "KorDevices/KorUsb/VAK_UsbRtc.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <array>
#include <memory>

class VAK_DmxTuning;

// Base of the first family of the maker's USB interfaces with an NXP controller: plain DMX frames, a clock, and
// firmware that restarts the hardware through the boot loader where it doesn't know how to do it directly.
class VAK_KorTobrinNxpDevice : public VAK_KorUsbDevice, public VAK_UsbRtc
{
public:
    // A frame goes out in nine packets, at most every 25 milliseconds. Input is asked for, frame by frame.
    class VAK_KorTobrinNxpDmxUniverse : public VAK_KorUsbDmxUniverse
    {
    public:
        // Without `tuning` the line's timing can't be changed.
        VAK_KorTobrinNxpDmxUniverse(unsigned index, VAK_KorTobrinNxpDevice* device,
                                    const VAK_DmxCapabilities& capabilities,
                                    std::unique_ptr<VAK_DmxTuning> tuning = nullptr);
        ~VAK_KorTobrinNxpDmxUniverse() override;

        bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override;
        bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
        unsigned getSize() override { return VAK_DmxSecurisedBuffer::UniverseSize; }
        bool hasCapability(unsigned mode) override;
        bool setMode(int mode) override;
        bool hasDmxTuning() override { return tuning != nullptr; }
        VAK_DmxTuning* getDmxTuning() override;
        int getKindCode() override { return -1; }

    private:
        static constexpr unsigned kPacketSize = 64;
        static constexpr unsigned kPacketCount = 9;
        static constexpr unsigned kSlotsPerPacket = 57;
        using Packets = std::array<std::uint8_t, kPacketSize * kPacketCount>;

        // What doesn't belong to a slot is 0, but for the last byte.
        void fillPackets(const VAK_DmxSecurisedBuffer& frame);

        const std::unique_ptr<VAK_DmxTuning> tuning;
        Packets packets{};
        VAK_ElapsedTimer sinceFrame;
    };

    // The Kavel7 models deliver received frames by themselves.
    class VAK_Kavel7UsbDmxUniverse : public VAK_KorTobrinNxpDmxUniverse
    {
    public:
        VAK_Kavel7UsbDmxUniverse(unsigned index, VAK_KorTobrinNxpDevice* device,
                                 const VAK_DmxCapabilities& capabilities, std::unique_ptr<VAK_DmxTuning> tuning);

        bool getDmxIn(VAK_DmxSecurisedBuffer& frame) override;
    };

    bool restart(bool hotPlugExpected, bool waitForDevice) override;
    bool hasFirmwareFeature() override { return isCommunicationOpen(); }

protected:
    VAK_KorTobrinNxpDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    // For parameter blocks that go in pieces, up to 256 bytes.
    bool writeLargeParameterBlock(const void* data, std::size_t length);
    bool readLargeParameterBlock(void* buffer, std::size_t length);
    // For hardware that wants 256 bytes in one request.
    bool writePaddedParameterBlock(const void* data, std::size_t length);

    // Restarts by way of the boot loader.
    bool pRestart(bool hotPlugExpected, bool waitForDevice);
};
