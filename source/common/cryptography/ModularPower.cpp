/*
 * Computes y = x^e mod m by turning the word arrays into OpenSSL numbers and writing the result
 * back as bytes. The operands are converted before y is first written, which is what lets y be one
 * of them. Exponents 0 and 1 are answered before the modulus is looked at, so they succeed even
 * when it is 0.
 */
#include "cryptography/ModularPower.h"

#include <algorithm>
#include <memory>

#include <openssl/bn.h>

static_assert(__BYTE_ORDER__ == __ORDER_LITTLE_ENDIAN__, "the words are handed to OpenSSL as little-endian bytes");

namespace {

// Numbers are zeroed before their memory is released, since exponents and results can be secret.
struct NumberEnd
{
    void operator()(BIGNUM* number) const { BN_clear_free(number); }
    void operator()(BN_CTX* context) const { BN_CTX_free(context); }
};
using Number = std::unique_ptr<BIGNUM, NumberEnd>;

Number numberFrom(const std::uint32_t* words, std::size_t count)
{
    return Number(BN_lebin2bn(reinterpret_cast<const unsigned char*>(words), static_cast<int>(count * 4), nullptr));
}

} // namespace

bool bigModPow(std::uint32_t* y, const std::uint32_t* x, const std::uint32_t* e, const std::uint32_t* m,
               std::size_t wordCount)
{
    const Number base = numberFrom(x, wordCount);
    const Number exponent = numberFrom(e, wordCount);
    const Number modulus = numberFrom(m, wordCount);
    if (BN_is_zero(exponent.get())) {
        std::fill_n(y, wordCount, 0U);
        y[0] = 1;
        return true;
    }
    // With x = 9, e = 1 and m = 7 this gives 9, not 2.
    if (BN_is_one(exponent.get())) {
        std::copy_n(x, wordCount, y);
        return true;
    }

    const Number result(BN_new());
    const std::unique_ptr<BN_CTX, NumberEnd> context(BN_CTX_new());
    // The exponents are secret: the sessions' moduli are odd, which allows the constant-time algorithm.
    const bool done =
        !BN_is_zero(modulus.get()) &&
        (BN_is_odd(modulus.get()) ? BN_mod_exp_mont_consttime(result.get(), base.get(), exponent.get(), modulus.get(),
                                                              context.get(), nullptr)
                                  : BN_mod_exp(result.get(), base.get(), exponent.get(), modulus.get(), context.get()));
    if (!done) {
        std::fill_n(y, wordCount, 0U);
        return false;
    }
    // The result is below the modulus and so fits; the rest is padded with zeros. A result of 5
    // with two words gives 5, 0.
    return BN_bn2lebinpad(result.get(), reinterpret_cast<unsigned char*>(y), static_cast<int>(wordCount * 4)) >= 0;
}
