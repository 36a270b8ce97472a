#pragma once

#include "cryptography/KeyRequests.h"
#include "cryptography/VAK_KorDhRsaCryptography.h"

// The Diffie-Hellman agreement over USB. The device model derives from it and is its device.
template <unsigned N>
class VAK_UsbKorDhRsaCryptography : public VAK_KorDhRsaCryptography<N>
{
public:
    // The product type selects the model's stored modulus.
    VAK_UsbKorDhRsaCryptography(VAK_UsbRequests& device, int productType)
        : VAK_Object("VAK_UsbKorDhRsaCryptography"), requests(device, *this, "VAK_UsbKorDhRsaCryptography<KEY_SIZE>"),
          productType(productType)
    {
    }

protected:
    using typename VAK_KorDhRsaCryptography<N>::Number;

    bool exchangeKeyValues(const Number& hostValue, Number& deviceValue) override
    {
        return requests.exchange(deviceValue.data(), hostValue.data(), sizeof hostValue);
    }
    int getDeviceCryptoState() override { return requests.readState(); }
    bool askDeviceState3toState4() override { return requests.confirm(); }
    VAK_MakerData::KeyNumber getDeviceKeyModulus() override { return VAK_MakerData::keyModulus(productType, N); }

private:
    KeyRequests requests;
    const int productType;
};
