#include "KorDevices/KorUsb/kavel7/VAK_Kavel7A.h"

#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "devices/dmx/VAK_DmxTuningTobrin.h"

namespace {

constexpr unsigned kSlotCount = VAK_DmxSecurisedBuffer::UniverseSize;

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
    : VAK_Object("VAK_Kavel7A"), KorModel(Models::kKavel7A), VAK_KorRtc(this),
      VAK_KorTobrinNxpDevice(std::move(transfert), bus), VAK_UsbSsaDevice(this), VAK_UsbIoPortDevice<2>(this)
{
}

bool VAK_Kavel7A::writeParameterBlock(const void* data, std::size_t length)
{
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

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel7A::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Kavel7UsbDmxUniverse>(index, this, capabilities,
                                                      std::make_unique<Kavel7ADmxTuning>(this, index));
}
