#pragma once

#include "KorDevices/KorUsb/bront1/VAK_Bront1Usb.h"
#include "KorDevices/models/bront1/VAK_Bront1.h"

// The Bront1B on USB. The timing of its lines can be changed.
class VAK_Bront1BUsb : public VAK_Bront1Usb, public VAK_Bront1B
{
public:
    VAK_Bront1BUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;
    bool locateOnNetwork(std::uint64_t* microseconds) override { return findNetworkTwin(microseconds); }

protected:
    bool restartAfterCommit() override { return pRestart(false, true); }
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;
};
