#include "KorDevices/KorUsb/bront1/VAK_Bront1BUsb.h"

#include "KorDevices/models/bront1/Bront1Models.h"
#include "devices/dmx/VAK_DmxTuningTobrin.h"
#include "runtime/VAK_Error.h"

namespace {

// The time between two frames is fixed.
class Bront1BUsbDmxTuning : public VAK_DmxTuningTobrin
{
public:
    Bront1BUsbDmxTuning(VAK_UsbRequests* device, int universe, std::uint16_t slotCount)
        : VAK_Object("VAK_Bront1BUsb::Bront1BUsbDmxTuning"),
          VAK_DmxTuningTobrin(device, universe, slotCount, kTicksPerMicrosecond)
    {
    }

    bool isFrameSpacingSupported() override { return false; }
    bool setFrameSpacing(std::uint16_t) override
    {
        createError(VAK_NotSupported);
        return false;
    }
    bool getFrameSpacing(std::uint16_t& raw) override
    {
        raw = kFrameSpacing;
        return true;
    }

private:
    static constexpr unsigned kTicksPerMicrosecond = 24;
    static constexpr std::uint16_t kFrameSpacing = 12; // milliseconds
};

} // namespace

VAK_Bront1BUsb::VAK_Bront1BUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront1BUsb"), KorModel(Models::kBront1B), VAK_KorRtc(this),
      VAK_Bront1Usb(std::move(transfert), bus)
{
}

bool VAK_Bront1BUsb::writeParameterBlock(const void* data, std::size_t length)
{
    return writePaddedParameterBlock(data, length);
}

bool VAK_Bront1BUsb::readParameterBlock(void* buffer, std::size_t length)
{
    return VAK_KorUsbDevice::readParameterBlock(buffer, length);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Bront1BUsb::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    auto tuning = std::make_unique<Bront1BUsbDmxTuning>(this, index, capabilities.maximumChannelCount);
    return std::make_unique<VAK_Bront1DmxUniverse>(index, this, capabilities, std::move(tuning));
}
