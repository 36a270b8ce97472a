/*
 * Covers the word lists with their current language, and the scrambling of lines. Scrambling works
 * in place and returns a checksum, which unscrambling with the same key must return again along
 * with the old bytes.
 */
#include "editor/support/ScrambledLines.h"
#include "editor/support/Words.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

QByteArray everyByte()
{
    QByteArray bytes;
    for (int byte = 0; byte < 256; ++byte)
        bytes += char(byte);
    return bytes;
}

TEST(Words, FollowTheLanguageAndFallBackToEnglish)
{
    EXPECT_EQ(getWordText(Word::LanguageName), "English");
    EXPECT_EQ(getWordText(2993), "Cannot save library");
    // An unknown number yields an empty text, not an error.
    for (const int unknown : {-1, 4199, 4200})
        EXPECT_TRUE(getWordText(unknown).isEmpty());

    setCurrentLanguage(1);
    EXPECT_EQ(getLanguageCode(), "fr");
    EXPECT_EQ(getWordText(Word::LanguageName), "Français");
    EXPECT_EQ(getWordText(Word::Cancel), "Annuler");
    // A language number that doesn't exist selects English, which also leaves the tests that
    // follow with the default.
    setCurrentLanguage(20);
    EXPECT_EQ(getLanguageCode(), "en");
}

TEST(ScrambledLines, ComeBackUnderEveryKey)
{
    for (qint64 key = -30; key < 12; ++key) {
        QByteArray line = everyByte();
        const int checksum = scrambleLine(key, line);
        EXPECT_NE(line, everyByte());
        // Control characters stay as they are, and no other byte may turn into a line feed, or a
        // line would break in two.
        EXPECT_EQ(line.left(32), everyByte().left(32));
        EXPECT_EQ(line.count('\n'), 1);
        // The byte behind each of these characters must stay unscrambled.
        for (const char escape : {'%', '/', '\\'})
            EXPECT_EQ(line.at(escape + 1), escape + 1);
        EXPECT_EQ(unscrambleLine(key, line), checksum);
        EXPECT_EQ(line, everyByte()) << key;
    }
}

// Files that users have saved must stay readable.
TEST(ScrambledLines, KeepTheirConstants)
{
    QByteArray line = "ZFLVERSION=5\n";
    EXPECT_EQ(scrambleLine(-46, line), 416);
    EXPECT_EQ(line.toHex().toStdString(), "c48f2c88804c77708fb4a66f0a");
    // The line has 13 bytes, so 14 reaches past its end.
    EXPECT_THROW(scrambleLine(-1, line, 0, 14), std::invalid_argument);
}

TEST(ScrambledLines, DigitalRoot)
{
    // 19 gives 1 + 9 = 10 and then 1. The negative results fit a minus sign that counts as -3, its
    // character code less that of '0': -999 gives -3 + 27 = 24 and then 6.
    for (const auto& [number, root] : {std::pair(0, 0), {18, 9}, {19, 1}, {-5, 2}, {-1, -2}, {-999, 6}})
        EXPECT_EQ(digitalRoot(number), root) << number;
}

} // namespace
} // namespace zephora
