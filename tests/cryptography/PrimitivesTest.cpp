#include <algorithm>
#include <string>

#include <gtest/gtest.h>

#include "cryptography/IsaacRandom.h"
#include "cryptography/ModularPower.h"
#include "cryptography/P256.h"

namespace {

template <typename Bytes>
Bytes fromHex(const std::string& text)
{
    Bytes bytes;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = static_cast<std::uint8_t>(std::stoi(text.substr(2 * i, 2), nullptr, 16));
    return bytes;
}

// Published numbers have their most significant byte first, the library's the last.
P256Number number(const std::string& hex)
{
    auto bytes = fromHex<P256Number>(hex);
    std::reverse(bytes.begin(), bytes.end());
    return bytes;
}

} // namespace

TEST(IsaacRandom, HandsOutABlockFromItsEnd)
{
    IsaacRandom<3> stream;
    stream.randinit(true, {});
    for (const std::uint32_t expected : {0xB2026F4FU, 0x43EF7FE7U, 0xB093BC14U, 0x0B740522U})
        EXPECT_EQ(stream.next(), expected);
}

// The first words of the published test vector: 256 words of state, zero seed.
TEST(IsaacRandom, MatchesThePublishedVector)
{
    IsaacRandom<8> stream;
    stream.randinit(true, {});
    // The vector lists whole blocks and starts with the second one.
    for (int i = 0; i < 256; ++i)
        stream.next();
    std::array<std::uint32_t, 256> block;
    for (auto word = block.rbegin(); word != block.rend(); ++word)
        *word = stream.next();
    EXPECT_EQ(block[0], 0xF650E4C8U);
    EXPECT_EQ(block[1], 0xE448E96DU);
}

TEST(ModularPower, ComputesWorkedValues)
{
    constexpr std::size_t n = 16;
    std::uint32_t x[n] = {3}, e[n] = {65537}, m[n], y[n];
    std::fill_n(m, n, 0xFFFFFFFFU);
    m[0] = 0xFFFFFFFFU - 568; // 2^512 - 569
    ASSERT_TRUE(bigModPow(y, x, e, m, n));
    EXPECT_EQ(y[1], 0xA586B2CEU);
    EXPECT_EQ(y[0], 0x3F656463U);

    const std::uint32_t seven[n] = {7}, none[n] = {}, one[n] = {1}, ten[n] = {10}, three[n] = {3};
    ASSERT_TRUE(bigModPow(y, ten, none, seven, n));
    EXPECT_EQ(y[0], 1U);
    ASSERT_TRUE(bigModPow(y, ten, one, seven, n));
    EXPECT_EQ(y[0], 10U) << "an exponent of 1 does not reduce";
    ASSERT_TRUE(bigModPow(y, seven, three, ten, n));
    EXPECT_EQ(y[0], 3U) << "an even modulus";
    EXPECT_FALSE(bigModPow(y, seven, three, none, n));
}

TEST(P256, AgreesWithAPublishedExchange)
{
    // RFC 5903, section 8.1
    const P256Number i = number("C88F01F510D9AC3F70A292DAA2316DE544E9AAB8AFE84049C62A9C57862D1433");
    const P256Point r{number("D12DFB5289C8D4F81208B70270398C342296970A0BCCB74C736FC7554494BF63"),
                      number("56FBF3CA366CC23E8157854C13C58D6AAC23F046ADA30F8353E74F33039872AB")};
    P256Point shared;
    ASSERT_TRUE(p256Multiply(shared, r, i));
    EXPECT_EQ(shared.x, number("D6840F6B42F6EDAFD13116E0E12565202FEF8E9ECE7DCE03812464D04B9442DE"));

    P256CompressedKey key;
    P256Point back;
    p256Compress(key, r);
    EXPECT_EQ(key[0], 3);
    ASSERT_TRUE(p256Decompress(back, key));
    EXPECT_EQ(back.y, r.y);
    key[0] = 2;
    ASSERT_TRUE(p256Decompress(back, key));
    EXPECT_EQ(back.y[0] & 1, 0);
}

TEST(P256, RefusesPointsThatAreNotOnTheCurve)
{
    P256Point mine, product;
    P256Number secret;
    ASSERT_TRUE(p256MakeKeyPair(mine, secret));
    P256Point foreign = mine;
    foreign.y[5] ^= 1;
    for (const P256Point& point : {P256Point{}, foreign}) {
        EXPECT_FALSE(p256Multiply(product, point, secret));
        EXPECT_EQ(product.x, P256Number{});
    }
}

TEST(P256, SignsAndSharesWithByteKeys)
{
    P256CompressedKey anna, bert;
    P256Bytes annasSecret, bertsSecret, one, other;
    ASSERT_TRUE(p256MakeKeyPair(anna, annasSecret) && p256MakeKeyPair(bert, bertsSecret));
    ASSERT_TRUE(p256SharedSecret(one, bert, annasSecret) && p256SharedSecret(other, anna, bertsSecret));
    EXPECT_EQ(one, other);

    P256Signature signature;
    P256Bytes hash = one;
    ASSERT_TRUE(p256Sign(signature, hash, annasSecret));
    EXPECT_TRUE(p256Verify(signature, hash, anna));
    EXPECT_FALSE(p256Verify(signature, hash, bert));
    hash[0] ^= 1;
    EXPECT_FALSE(p256Verify(signature, hash, anna));
}
