#pragma once

#include "cryptography/VAK_KorCryptography.h"
#include "devices/kor/VAK_MakerData.h"

// The session cipher of the Diffie-Hellman models, with keys of N = 512 or 1024 bits. The host's public value travels
// transformed, so that only a device of the right model can use it. A part of the device model; everything runs under
// the device lock.
template <unsigned N>
class VAK_KorDhRsaCryptography : public VAK_KorCryptography, public VAK_KorCryptographyKeySize<N>
{
    static_assert(N == 512 || N == 1024);

public:
    VAK_KorDhRsaCryptography();

    bool negotiateSessionKey() override;

    using VAK_KorCryptography::encrypt;
    // Until the device uses the key, it takes frames in clear.
    bool encrypt(std::uint8_t* buffer, std::size_t size) override;

protected:
    // The key stream's state is as large as the key.
    using Session = KeySession<N == 512 ? 4 : 5>;
    using Number = typename Session::Key;

    // Receives the device's public value and sends ours.
    virtual bool exchangeKeyValues(const Number& hostValue, Number& deviceValue) = 0;
    // One of KeyState, or whatever else the device says.
    virtual int getDeviceCryptoState() = 0;
    // The go-ahead for a device that holds the new key.
    virtual bool askDeviceState3toState4() = 0;
    virtual VAK_MakerData::KeyNumber getDeviceKeyModulus() = 0;

private:
    // Whether a frame can be sent now, and if so whether it must be enciphered.
    bool checkSession(bool& cipherNow);

    Session session;
};

extern template class VAK_KorDhRsaCryptography<512>;
extern template class VAK_KorDhRsaCryptography<1024>;
