#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"

#include "runtime/VAK_Text.h"

std::string VAK_BootloaderInterface::getChipIdText()
{
    ChipId id{};
    return readChipId(id) ? formatString("%08X-%08X-%08X-%08X", id[0], id[1], id[2], id[3]) : std::string();
}

void VAK_BootloaderInterface::notifyProgress(std::uint32_t current, std::uint32_t total, const std::string& text)
{
    progressListeners.notify(&CallBackOnProgress::onProgress, current, total, text);
}
