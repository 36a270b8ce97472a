#include "KorDevices/KorUsb/kavel6/VAK_Kavel6.h"

#include "KorDevices/KorUsb/early/EarlyUsbDmxUniverse.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"

#include <algorithm>

namespace {

constexpr std::size_t kInformationSize = 64;
constexpr std::size_t kSerialNumberOffset = 32; // the highest byte first
constexpr std::size_t kWordSize = 4;

} // namespace

class VAK_Kavel6::VAK_Kavel6DmxUniverse : public EarlyUsbDmxUniverse
{
public:
    VAK_Kavel6DmxUniverse(VAK_Kavel6* device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object("VAK_Kavel6"), EarlyUsbDmxUniverse(0, device, capabilities, "VAK_Kavel6::VAK_Kavel6DmxUniverse")
    {
    }

    int getKindCode() override { return 1; }
    bool getDmxIn(VAK_DmxSecurisedBuffer&) override
    {
        createError(VAK_NotSupported);
        return false;
    }
};

VAK_Kavel6::VAK_Kavel6(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel6"), EarlyUsbDevice(std::move(transfert), bus)
{
}

VAK_Kavel6::~VAK_Kavel6() = default;

bool VAK_Kavel6::readDeviceBlock(DeviceBlock block, std::uint32_t length, void* buffer)
{
    return readControlTransfert({static_cast<std::uint8_t>(block), 0, 0, buffer, length});
}

bool VAK_Kavel6::readIdentity(Identity& identity)
{
    std::uint8_t information[kInformationSize] = {};
    if (!readDeviceBlock(DeviceBlock::Information, sizeof information, information)) return false;
    std::uint8_t* serialNumber = information + kSerialNumberOffset;
    std::reverse(serialNumber, serialNumber + kWordSize);
    identity.serialNumber = static_cast<std::uint32_t>(readLowByteFirst(serialNumber, kWordSize));
    identity.hardwareWord = static_cast<std::uint32_t>(readLowByteFirst(information, kWordSize));
    return true;
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel6::makeUniverse(unsigned, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Kavel6DmxUniverse>(this, capabilities);
}
