#pragma once

#include "KorDevices/KorUsb/VAK_KorTobrinNxpDevice.h"
#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"

// What the Bront1 models are on USB: DMX outputs, a clock, input ports and an Ethernet port.
class VAK_Bront1Usb : public VAK_KorTobrinNxpDevice,
                      public VAK_UsbSsaDevice,
                      public VAK_UsbIoPortDevice<2>,
                      public VAK_UsbEthernetInterface
{
public:
    // A line that is always an output: the hardware isn't told.
    class VAK_Bront1DmxUniverse : public VAK_KorTobrinNxpDmxUniverse
    {
    public:
        VAK_Bront1DmxUniverse(unsigned index, VAK_Bront1Usb* device, const VAK_DmxCapabilities& capabilities,
                              std::unique_ptr<VAK_DmxTuning> tuning);

        int getMode() override { return Output; }
        bool setMode(int newMode) override { return newMode == Output; }
    };

    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;

protected:
    VAK_Bront1Usb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
};
