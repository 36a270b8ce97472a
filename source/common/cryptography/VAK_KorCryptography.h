#pragma once

#include "cryptography/IsaacRandom.h"
#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <cstddef>
#include <cstdint>
#include <vector>

// Base of the ciphers that a device model of the second NXP family brings along: its DMX frames go through `encrypt`
// just before the bulk write. Used under the device lock.
class VAK_KorCryptography : public virtual VAK_Object
{
public:
    VAK_KorCryptography();

    // Agrees a new session key; a part of the device's full initialisation, which fails with it. VAK_TryAgain while the
    // device is not ready for an agreement.
    virtual bool negotiateSessionKey() = 0;

    // Enciphers the frame in place. After false the frame is not to be sent, and unchanged; a frame that was enciphered
    // must be sent, since the device counts along.
    virtual bool encrypt(std::uint8_t* buffer, std::size_t size) = 0;
    virtual bool encrypt(std::vector<std::uint8_t>& buffer) { return encrypt(buffer.data(), buffer.size()); }
};

// Names the key size of a model's cipher, in bits.
template <unsigned N>
class VAK_KorCryptographyKeySize
{
public:
    virtual ~VAK_KorCryptographyKeySize() = default;
};

// For a model of the family that takes its frames in clear.
class VAK_KorSimpleCryptography : public VAK_KorCryptography
{
public:
    VAK_KorSimpleCryptography();

    bool negotiateSessionKey() override { return true; }
    using VAK_KorCryptography::encrypt;
    bool encrypt(std::uint8_t*, std::size_t) override { return true; }
};

// What a device says about its session key. In 0 and 2 it takes no new one.
enum KeyState : int { KeyStateUnreadable = -1, KeyStateWaitsForGoAhead = 3, KeyStateInForce = 4 };

inline bool allowsKeyAgreement(int keyState)
{
    return keyState != 0 && keyState != 2;
}

// The session that every key agreement ends in: the key stream, and whether the device uses its key already. Guarded by
// the device lock. K is the size of the key stream's state, as in IsaacRandom; tests give a timer of their own.
template <unsigned K, class Timer = VAK_ElapsedTimer>
class KeySession
{
public:
    using Key = typename IsaacRandom<K>::Words;

    // A new key was agreed; the state is what the device says afterwards.
    void begin(const Key& key, int newState)
    {
        keyStream.randinit(true, key);
        state = newState;
        sinceAgreement.restart();
    }

    // Whether frames are to be enciphered by now. Until the device has reported its key in force, `readState` asks it,
    // and `confirm` gives it the go-ahead that it may wait for.
    template <class ReadState, class Confirm>
    bool isSessionReady(ReadState readState, Confirm confirm)
    {
        if (state == KeyStateInForce) return true;
        state = readState();
        if (state == KeyStateWaitsForGoAhead) {
            confirm();
            state = readState();
            return state == KeyStateInForce;
        }
        // A device that never reports its key is assumed to use it after a minute.
        return state == KeyStateInForce || sinceAgreement.elapsedSeconds() > kPatience;
    }

    // One of KeyState, or whatever else the device answered last.
    int getState() const { return state; }

    // XORs every whole word of the buffer with the key stream; up to three last bytes stay as they are.
    void apply(std::uint8_t* buffer, std::size_t size)
    {
        for (; size >= 4; buffer += 4, size -= 4) {
            const std::uint32_t word = keyStream.next();
            for (int i = 0; i < 4; ++i)
                buffer[i] ^= static_cast<std::uint8_t>(word >> 8 * i);
        }
    }

private:
    static constexpr std::uint64_t kPatience = 60; // seconds

    IsaacRandom<K> keyStream;
    int state = 0;
    Timer sinceAgreement;
};
