#include "cryptography/VAK_KorEccCryptography.h"

#include "runtime/VAK_Error.h"

namespace {

bool fail(int code)
{
    createError(code);
    return false;
}

} // namespace

VAK_KorEccCryptography::VAK_KorEccCryptography() : VAK_Object("VAK_KorEccCryptography") {}

bool VAK_KorEccCryptography::negotiateSessionKey()
{
    if (!allowsKeyAgreement(getDeviceCryptoState())) return fail(VAK_TryAgain);

    Wiped<P256Number> privateNumber;
    P256Point ownPoint, devicePoint, modelPoint;
    if (!p256MakeKeyPair(ownPoint, privateNumber.value)) return fail(VAK_InternalError);
    if (!exchangeKeys(devicePoint, ownPoint)) return false;

    // One half proves the model, which alone knows the private number of its stored key; the other is new each time.
    Wiped<P256Point> withModel, withDevice;
    if (!p256Decompress(modelPoint, getModelKey()) || !p256Multiply(withModel.value, modelPoint, privateNumber.value))
        return fail(VAK_InternalError);
    if (!p256Multiply(withDevice.value, devicePoint, privateNumber.value)) return fail(VAK_CommunicationError);

    Wiped<KeySession<3>::Key> key;
    for (std::size_t i = 0; i < withDevice.value.x.size(); ++i)
        key.value[i / 4] |= std::uint32_t(withDevice.value.x[i] ^ withModel.value.x[i]) << 8 * (i % 4);
    session.begin(key.value, getDeviceCryptoState());
    return true;
}

bool VAK_KorEccCryptography::encrypt(std::uint8_t* buffer, std::size_t size)
{
    // Waiting here would stop the lights of every other interface: the frame is given up, before it has moved the key
    // stream, and the next tick asks again.
    if (!session.isSessionReady([this] { return getDeviceCryptoState(); }, [this] { askDeviceState3toState4(); })) {
        if (session.getState() != KeyStateUnreadable) createError(VAK_TryAgain);
        return false;
    }
    session.apply(buffer, size);
    return true;
}
