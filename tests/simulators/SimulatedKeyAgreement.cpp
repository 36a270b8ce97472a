/*
 * Plays the device's half of two kinds of key agreement. Each combines the host's public bytes
 * with the device's private number and seeds an IsaacRandom generator with the result, whose
 * successive words are the key stream. A value of the wrong length, or a point that p256Multiply
 * refuses, gives an empty KeyStream, so a caller must test it before calling it.
 */
#include "simulators/SimulatedKeyAgreement.h"

#include "cryptography/IsaacRandom.h"
#include "cryptography/P256.h"

#include <cstring>

#include <openssl/bn.h>

namespace {

using Bytes = SimulatedKeyAgreement::Bytes;
using KeyStream = SimulatedKeyAgreement::KeyStream;

template <unsigned K>
KeyStream keyStreamOf(const Bytes& key)
{
    typename IsaacRandom<K>::Words seed;
    // The length of the key is not checked here: it must have at least as many bytes as the seed.
    std::memcpy(seed.data(), key.data(), sizeof seed);
    IsaacRandom<K> generator;
    generator.randinit(true, seed);
    // The generator is captured by value because the stream outlives this function; mutable lets
    // next() change the captured state.
    return [generator]() mutable { return generator.next(); };
}

class DiffieHellman : public SimulatedKeyAgreement
{
public:
    // Any size but 512 takes the second pair of distances: 1024 bits give 2^1024 - 179 for the
    // exchange and 2^1024 - 105 for the transform.
    DiffieHellman(unsigned bits, std::uint32_t secret)
        : size(bits / 8), prime(powerOfTwoLess(bits, bits == 512 ? 629 : 179)),
          modulus(powerOfTwoLess(bits, bits == 512 ? 569 : 105)), secret(numberOf(secret))
    {
        // The modulus is a prime, so this exponent undoes the host's transform.
        const Number order(BN_dup(modulus.get()), BN_free);
        BN_sub_word(order.get(), 1);
        // Powers modulo a prime m repeat after m - 1 steps. Raising to 65537 and then to its
        // inverse modulo m - 1 therefore gives the first number back.
        BN_mod_inverse(inverse.get(), numberOf(65537).get(), order.get(), context.get());
    }

    Bytes publicValue() const override { return bytesOf(power(numberOf(2), secret, prime)); }

    KeyStream agree(const Bytes& hostValue) const override
    {
        if (hostValue.size() != size) return {};
        const Number transformed(BN_lebin2bn(hostValue.data(), int(size), nullptr), BN_free);
        // The inner power works under modulus and recovers the host's public value; the outer one
        // works under prime and yields the shared number. Swapping the two divisors would give
        // another key.
        const Bytes key = bytesOf(power(power(transformed, inverse, modulus), secret, prime));
        return size == 64 ? keyStreamOf<4>(key) : keyStreamOf<5>(key);
    }

private:
    using Number = std::unique_ptr<BIGNUM, decltype(&BN_free)>;

    static Number numberOf(std::uint32_t value)
    {
        Number number(BN_new(), BN_free);
        BN_set_word(number.get(), value);
        return number;
    }
    static Number powerOfTwoLess(unsigned bits, std::uint32_t distance)
    {
        Number number = numberOf(0);
        BN_set_bit(number.get(), int(bits));
        BN_sub_word(number.get(), distance);
        return number;
    }
    Number power(const Number& base, const Number& exponent, const Number& divisor) const
    {
        Number result = numberOf(0);
        BN_mod_exp(result.get(), base.get(), exponent.get(), divisor.get(), context.get());
        return result;
    }
    Bytes bytesOf(const Number& number) const
    {
        Bytes bytes(size);
        // Padding keeps the length fixed for small numbers: 1 becomes a byte of 1 followed by
        // zeros, 64 or 128 bytes in all.
        BN_bn2lebinpad(number.get(), bytes.data(), int(size));
        return bytes;
    }

    // Scratch space that power() changes even in const methods, so two threads must not use one
    // object at the same time.
    const std::unique_ptr<BN_CTX, decltype(&BN_CTX_free)> context{BN_CTX_new(), BN_CTX_free};
    const std::size_t size;
    const Number prime;
    const Number modulus;
    const Number secret;
    // Const fixes the pointer, not the number behind it, which the constructor's body fills in.
    const Number inverse = numberOf(0);
};

class EllipticCurve : public SimulatedKeyAgreement
{
public:
    EllipticCurve() { p256MakeKeyPair(point, secret); }

    Bytes publicValue() const override
    {
        // The bytes on the wire are the point's memory as it stands, so the layout of P256Point is
        // part of the protocol here.
        Bytes bytes(sizeof point);
        std::memcpy(bytes.data(), &point, sizeof point);
        return bytes;
    }

    KeyStream agree(const Bytes& hostValue) const override
    {
        P256Point host, shared;
        if (hostValue.size() != sizeof host) return {};
        std::memcpy(static_cast<void*>(&host), hostValue.data(), sizeof host);
        if (!p256Multiply(shared, host, secret)) return {};
        // The model's private number is 1: its half of the key is the host's own point.
        Bytes key(shared.x.size());
        for (std::size_t i = 0; i < key.size(); ++i)
            key[i] = shared.x[i] ^ host.x[i];
        return keyStreamOf<3>(key);
    }

private:
    P256Point point;
    P256Number secret;
};

} // namespace

std::unique_ptr<SimulatedKeyAgreement> SimulatedKeyAgreement::diffieHellman(unsigned bits, std::uint32_t secret)
{
    return std::make_unique<DiffieHellman>(bits, secret);
}

std::unique_ptr<SimulatedKeyAgreement> SimulatedKeyAgreement::ellipticCurve()
{
    return std::make_unique<EllipticCurve>();
}
