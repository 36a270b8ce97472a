/*
 * Makes keys, multiplies points, signs and verifies by translating between byte arrays and
 * OpenSSL's objects. Two byte orders meet here: P256Number and P256Point start at the least
 * significant byte, while keys kept as bytes, hashes and signatures start at the most significant,
 * and `reversed` crosses between the two. The functions for byte keys build on those for points.
 * Whatever computes with points makes a Curve of its own, so calls share no scratch memory.
 */
#include "cryptography/P256.h"

#include "host/VAK_RandomGenerator.h"

#include <algorithm>
#include <memory>
#include <openssl/bn.h>
#include <openssl/core_names.h>
#include <openssl/crypto.h>
#include <openssl/ec.h>
#include <openssl/ecdsa.h>
#include <openssl/evp.h>
#include <openssl/obj_mac.h>
#include <openssl/param_build.h>

namespace {

// One deleter for the OpenSSL types used here: the pointer's type picks the matching function.
// Numbers and points are cleared as they are freed, because they may hold secrets.
struct End
{
    void operator()(BIGNUM* p) const { BN_clear_free(p); }
    void operator()(BN_CTX* p) const { BN_CTX_free(p); }
    void operator()(EC_GROUP* p) const { EC_GROUP_free(p); }
    void operator()(EC_POINT* p) const { EC_POINT_clear_free(p); }
    void operator()(ECDSA_SIG* p) const { ECDSA_SIG_free(p); }
    void operator()(EVP_PKEY* p) const { EVP_PKEY_free(p); }
    void operator()(EVP_PKEY_CTX* p) const { EVP_PKEY_CTX_free(p); }
    void operator()(OSSL_PARAM* p) const { OSSL_PARAM_free(p); }
    void operator()(OSSL_PARAM_BLD* p) const { OSSL_PARAM_BLD_free(p); }
};
template <typename T>
using Owned = std::unique_ptr<T, End>;

constexpr int kNumberSize = 32;

// The curve with the scratch memory of one operation.
struct Curve
{
    Owned<EC_GROUP> group{EC_GROUP_new_by_curve_name(NID_X9_62_prime256v1)};
    // The temporaries of a multiplication can depend on a private number, hence the secure
    // variant.
    Owned<BN_CTX> scratch{BN_CTX_secure_new()};

    Owned<EC_POINT> newPoint() const { return Owned<EC_POINT>(EC_POINT_new(group.get())); }

    bool read(EC_POINT* to, const P256Point& from) const
    {
        const Owned<BIGNUM> x(BN_lebin2bn(from.x.data(), kNumberSize, nullptr));
        const Owned<BIGNUM> y(BN_lebin2bn(from.y.data(), kNumberSize, nullptr));
        // Refuses what is not on the curve; infinity, all zeros here, is not either.
        return EC_POINT_set_affine_coordinates(group.get(), to, x.get(), y.get(), scratch.get());
    }

    // Infinity has no affine coordinates, so OpenSSL's call fails for it. That is how p256Multiply
    // comes to report a product at infinity as false.
    bool write(P256Point& to, const EC_POINT* from) const
    {
        to = {};
        const Owned<BIGNUM> x(BN_new());
        const Owned<BIGNUM> y(BN_new());
        return EC_POINT_get_affine_coordinates(group.get(), from, x.get(), y.get(), scratch.get()) &&
               BN_bn2lebinpad(x.get(), to.x.data(), kNumberSize) > 0 &&
               BN_bn2lebinpad(y.get(), to.y.data(), kNumberSize) > 0;
    }
};

// The flag asks OpenSSL for algorithms whose running time does not depend on the number's value.
Owned<BIGNUM> secretNumber(const P256Number& number)
{
    Owned<BIGNUM> secret(BN_secure_new());
    BN_lebin2bn(number.data(), kNumberSize, secret.get());
    BN_set_flags(secret.get(), BN_FLG_CONSTTIME);
    return secret;
}

template <typename Bytes>
Bytes reversed(const Bytes& bytes)
{
    Bytes result;
    std::reverse_copy(bytes.begin(), bytes.end(), result.begin());
    return result;
}

// A key as OpenSSL's signing wants it, with the private half where one is given.
Owned<EVP_PKEY> signingKey(const P256CompressedKey& publicKey, const P256Bytes* privateKey)
{
    const Owned<OSSL_PARAM_BLD> builder(OSSL_PARAM_BLD_new());
    // The builder refers to this number and to the public key's bytes until
    // OSSL_PARAM_BLD_to_param has copied them, so both must live until then.
    const Owned<BIGNUM> secret(privateKey ? BN_bin2bn(privateKey->data(), kNumberSize, BN_secure_new()) : nullptr);
    OSSL_PARAM_BLD_push_utf8_string(builder.get(), OSSL_PKEY_PARAM_GROUP_NAME, SN_X9_62_prime256v1, 0);
    OSSL_PARAM_BLD_push_octet_string(builder.get(), OSSL_PKEY_PARAM_PUB_KEY, publicKey.data(), publicKey.size());
    if (secret) OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_PRIV_KEY, secret.get());
    const Owned<OSSL_PARAM> parameters(OSSL_PARAM_BLD_to_param(builder.get()));

