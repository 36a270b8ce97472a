/*
 * Converts between wide text and Latin-1, UTF-8 and UTF-16, and formats wide text. Characters that
 * the target lacks become a question mark, and malformed UTF-8 becomes U+FFFD without making the
 * conversion fail.
 */
#include "runtime/VAK_WString.h"

#include "runtime/VAK_Error.h"

#include <gtest/gtest.h>

TEST(VAK_WString, BecomesEightBitText)
{
    const VAK_WString text(L"A\u00e9\u20ac");
    EXPECT_EQ(text.toStdString(), "A\xE9?");
    EXPECT_EQ(text.toLatin1(), "A\xE9?");
    EXPECT_EQ(text.toUtf8(), "A\xC3\xA9\xE2\x82\xAC");
    // A plain std::string is read as Latin-1, one byte for each character; as UTF-8 this lone byte
    // would be malformed.
    EXPECT_EQ(VAK_WString(std::string("\xE9")), L"\u00e9");
    std::string out;
    EXPECT_FALSE(text.toMultiByte(1252, out));
    EXPECT_EQ(lastError(), VAK_UnknownError);
}

TEST(VAK_WString, ReadsUtf8)
{
    // In the last case FF can start no character and 80 continues none, so each is replaced by
    // itself.
    const struct
    {
        const char* bytes;
        const wchar_t* text;
    } cases[] = {
        {"A\xC3\xA9\xE2\x82\xAC", L"A\u00e9\u20ac"},
        {"\xF0\x9F\x8E\xAD!", L"\U0001F3AD!"},
        {"\xC3", L"\ufffd"}, // cut off
        {"\xE2\x82"
         "A",
         L"\ufffdA"},                  // cut off, the next character stays
        {"\xC1\x81", L"\ufffd"},       // longer than need be
        {"\xED\xA0\x80x", L"\ufffdx"}, // half a surrogate pair
        {"\xFF\x80", L"\ufffd\ufffd"},
    };
    for (const auto& test : cases) {
        VAK_WString text;
        EXPECT_TRUE(text.fromMultiByte(VAK_WString::Utf8, test.bytes));
        EXPECT_EQ(text, test.text) << test.bytes;
    }
}

TEST(VAK_WString, SurrogatePairsAreOneCharacter)
{
    const std::u16string utf16 = u"a\U0001F3ADb";
    const VAK_WString text(utf16);
    // The pair is one wide character here, so four UTF-16 units become three.
    EXPECT_EQ(text.size(), 3u);
    EXPECT_EQ(text.toUtf16(), utf16);
}

TEST(VAK_WString, FormatsAnyLength)
{
    const std::wstring longText(250, L'x');
    EXPECT_EQ(VAK_WString::format(L"%ls", longText.c_str()), longText);
    // The width 4 is a minimum and does not cut the five characters of "12.35".
    EXPECT_EQ(VAK_WString::format(L"%4.2f %%", 12.345), L"12.35 %");
    EXPECT_EQ(VAK_WString::format(L"%s", "\xFF"), L""); // no character in any locale of ours
}
