#include "KorDevices/KorUsb/kavel5/VAK_Kavel5A.h"

#include "KorDevices/models/kavel5/Kavel5Models.h"

namespace {

constexpr std::uint32_t kImageAddress = 0x3280;
constexpr std::uint32_t kImageSizeAddress = kImageAddress + 4; // KiB, less one
constexpr std::uint32_t kSmallMemory = 0x10000;
constexpr std::uint32_t kLargeMemory = 0x20000;

} // namespace

VAK_Kavel5A::VAK_Kavel5A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel5A"), KorModel(Models::kKavel5A), VAK_Kavel5(std::move(transfert), bus),
      VAK_UsbCsaDevice(this)
{
}

std::uint64_t VAK_Kavel5A::getMemorySize()
{
    return updateParameters(true) ? readMemorySize() : 0;
}

std::uint64_t VAK_Kavel5A::readMemorySize()
{
    if (memorySize == 0) createError(VAK_NoDeviceMemory);
    return memorySize;
}

bool VAK_Kavel5A::readIdentity(Identity& identity)
{
    memorySize = probeMemorySize();
    return VAK_Kavel5::readIdentity(identity);
}

// Addresses wrap at the end of the memory, so the small one shows its first bytes at both places.
std::uint32_t VAK_Kavel5A::probeMemorySize()
{
    std::array<std::uint8_t, 10> first{}, second{};
    if (!readMemory(kLargeMemory, first.size(), first.data()) ||
        !readMemory(kSmallMemory, second.size(), second.data()))
        return 0;
    return (first == second ? kSmallMemory : kLargeMemory) - 1 - kImageAddress;
}

bool VAK_Kavel5A::readShowImage(VAK_ByteArray& image)
{
    VAK_MutexLocker locker(this);
    std::uint8_t kibibytes = 0;
    if (!checkTransferReady(false) || !readMemory(kImageSizeAddress, sizeof kibibytes, &kibibytes)) return false;
    image.assign((kibibytes + 1) * 1024, 0);
    return readMemory(kImageAddress, static_cast<std::uint32_t>(image.size()), image.data());
}

bool VAK_Kavel5A::writeFlash(std::uint32_t length, const std::uint8_t* bytes)
{
    // What doesn't fit would wrap around and overwrite the start of the memory, with the device's identity.
    if (length > memorySize) return refuse(VAK_ShowTooBig);
    beginChange();
    return writeMemory(kImageAddress, length, bytes);
}
