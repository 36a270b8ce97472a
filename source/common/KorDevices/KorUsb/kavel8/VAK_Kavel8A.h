#pragma once

#include "KorDevices/KorUsb/VAK_UsbCsaDevice.h"
#include "KorDevices/KorUsb/VAK_UsbRtc.h"
#include "KorDevices/KorUsb/kavel8/VAK_Kavel8.h"

// The Kavel8A: with a clock, three buttons and a stand-alone memory.
class VAK_Kavel8A : public VAK_Kavel8, public VAK_UsbCsaDevice, public VAK_UsbRtc
{
public:
    VAK_Kavel8A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
