#include "cryptography/VAK_UsbKorEccCryptography.h"

static_assert(sizeof(P256Point) == 64, "a point travels as it lies in memory");

VAK_UsbKorEccCryptography::VAK_UsbKorEccCryptography(VAK_UsbRequests& device)
    : VAK_Object("VAK_UsbKorEccCryptography"), requests(device, *this, "VAK_UsbKorEccCryptography")
{
}

bool VAK_UsbKorEccCryptography::exchangeKeys(P256Point& devicePoint, const P256Point& ownPoint)
{
    return requests.exchange(&devicePoint, &ownPoint, sizeof ownPoint);
}

int VAK_UsbKorEccCryptography::getDeviceCryptoState()
{
    return requests.readState();
}

bool VAK_UsbKorEccCryptography::askDeviceState3toState4()
{
    return requests.confirm();
}
