#include "KorDevices/KorUsb/kavel6/VAK_Kavel6A.h"

#include "KorDevices/models/kavel6/Kavel6Models.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_Thread.h"

namespace {

constexpr std::uint8_t kPrepareMemoryRequest = 255;
constexpr std::uint8_t kEndpoint = 0x02; // that of the frames
constexpr int kPacketPause = 150;        // milliseconds
constexpr char kProgressText[] = "Writing Flash";

} // namespace

VAK_Kavel6A::VAK_Kavel6A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel6A"), KorModel(Models::kKavel6A), VAK_Kavel6(std::move(transfert), bus),
      VAK_UsbCsaDevice(this)
{
}

bool VAK_Kavel6A::readShowImage(VAK_ByteArray& image)
{
    VAK_MutexLocker locker(this);
    if (!checkTransferReady(false)) return false;
    image.assign(readMemorySize(), 0);
    if (readDeviceBlock(DeviceBlock::Show, static_cast<std::uint32_t>(image.size()), image.data())) return true;
    handleLastUsbError();
    return false;
}

bool VAK_Kavel6A::writePages(std::uint32_t length, const std::uint8_t* bytes)
{
    VAK_ByteArray memory(bytes, bytes + length);
    memory.resize(readMemorySize());
    unfinished = memory;
    notifyWriteProgress(this, 0, 0, kProgressText);
    if (!writeControlTransfert({kPrepareMemoryRequest, 0, 0, nullptr, 0})) return false;
    const auto count = static_cast<std::uint32_t>(memory.size() / kPieceSize);
    for (std::uint32_t packet = 0; packet < count; ++packet) {
        notifyWriteProgress(this, packet, count, kProgressText);
        // A listener may have closed the device.
        if (!checkCommunication() ||
            !getUsbTransfert()->bulkTransfert({kEndpoint, &memory[packet * kPieceSize], kPieceSize}))
            return false;
        VAK_Thread::sleep(kPacketPause);
    }
    unfinished.clear();
    return true;
}

bool VAK_Kavel6A::startOutput()
{
    if (!unfinished.empty() &&
        !endChange(writePages(static_cast<std::uint32_t>(unfinished.size()), unfinished.data()))) {
        handleLastUsbError();
        return false;
    }
    return VAK_Kavel6::startOutput();
}

void VAK_Kavel6A::onStateChanged(int oldState, int newState)
{
    if (newState == Disconnected) unfinished.clear();
    VAK_Kavel6::onStateChanged(oldState, newState);
}
