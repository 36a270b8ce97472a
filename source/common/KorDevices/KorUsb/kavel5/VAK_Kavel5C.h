#pragma once

#include "KorDevices/KorUsb/kavel5/VAK_Kavel5.h"

// The Kavel5C: only for live DMX.
class VAK_Kavel5C : public VAK_Kavel5
{
public:
    VAK_Kavel5C(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
