#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"

#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A_Firmware.h"
#include "devices/dmx/VAK_DmxTuningTobrin.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <iterator>

namespace {

constexpr std::size_t kParameterBlockSize = 96;
constexpr unsigned kSlotCount = VAK_DmxSecurisedBuffer::UniverseSize;
constexpr const char* kButtonNames[] = {"Next", "Previous", "Zone"};

// The hardware holds break and mark a little longer than it is told.
class Kavel7ADmxTuning : public VAK_DmxTuningTobrin
{
public:
    Kavel7ADmxTuning(VAK_UsbRequests* device, int universe)
        : VAK_Object("VAK_Kavel7A::Kavel7ADmxTuning"), VAK_DmxTuningTobrin(device, universe, kSlotCount, 12)
    {
    }

    int breakTimeToMicroseconds(std::uint16_t raw) override
    {
        return VAK_DmxTuningTobrin::breakTimeToMicroseconds(raw) + 5;
    }
    int markAfterBreakToMicroseconds(std::uint16_t raw) override
    {
        return VAK_DmxTuningTobrin::markAfterBreakToMicroseconds(raw) + 4;
    }
};

} // namespace

VAK_Kavel7A::VAK_Kavel7A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel7A"), VAK_KorRtc(this), VAK_KorTobrinNxpDevice(std::move(transfert), bus),
      VAK_Kavel7Model(kParameterBlockSize), VAK_ModelFirmware(VAK_Kavel7A_Firmware), VAK_UsbIoPortDevice<2>(this)
{
}

int VAK_Kavel7A::getProductType()
{
    return VAK_Tables::Kavel7A;
}

bool VAK_Kavel7A::hasInterface(int id)
{
    switch (id) {
    case VAK_IoPortInterfaceId:
    case VAK_RtcInterfaceId:
        return isOpen();
    default:
        return VAK_KorTobrinNxpDevice::hasInterface(id);
    }
}

VAK_Interface* VAK_Kavel7A::getInterface(int id)
{
    switch (id) {
    case VAK_IoPortInterfaceId:
        return static_cast<VAK_IoPortInterface*>(this);
    case VAK_RtcInterfaceId:
        return static_cast<VAK_RtcInterface*>(this);
    default:
        return VAK_KorTobrinNxpDevice::getInterface(id);
    }
}

bool VAK_Kavel7A::initialize(bool full)
{
    VAK_MutexLocker locker(this);
    // First the parameters: they tell which device it is, also when its firmware doesn't fit.
    return updateParameters(full) && VAK_KorTobrinNxpDevice::initialize(full) && (!full || setMode(LiveDmx));
}

bool VAK_Kavel7A::writeParameterBlock(const void* data, std::size_t length)
{
    VAK_MutexLocker locker(this);
    return writeLargeParameterBlock(data, length);
}

bool VAK_Kavel7A::readParameterBlock(void* buffer, std::size_t length)
{
    VAK_MutexLocker locker(this);
    // The device is told from which byte it shall read.
    if (readInPieces(kParametersRequest, 0, static_cast<std::uint32_t>(length), buffer, kPieceSize)) return true;
    handleLastUsbError();
    return false;
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel7A::createUniverse(unsigned index)
{
    if (index >= getUniverseCount()) {
        createError(VAK_UsageError);
        return nullptr;
    }
    return std::make_unique<VAK_Kavel7UsbDmxUniverse>(index, this, VAK_DmxCapabilities{kSlotCount, true, true},
                                                      std::make_unique<Kavel7ADmxTuning>(this, index));
}

int VAK_Kavel7A::getButtonCount()
{
    return std::size(kButtonNames);
}

std::string VAK_Kavel7A::getButtonName(int index)
{
    return index >= 0 && index < getButtonCount() ? kButtonNames[index] : std::string();
}
