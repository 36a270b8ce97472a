/*
 * Runs the three steps of a key agreement as USB control transfers: trading the public values,
 * reading the device's one-byte state and giving the go-ahead. Each method holds the device's
 * mutex from its first transfer to its last. Failures are told by the return value, and the two
 * methods that deal with the state also log them or their failed check through the owner.
 */
#include "cryptography/KeyRequests.h"

#include "cryptography/VAK_KorCryptography.h"
#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr std::uint8_t kKeyRequest = 33;
constexpr std::uint16_t kValueIndex = 0;
constexpr std::uint16_t kStateIndex = 1;
constexpr std::uint32_t kTimeout = 1000; // milliseconds

} // namespace

KeyRequests::KeyRequests(VAK_UsbRequests& device, const VAK_Object& owner, std::string logName)
    : device(device), owner(owner), logName(std::move(logName))
{
}

// The order of the && chain counts: our value is written once the device's has been read, and
// onKeyExchanged runs after both transfers succeeded.
bool KeyRequests::exchange(void* deviceValue, const void* ownValue, std::size_t size)
{
    const auto length = static_cast<std::uint32_t>(size);
    VAK_MutexLocker locker(device);
    return device.readControlData(kKeyRequest, kValueIndex, length, deviceValue) &&
           device.writeControlData(kKeyRequest, kValueIndex, ownValue, length, kTimeout) && device.onKeyExchanged();
}

int KeyRequests::readState()
{
    VAK_MutexLocker locker(device);
    std::uint8_t state = 0;
    // The answer is one byte, 0 to 255, so it can't be confused with KeyStateUnreadable, which is
    // -1.
    if (device.readControlTransfert({kKeyRequest, 0, kStateIndex, &state, 1, nullptr, kTimeout})) return state;
    const char* const cause = lastError() == VAK_DeviceNotOpen ? "CheckAll" : "readCEP";
    owner.logError("[" + logName + "::getDeviceCryptoState]Try to check Crypto State and " + cause + " retrun False");
    return KeyStateUnreadable;
}

bool KeyRequests::confirm()
{
    VAK_MutexLocker locker(device);
    if (!device.checkTransferReady(false)) {
        owner.logError("[" + logName +
                       "::askDeviceState3toState4()] askDeviceState3toState4 and CheckAll retrun False");
        return false;
    }
    std::uint8_t goAhead = 0;
    // True says that the write succeeded, not that the state has changed: KeySession reads the
    // state again afterwards.
    return device.writeControlTransfert({kKeyRequest, 0, kStateIndex, &goAhead, 1, nullptr, kTimeout});
}
