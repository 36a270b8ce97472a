#pragma once

#include "cryptography/KeyRequests.h"
#include "cryptography/VAK_KorEccCryptography.h"

// The elliptic-curve agreement over USB. The device model derives from it, gives its stored key, and is its device.
class VAK_UsbKorEccCryptography : public VAK_KorEccCryptography
{
public:
    explicit VAK_UsbKorEccCryptography(VAK_UsbRequests& device);

protected:
    bool exchangeKeys(P256Point& devicePoint, const P256Point& ownPoint) override;
    int getDeviceCryptoState() override;
    bool askDeviceState3toState4() override;

private:
    KeyRequests requests;
};
