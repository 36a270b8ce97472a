#include "devices/interfaces/VAK_FirmwareManagementInterface.h"

#include "runtime/VAK_Text.h"

VAK_FirmwareManagementInterface::VAK_FirmwareManagementInterface() : VAK_Interface(VAK_FirmwareManagementInterfaceId) {}

std::string VAK_FirmwareManagementInterface::getInterfaceName() const
{
    return "Firmware Updater";
}

void VAK_FirmwareManagementInterface::notifyProgress(int step, int total, const std::string& message)
{
    progressListeners.notify(&CallBackOnProgress::onProgress, step, total, message);
}

std::string VAK_FirmwareManagementInterface::versionToText(int version)
{
    return formatString("%x.%02x", version / 256, version % 256);
}
