#pragma once

#include "KorDevices/KorUsb/kavel5/VAK_Kavel5.h"

// The Kavel5D: only for live DMX, and without input ports.
class VAK_Kavel5D : public VAK_Kavel5
{
public:
    VAK_Kavel5D(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
