#pragma once

#include "KorDevices/KorUsb/VAK_KorTobrinNxpDevice.h"
#include "KorDevices/KorUsb/VAK_UsbEthernetInterface.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/VAK_UsbSsaDevice.h"
#include "KorDevices/models/kavel7/VAK_Kavel7Model.h"

// The Kavel7B on USB: a Kavel7A with an Ethernet port.
class VAK_Kavel7BUsb : public VAK_KorTobrinNxpDevice,
                       public VAK_Kavel7B,
                       public VAK_UsbSsaDevice,
                       public VAK_UsbIoPortDevice<2>,
                       public VAK_UsbEthernetInterface
{
public:
    VAK_Kavel7BUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool locateOnNetwork(std::uint64_t* microseconds) override { return findNetworkTwin(microseconds); }

protected:
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
};