    const Owned<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new_from_name(nullptr, "EC", nullptr));
    // Stays null when OpenSSL refuses the data, and the caller then gets an empty owner.
    EVP_PKEY* key = nullptr;
    if (EVP_PKEY_fromdata_init(context.get()) > 0)
        EVP_PKEY_fromdata(context.get(), &key, privateKey ? EVP_PKEY_KEYPAIR : EVP_PKEY_PUBLIC_KEY, parameters.get());
    return Owned<EVP_PKEY>(key);
}

} // namespace

void wipeSecret(void* data, std::size_t size)
{
    OPENSSL_cleanse(data, size);
}

bool p256MakeKeyPair(P256Point& publicPoint, P256Number& privateNumber)
{
    constexpr int kAttempts = 16;
    const Curve curve;
    const BIGNUM* order = EC_GROUP_get0_order(curve.group.get());
    const Owned<EC_POINT> product = curve.newPoint();
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
        // Without random numbers another attempt is pointless; the lines after the loop clear both
        // outputs.
        if (!VAK_RandomGenerator::instance().generate(privateNumber.data(), privateNumber.size())) break;
        const Owned<BIGNUM> secret = secretNumber(privateNumber);
        // The order is more than half of 2^256, so one subtraction is enough to bring any draw
        // below it: with an order of 13, a draw of 15 becomes 2. The reduced number is written
        // back, so that the caller's private number is the one the point is made from.
        if (BN_cmp(secret.get(), order) >= 0) {
            BN_sub(secret.get(), secret.get(), order);
            BN_bn2lebinpad(secret.get(), privateNumber.data(), kNumberSize);
        }
        // A draw of 0, or of exactly the order, would give infinity as the public point, so
        // another is drawn.
        if (BN_is_zero(secret.get())) continue;
        if (EC_POINT_mul(curve.group.get(), product.get(), secret.get(), nullptr, nullptr, curve.scratch.get()) &&
            curve.write(publicPoint, product.get()))
            return true;
    }
    wipeSecret(privateNumber.data(), privateNumber.size());
    publicPoint = {};
    return false;
}

bool p256Multiply(P256Point& result, const P256Point& point, const P256Number& scalar)
{
    const Curve curve;
    const Owned<EC_POINT> factor = curve.newPoint();
    const Owned<EC_POINT> product = curve.newPoint();
    const Owned<BIGNUM> secret = secretNumber(scalar);
    // The point is checked by `read` before the secret number is used on it. The nullptr stands
    // where p256MakeKeyPair passes its scalar for the curve's generator; here the scalar goes with
    // the given point instead. The result is written last, so it may be the same object as the
    // point.
    if (curve.read(factor.get(), point) &&
        EC_POINT_mul(curve.group.get(), product.get(), nullptr, factor.get(), secret.get(), curve.scratch.get()) &&
        curve.write(result, product.get()))
        return true;
    result = {};
    return false;
}

bool p256Decompress(P256Point& point, const P256CompressedKey& key)
{
    const Curve curve;
    const Owned<EC_POINT> found = curve.newPoint();
    // X starts after the leading byte, whose lowest bit picks one of the two Y values: 2 picks the
    // even one, 3 the odd one.
    const Owned<BIGNUM> x(BN_bin2bn(key.data() + 1, kNumberSize, nullptr));
    if (EC_POINT_set_compressed_coordinates(curve.group.get(), found.get(), x.get(), key[0] & 1, curve.scratch.get()) &&
        curve.write(point, found.get()))
        return true;
    point = {};
    return false;
}

void p256Compress(P256CompressedKey& key, const P256Point& point)
{
    // The least significant byte of Y comes first, so y[0] tells whether Y is odd: 0x37 gives 3,
    // 0x36 gives 2.
    key[0] = static_cast<std::uint8_t>(2 + (point.y[0] & 1));
    std::reverse_copy(point.x.begin(), point.x.end(), key.begin() + 1);
}

