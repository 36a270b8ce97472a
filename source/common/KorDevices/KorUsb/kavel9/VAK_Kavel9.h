#pragma once

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"

// Base of the Kavel9 models: one DMX line that sends or receives. Each model brings its own session cipher.
class VAK_Kavel9 : public VAK_KorVarnakNxpDevice
{
public:
    // Fails with VAK_NotSupported on firmware that can't take settings.
    bool writeParameterBlock(const void* data, std::size_t length) override;

protected:
    VAK_Kavel9(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    void buildSettings() override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

private:
    class VAK_Kavel9DmxUniverse;
};
