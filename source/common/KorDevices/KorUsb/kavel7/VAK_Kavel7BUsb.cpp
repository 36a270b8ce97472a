#include "KorDevices/KorUsb/kavel7/VAK_Kavel7BUsb.h"

#include "KorDevices/models/kavel7/Kavel7Models.h"
#include "devices/dmx/VAK_DmxTuningTobrin.h"

namespace {

constexpr unsigned kTicksPerMicrosecond = 24;

} // namespace

VAK_Kavel7BUsb::VAK_Kavel7BUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel7BUsb"), KorModel(Models::kKavel7B), VAK_KorRtc(this),
      VAK_KorTobrinNxpDevice(std::move(transfert), bus), VAK_UsbSsaDevice(this), VAK_UsbIoPortDevice<2>(this),
      VAK_UsbEthernetInterface(this)
{
}

bool VAK_Kavel7BUsb::writeParameterBlock(const void* data, std::size_t length)
{
    return writePaddedParameterBlock(data, length);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel7BUsb::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    auto tuning =
        std::make_unique<VAK_DmxTuningTobrin>(this, index, capabilities.maximumChannelCount, kTicksPerMicrosecond);
    return std::make_unique<VAK_Kavel7UsbDmxUniverse>(index, this, capabilities, std::move(tuning));
}
