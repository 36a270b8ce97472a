#pragma once

#include "KorDevices/KorUsb/VAK_KorTobrinNxpDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"
#include "KorDevices/models/kavel7/VAK_Kavel7Model.h"

// The Kavel7A: three DMX lines that send or receive, a clock, eight input ports and three buttons.
class VAK_Kavel7A : public VAK_KorTobrinNxpDevice,
                    public VAK_Kavel7Model,
                    public VAK_UsbSsaDevice,
                    public VAK_UsbIoPortDevice<2>
{
public:
    VAK_Kavel7A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;

protected:
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
};
