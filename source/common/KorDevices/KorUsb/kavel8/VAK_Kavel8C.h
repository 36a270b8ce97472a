#pragma once

#include "KorDevices/KorUsb/kavel8/VAK_Kavel8.h"

// The Kavel8C: only for live DMX.
class VAK_Kavel8C : public VAK_Kavel8
{
public:
    VAK_Kavel8C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
