#include "KorDevices/KorNet/session/VAK_KorNetFirmware.h"

#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"

#include <sstream>

namespace {

constexpr std::size_t kBuildTimeAnswerSize = 18;
constexpr std::uint64_t kSpareStorage = 100;

constexpr int kOpenPause = 100; // milliseconds

std::string waitingText(std::int64_t millisecondsLeft)
{
    const std::int64_t seconds = millisecondsLeft / 1000;
    return "Waiting for device to be restarted in normal mode.\n Timeout: " + std::to_string(seconds / 60) + ":" +
           std::to_string(seconds % 60);
}

} // namespace

VAK_KorNetFirmware::VAK_KorNetFirmware(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_KorNetFirmware"), VAK_KorNetSSaDevice(bus, record)
{
}

bool VAK_KorNetFirmware::updateParameters(bool)
{
    return areParametersRead() || waitPoolAnswer(KorNet::kIdentityTime);
}

std::int64_t VAK_KorNetFirmware::getFirmwareBuildTime()
{
    VAK_MutexLocker locker(*this);
    const KorNet::Bytes request = KorNet::makeRecord(getFamily(), KorNet::Command::BuildTime);
    KorNet::Bytes answer;
    if (!sendCommand(request) || !awaitAnswer(answer, kBuildTimeAnswerSize, KorNet::kTryTime)) return 0;
    if (std::equal(request.begin(), request.end(), answer.begin()))
        return static_cast<std::int64_t>(KorNet::numberAt(answer, KorNet::kHeaderSize, sizeof(std::int64_t)));
    createError(VAK_CommunicationError);
    return 0;
}

bool VAK_KorNetFirmware::updateFirmware(VAK_FirmwareChannel channel)
{
    if (!getModel().firmware.checkWritable(channel) || !sendFirmware(channel)) return false;
    notifyProgress(0, 0, "Device restart");
    if (!restart(true, false)) return false;
    notifyProgress(0, 0, "Device is updating firmware");
    return waitForNewFirmware();
}

bool VAK_KorNetFirmware::sendFirmware(VAK_FirmwareChannel channel)
{
    auto* files = findInterface<VAK_FileManagerInterface>();
    if (!files) return refuse(VAK_InternalError);
    if (files->getStorageSize() < getFirmwareImageSize(channel) + kSpareStorage) return notSupported();
    std::stringstream file;
    if (!writeFirmwareFile(channel, file)) return false;
    notifyProgress(0, 0, "Sending Firmware");
    return files->writeFile(getFirmwareFileName(), file, 0);
}

bool VAK_KorNetFirmware::waitForNewFirmware()
{
    const ReturnWait wait(*this);
    const VAK_ElapsedTimer timer;
    for (std::int64_t left = KorNet::kUpdateTime; left > 0;
         left = KorNet::kUpdateTime - std::int64_t(timer.elapsedMilliseconds())) {
        notifyProgress(0, 0, waitingText(left));
        if (open(true)) {
            // The answer that the opening went by may have been the last one of the old firmware.
            updateParameters(true);
            compareFirmwareVersion(true);
            return true;
        }
        VAK_Thread::sleep(kOpenPause);
        if (wait.isGivenUp() || isCommunicationOpen()) return false;
        clearParametersRead();
    }
    return refuse(VAK_TimeOut);
}
