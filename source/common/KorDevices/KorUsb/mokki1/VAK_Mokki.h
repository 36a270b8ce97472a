#pragma once

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"

// Base of the Mokki models.
class VAK_Mokki : public VAK_KorVarnakNxpDevice
{
protected:
    VAK_Mokki(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
        : VAK_Object("VAK_Mokki"), VAK_KorVarnakNxpDevice(std::move(transfert), bus, KeyAgreement::BeforeChecks)
    {
    }
};
