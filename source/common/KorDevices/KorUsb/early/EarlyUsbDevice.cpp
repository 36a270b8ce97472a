#include "KorDevices/KorUsb/early/EarlyUsbDevice.h"

#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"

EarlyUsbDevice::EarlyUsbDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("EarlyUsbDevice"), VAK_KorUsbDevice(std::move(transfert), bus)
{
}

std::uint16_t EarlyUsbDevice::getFirmwareVersion()
{
    const unsigned number = VAK_KorUsbDevice::getFirmwareVersion();
    return static_cast<std::uint16_t>(number / 100 % 10 << 8 | number / 10 % 10 << 4 | number % 10);
}

std::int64_t EarlyUsbDevice::getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel)
{
    createError(VAK_NotSupported);
    return 0;
}

bool EarlyUsbDevice::updateParameters(bool)
{
    VAK_MutexLocker locker(this);
    if (areParametersRead()) return true;
    Identity identity;
    if (!isCommunicationOpen() || !readIdentity(identity) || !isSameHardware(identity.serialNumber)) return false;

    std::uint8_t header[32] = {}; // with neither name nor password
    writeLowByteFirst(header, 4, identity.serialNumber);
    writeLowByteFirst(header + 4, 4, identity.hardwareWord);
    writeLowByteFirst(header + 8, 4, identity.deviceWord);
    parameters.resize(sizeof header);
    takeParameterBlock(header, parameters.data(), sizeof header);
    clearErasedParameters();
    return true;
}
