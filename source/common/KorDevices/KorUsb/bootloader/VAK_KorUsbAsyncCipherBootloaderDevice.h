#pragma once

#include "KorDevices/KorUsb/bootloader/VAK_KorUsbCipherBootloaderDevice.h"

// A cipher boot loader that is busy for a while after a header, and is asked until it is ready.
class VAK_KorUsbAsyncCipherBootloaderDevice : public VAK_KorUsbCipherBootloaderDevice
{
public:
    VAK_KorUsbAsyncCipherBootloaderDevice(const ModelDescription& model, std::shared_ptr<VAK_UsbTransfert> transfert);

protected:
    bool waitDeviceReady(std::uint32_t timeout) override;
};
