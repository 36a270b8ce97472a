/*
 * Agrees a Diffie-Hellman key with the device and enciphers frames with the key stream seeded from
 * it. The generator raised to a fresh secret, transformed with the device's modulus, is traded for
 * the device's value, which raised to the same secret gives the key. For a frame, checkSession
 * then decides whether it is refused, passed in clear or enciphered.
 */
#include "cryptography/VAK_KorDhRsaCryptography.h"

#include "cryptography/ModularPower.h"
#include "cryptography/P256.h"
#include "host/VAK_RandomGenerator.h"
#include "runtime/VAK_Error.h"

namespace {

template <class Number, class Base, class Exponent>
bool power(Number& result, const Base& base, const Exponent& exponent, const VAK_MakerData::KeyNumber& modulus)
{
    // bigModPow takes one word count for its four numbers and would read past the end of a shorter
    // one.
    const std::size_t words = result.size();
    if (base.size() == words && exponent.size() == words && modulus.size() == words &&
        bigModPow(result.data(), base.data(), exponent.data(), modulus.data(), words))
        return true;
    createError(VAK_InternalError);
    return false;
}

} // namespace

template <unsigned N>
VAK_KorDhRsaCryptography<N>::VAK_KorDhRsaCryptography() : VAK_Object("VAK_KorDhRsaCryptography")
{
}

template <unsigned N>
bool VAK_KorDhRsaCryptography<N>::negotiateSessionKey()
{
    if (!allowsKeyAgreement(getDeviceCryptoState())) {
        createError(VAK_TryAgain);
        return false;
    }
    const VAK_MakerData::KeyGroup group = VAK_MakerData::keyGroup(N);
    Wiped<Number> secret, key;
    Number hostValue{}, deviceValue{};
    // The chain stops at the first failure, which leaves the previous session untouched, since the
    // new key is put in force by `begin` below.
    if (!VAK_RandomGenerator::instance().generate(secret.value.data(), sizeof secret.value) ||
        !power(hostValue, group.generator, secret.value, group.prime) ||
        !power(hostValue, hostValue, group.exponent, getDeviceKeyModulus()) ||
        !exchangeKeyValues(hostValue, deviceValue) || !power(key.value, deviceValue, secret.value, group.prime))
        return false;
    session.begin(key.value, getDeviceCryptoState());
    return true;
}

template <unsigned N>
bool VAK_KorDhRsaCryptography<N>::checkSession(bool& cipherNow)
{
    cipherNow =
        session.isSessionReady([this] { return getDeviceCryptoState(); }, [this] { askDeviceState3toState4(); });
    // A device that can't be asked may have taken up the key: a frame in clear would be noise to it.
    if (session.getState() == KeyStateUnreadable) return false;
    // State 1 passes in clear after 10 seconds and enciphered after 61, when the session's
    // patience has run out. State 7 is refused at any time.
    if (session.getState() <= KeyStateInForce) return true;
    createError(VAK_CommunicationError);
    return false;
}

template <unsigned N>
bool VAK_KorDhRsaCryptography<N>::encrypt(std::uint8_t* buffer, std::size_t size)
{
    bool cipherNow = false;
    if (!checkSession(cipherNow)) return false;
    if (cipherNow) session.apply(buffer, size);
    return true;
}

// The member bodies are visible just here, so a further key size needs its line here, beside its
// extern line and the static_assert in the header.
template class VAK_KorDhRsaCryptography<512>;
template class VAK_KorDhRsaCryptography<1024>;
