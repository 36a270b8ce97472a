#pragma once

#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/early/EarlyUsbDevice.h"

#include <array>
#include <atomic>

// Base of the Kavel5 models: one DMX output, one DMX input, input ports and three buttons. The library reads and writes
// the device's memory directly; the identity lies in a parameter area there.
class VAK_Kavel5 : public EarlyUsbDevice, public VAK_UsbIoPortDevice<2>
{
public:
    struct AreaField
    {
        std::uint32_t offset;
        std::uint32_t readSize;
        std::uint32_t writeSize;
    };
    static constexpr AreaField kAreaText{0, 30, 30};
    static constexpr AreaField kAreaByte30{30, 1, 1};
    static constexpr AreaField kAreaByte31{31, 1, 1};
    static constexpr AreaField kSerialNumber{32, 4, 4};
    static constexpr AreaField kIdentityBlock{36, 24, 12};
    static constexpr AreaField kAreaWord48{48, 4, 4};

    ~VAK_Kavel5() override = 0;

    // Addresses count bytes, and are even: the device counts words.
    bool readMemory(std::uint32_t address, std::uint32_t length, void* buffer);
    bool writeMemory(std::uint32_t address, std::uint32_t length, const void* data);
    // The fields of the parameter area, once the parameters were read.
    bool readAreaField(const AreaField& field, void* buffer);
    bool writeAreaField(const AreaField& field, const void* data);

    void close(int newState = Closed) override;
    bool setMode(int mode) override;
    bool refresh() override;

    // These fail with VAK_NotSupported.
    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;

protected:
    VAK_Kavel5(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool readIdentity(Identity& identity) override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

private:
    class VAK_Kavel5DmxUniverse;
    using Transfer = bool (VAK_KorUsbDevice::*)(const VAK_UsbControlRequest&);

    bool readParameterAreaAddress();
    bool readAreaWord(const AreaField& field, std::uint32_t& word);
    bool moveMemory(Transfer transfer, std::uint32_t address, std::uint32_t length, void* buffer);
    void stopReceiving();

    std::uint32_t parameterAreaAddress = 0;
    std::array<std::uint8_t, kIdentityBlock.readSize> identityBlock{};
    std::atomic<VAK_Kavel5DmxUniverse*> inputLine{nullptr}; // once it was made
};
