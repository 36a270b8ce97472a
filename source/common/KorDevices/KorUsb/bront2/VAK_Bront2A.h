#pragma once

#include "KorDevices/KorUsb/bront2/VAK_Bront2AC.h"
#include "cryptography/VAK_KorCryptography.h"

// The Bront2A: the one model of its family that takes its frames in clear.
class VAK_Bront2A : public VAK_Bront2AC, public VAK_KorSimpleCryptography
{
public:
    VAK_Bront2A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

protected:
    VAK_KorCryptography& getCipher() override { return *this; }
};
