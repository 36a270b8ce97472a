#include "KorDevices/KorUsb/bront1/VAK_Bront1Usb.h"

#include "devices/dmx/VAK_DmxTuning.h"

VAK_Bront1Usb::VAK_Bront1DmxUniverse::VAK_Bront1DmxUniverse(unsigned index, VAK_Bront1Usb* device,
                                                            const VAK_DmxCapabilities& capabilities,
                                                            std::unique_ptr<VAK_DmxTuning> tuning)
    : VAK_Object("VAK_Bront1Usb::VAK_Bront1DmxUniverse"),
      VAK_KorTobrinNxpDmxUniverse(index, device, capabilities, std::move(tuning))
{
}

VAK_Bront1Usb::VAK_Bront1Usb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront1Usb"), VAK_KorTobrinNxpDevice(std::move(transfert), bus),
      VAK_UsbSsaDevice(this), VAK_UsbIoPortDevice<2>(this), VAK_UsbEthernetInterface(this)
{
}

bool VAK_Bront1Usb::writeParameterBlock(const void* data, std::size_t length)
{
    return writeLargeParameterBlock(data, length);
}

bool VAK_Bront1Usb::readParameterBlock(void* buffer, std::size_t length)
{
    return readLargeParameterBlock(buffer, length);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Bront1Usb::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Bront1DmxUniverse>(index, this, capabilities, nullptr);
}
