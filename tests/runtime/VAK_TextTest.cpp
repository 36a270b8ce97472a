/*
 * Takes text through its conversions: Base64 both ways, numbers and words read from and written to
 * strings, printf and scanf styles, and bytes joined into numbers in either order. Broken or
 * unusual input sits beside the plain cases.
 */
#include "runtime/VAK_Text.h"

#include "runtime/VAK_ByteOrder.h"

#include <gtest/gtest.h>

namespace {

std::string encode(const std::string& text)
{
    return base64Encode(reinterpret_cast<const uint8_t*>(text.data()), text.size());
}

std::string decode(const std::string& text)
{
    const std::vector<uint8_t> bytes = base64Decode(text);
    return std::string(bytes.begin(), bytes.end());
}

} // namespace

TEST(VAK_Text, Base64)
{
    // Lengths of one to three bytes cover both paddings and none. The last case splits FB FF FE
    // into the six-bit values 62, 63, 63, 62, which are the digits + and /.
    const struct
    {
        const char* plain;
        const char* encoded;
    } cases[] = {{"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"\xFB\xFF\xFE", "+//+"}};
    for (const auto& test : cases) {
        EXPECT_EQ(encode(test.plain), test.encoded);
        EXPECT_EQ(decode(test.encoded), test.plain);
    }
    // Decoding ends at the first character that is no Base64 digit and keeps what came before.
    EXPECT_EQ(decode("YWJj-YWJj"), "abc");
    // A single digit left over holds six bits, too few for a byte, and is dropped.
    EXPECT_EQ(decode("YWJjY"), "abc");
}

TEST(VAK_Text, NumbersAndBytes)
{
    std::string text;
    numberToText(uint32_t(255), text, std::hex);
    EXPECT_EQ(text, "ff");
    numberToString(uint64_t(1) << 40, text);
    EXPECT_EQ(text, "1099511627776");
    uint32_t number = 0;
    // Leading space is skipped and reading ends after the digits: hexadecimal 1A is 26.
    EXPECT_TRUE(stringToNumber(" 1A rest", number, std::hex));
    EXPECT_EQ(number, 26u);
    EXPECT_FALSE(stringToNumber("xyz", number, std::hex));
    EXPECT_TRUE(stringToWord(" two words", text, std::dec));
    EXPECT_EQ(text, "two");
    const uint8_t bytes[] = {0, 171, 255};
    EXPECT_EQ(bytesToHex(bytes, 3), "00abff");
    EXPECT_EQ(formatString("%08X-%s", 0xBEEFu, std::string(200, 'x').c_str()), "0000BEEF-" + std::string(200, 'x'));
    int a = 0, b = 0;
    EXPECT_EQ(scanString("3:4", "%d:%d", &a, &b), 2);
    EXPECT_EQ(b, 4);
}

TEST(VAK_ByteOrder, Words)
{
    EXPECT_EQ(wordFromBytes(0x34, 0x12, LowByteFirst), 0x1234);
    EXPECT_EQ(wordFromBytes(0x12, 0x34, HighByteFirst), 0x1234);
    EXPECT_EQ(firstByteOf(0x1234, LowByteFirst), 0x34);
    EXPECT_EQ(secondByteOf(0x1234, HighByteFirst), 0x34);
    // 2 is neither byte order and gives 0, where both real orders would give 0x0101.
    EXPECT_EQ(wordFromBytes(1, 1, 2), 0);
}

TEST(VAK_ByteOrder, NumbersOfAnySize)
{
    uint8_t bytes[8];
    writeLowByteFirst(bytes, 8, 0x1122334455667788);
    EXPECT_EQ(bytes[0], 0x88);
    EXPECT_EQ(readLowByteFirst(bytes, 8), 0x1122334455667788U);
    // The lowest three bytes lie first as 88, 77, 66.
    EXPECT_EQ(readLowByteFirst(bytes, 3), 0x667788U);
}
