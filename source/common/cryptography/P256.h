#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// Arithmetic on the curve NIST P-256, as the session agreement of the interfaces needs it. The curve itself is
// OpenSSL's; this file converts to and from the devices' number forms. No shared state: callable from any thread.

// A 256-bit number, least significant byte first.
using P256Number = std::array<std::uint8_t, 32>;

// A point in affine coordinates; all zeros is the point at infinity.
struct P256Point
{
    P256Number x{};
    P256Number y{};
};

// A public key: 2 for an even Y or 3 for an odd one, then X with the most significant byte first.
using P256CompressedKey = std::array<std::uint8_t, 33>;

// A 256-bit number at the module's outer edge, most significant byte first.
using P256Bytes = std::array<std::uint8_t, 32>;

// r, then s.
using P256Signature = std::array<std::uint8_t, 64>;

// A fresh private number and its public point; false when the system gives no random numbers.
bool p256MakeKeyPair(P256Point& publicPoint, P256Number& privateNumber);

// scalar x point. False, and the result at infinity, when the point is not on the curve or the product is infinity:
// a point that comes from outside needs no other check.
bool p256Multiply(P256Point& result, const P256Point& point, const P256Number& scalar);

// The point of a compressed key; false when no point of the curve has that X.
bool p256Decompress(P256Point& point, const P256CompressedKey& key);
void p256Compress(P256CompressedKey& key, const P256Point& point);

// The same curve for keys kept as bytes.
bool p256MakeKeyPair(P256CompressedKey& publicKey, P256Bytes& privateKey);
bool p256SharedSecret(P256Bytes& secret, const P256CompressedKey& publicKey, const P256Bytes& privateKey);
bool p256Sign(P256Signature& signature, const P256Bytes& hash, const P256Bytes& privateKey);
bool p256Verify(const P256Signature& signature, const P256Bytes& hash, const P256CompressedKey& publicKey);

// Overwrites a secret in a way that the compiler keeps.
void wipeSecret(void* data, std::size_t size);

// Overwrites a secret when its scope ends.
template <class Secret>
struct Wiped
{
    ~Wiped() { wipeSecret(&value, sizeof value); }
    Secret value{};
};