bool p256MakeKeyPair(P256CompressedKey& publicKey, P256Bytes& privateKey)
{
    P256Point point;
    P256Number number;
    // The conversions below run after a failure too; point and number are zero then, and so is the
    // private key handed out.
    const bool made = p256MakeKeyPair(point, number);
    p256Compress(publicKey, point);
    privateKey = reversed(number);
    wipeSecret(number.data(), number.size());
    return made;
}

bool p256SharedSecret(P256Bytes& secret, const P256CompressedKey& publicKey, const P256Bytes& privateKey)
{
    P256Point point;
    P256Point product;
    P256Number number = reversed(privateKey);
    const bool agreed = p256Decompress(point, publicKey) && p256Multiply(product, point, number);
    // The secret is the product's X, without its Y. When a step failed the product is still zero,
    // and the secret comes out as zeros.
    secret = reversed(product.x);
    wipeSecret(number.data(), number.size());
    wipeSecret(&product, sizeof product);
    return agreed;
}

bool p256Sign(P256Signature& signature, const P256Bytes& hash, const P256Bytes& privateKey)
{
    signature = {};
    // OpenSSL wants the public half beside the private one.
    const Curve curve;
    P256Number number = reversed(privateKey);
    const Owned<BIGNUM> secret = secretNumber(number);
    // From here on `secret` carries the number, so this copy can go before the first return.
    wipeSecret(number.data(), number.size());
    const Owned<EC_POINT> product = curve.newPoint();
    P256Point publicPoint;
    // A private key of 0 gives infinity, `write` fails, and the signature stays zero.
    if (!EC_POINT_mul(curve.group.get(), product.get(), secret.get(), nullptr, nullptr, curve.scratch.get()) ||
        !curve.write(publicPoint, product.get()))
        return false;
    P256CompressedKey publicKey;
    p256Compress(publicKey, publicPoint);

    const Owned<EVP_PKEY> key = signingKey(publicKey, &privateKey);
    const Owned<EVP_PKEY_CTX> context(EVP_PKEY_CTX_new(key.get(), nullptr));
    std::array<unsigned char, 80> encoded; // a DER sequence of two such numbers has at most 72 bytes
    std::size_t size = encoded.size();
    if (!context || EVP_PKEY_sign_init(context.get()) <= 0 ||
        EVP_PKEY_sign(context.get(), encoded.data(), &size, hash.data(), hash.size()) <= 0)
        return false;
    const unsigned char* at = encoded.data();
    // The DER form varies in length with its numbers. It is taken apart here, and r and s are
    // padded to 32 bytes, so s starts at byte 32 whatever the size of r.
    const Owned<ECDSA_SIG> pair(d2i_ECDSA_SIG(nullptr, &at, static_cast<long>(size)));
    return pair && BN_bn2binpad(ECDSA_SIG_get0_r(pair.get()), signature.data(), kNumberSize) > 0 &&
           BN_bn2binpad(ECDSA_SIG_get0_s(pair.get()), signature.data() + kNumberSize, kNumberSize) > 0;
}

bool p256Verify(const P256Signature& signature, const P256Bytes& hash, const P256CompressedKey& publicKey)
{
    const Owned<ECDSA_SIG> pair(ECDSA_SIG_new());
    // The signature object takes over both numbers and frees them with itself; freeing them here
    // as well would be a double free.
    ECDSA_SIG_set0(pair.get(), BN_bin2bn(signature.data(), kNumberSize, nullptr),
                   BN_bin2bn(signature.data() + kNumberSize, kNumberSize, nullptr));
    std::array<unsigned char, 80> encoded;
    unsigned char* at = encoded.data();
    // The call moves `at` past what it wrote, so the start has to be taken from `encoded` again
    // below.
    const int size = i2d_ECDSA_SIG(pair.get(), &at);

    const Owned<EVP_PKEY> key = signingKey(publicKey, nullptr);
    const Owned<EVP_PKEY_CTX> context(key ? EVP_PKEY_CTX_new(key.get(), nullptr) : nullptr);
    // OpenSSL answers 1 for a match, 0 for a mismatch and a negative number for an error.
    // Comparing with 1 makes the last two false.
    return context && size > 0 && EVP_PKEY_verify_init(context.get()) > 0 &&
           EVP_PKEY_verify(context.get(), encoded.data(), static_cast<std::size_t>(size), hash.data(), hash.size()) ==
               1;
}
