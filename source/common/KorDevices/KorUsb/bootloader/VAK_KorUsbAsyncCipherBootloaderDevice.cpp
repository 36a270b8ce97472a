#include "KorDevices/KorUsb/bootloader/VAK_KorUsbAsyncCipherBootloaderDevice.h"

#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"

namespace {

constexpr std::uint8_t kStatusRequest = 38;

// Milliseconds
constexpr int kPollPause = 10;
constexpr int kTimeWithoutStatus = 10000; // given to boot loaders that reply with no data

} // namespace

VAK_KorUsbAsyncCipherBootloaderDevice::VAK_KorUsbAsyncCipherBootloaderDevice(
    const ModelDescription& model, std::shared_ptr<VAK_UsbTransfert> transfert)
    : VAK_Object(model.bootloader.className), VAK_KorUsbCipherBootloaderDevice(model, std::move(transfert))
{
}

bool VAK_KorUsbAsyncCipherBootloaderDevice::waitDeviceReady(std::uint32_t timeout)
{
    const bool firstAlgorithm = getCipherAlgorithm() == 0;
    const std::uint8_t ready = firstAlgorithm ? 1 : 0;
    for (const VAK_ElapsedTimer timer; timer.elapsedMilliseconds() < timeout; VAK_Thread::sleep(kPollPause)) {
        std::uint8_t status = 0;
        std::uint32_t received = 0;
        if (!readControl({kStatusRequest, 0, 0, &status, sizeof status, &received, timeout})) return false;
        if (received != 0 && status == ready) return true;
        if (received == 0 && firstAlgorithm) {
            VAK_Thread::sleep(kTimeWithoutStatus);
            return true;
        }
    }
    createError(VAK_TimeOut);
    return false;
}
