#pragma once

#include "cryptography/P256.h"
#include "cryptography/VAK_KorCryptography.h"

// The session cipher of the elliptic-curve models: a key agreed from the device's fresh public point and the one stored
// for its model. A part of the device model; everything runs under the device lock.
class VAK_KorEccCryptography : public VAK_KorCryptography, public VAK_KorCryptographyKeySize<256>
{
public:
    VAK_KorEccCryptography();

    bool negotiateSessionKey() override;

    using VAK_KorCryptography::encrypt;
    // VAK_TryAgain until the device uses the key: the next frame tries again.
    bool encrypt(std::uint8_t* buffer, std::size_t size) override;

protected:
    // Receives the device's public point and sends ours.
    virtual bool exchangeKeys(P256Point& devicePoint, const P256Point& ownPoint) = 0;
    // One of KeyState, or whatever else the device says.
    virtual int getDeviceCryptoState() = 0;
    // The go-ahead for a device that holds the new key.
    virtual bool askDeviceState3toState4() = 0;
    virtual const P256CompressedKey& getModelKey() const = 0;

private:
    KeySession<3> session;
};
