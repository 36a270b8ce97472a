#pragma once

#include "KorDevices/KorUsb/kavel6/VAK_Kavel6.h"

// The Kavel6C: only for live DMX.
class VAK_Kavel6C : public VAK_Kavel6
{
public:
    VAK_Kavel6C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
