/*
 * Holds the cipher to fixed key streams, and its fast way through large data to its way through
 * single bytes.
 */
#include "support/ARACrypt.h"

#include <gtest/gtest.h>

namespace {

// Zero bytes come out as the key stream itself.
QByteArray keyStream(const QString& key, int length)
{
    QByteArray zeros(length, '\0');
    ARACrypt().ApplyKeyStream(key, zeros);
    return zeros;
}

// A round trip would still succeed if the cipher changed in both directions; the fixed values
// notice it.
TEST(ARACrypt, MakesTheKeyStreamsOfTheStoredFiles)
{
    EXPECT_EQ(keyStream(ARACrypt::showFileKey(), 16).toHex(), "3bde11e621fc6a45e9ede91a05377d2e");
    EXPECT_EQ(keyStream(ARACrypt::legacyKey(), 16).toHex(), "c088f129d79e3bf5ed06e9c52b111f32");
}

TEST(ARACrypt, UnscramblesWhatItScrambled)
{
    const QByteArray text = QByteArray("<KWMFILE NAME=\"\xC3\x89tage\"/>").repeated(200);
    QByteArray data = text;
    ARACrypt crypt;
    crypt.ApplyKeyStream("a key", data);
    EXPECT_NE(data, text);
    // Works with the same object only because each call with a key starts the stream anew.
    crypt.ApplyKeyStream("a key", data);
    EXPECT_EQ(data, text);
}

// Large data is the work of several threads.
TEST(ARACrypt, TransformsManyBytesLikeSingleOnes)
{
    QByteArray data(3000000, '\0');
    ARACrypt crypt;
    crypt.ApplyKeyStream("a key", data);
    // These ten bytes carry on at position 3000000, which shows that the large run leaves the
    // state where single steps would.
    data += QByteArray(10, '\0');
    for (int i = data.size() - 10; i < data.size(); ++i)
        crypt.ApplyToByte(reinterpret_cast<quint8&>(data.data()[i]));

    ARACrypt byteByByte;
    byteByByte.LoadKey("a key");
    QByteArray expected(data.size(), '\0');
    for (char& byte : expected)
        byteByByte.ApplyToByte(reinterpret_cast<quint8&>(byte));
    EXPECT_TRUE(data == expected);
}

TEST(ARACrypt, UsesTwelveCharactersOfTheKey)
{
    // A shorter key is repeated up to twelve characters: abcde, abcde, ab.
    EXPECT_EQ(keyStream("abcde", 32), keyStream("abcdeabcdeab", 32));
    EXPECT_EQ(keyStream("Harrowgate-P", 32), keyStream(ARACrypt::legacyKey(), 32));
    EXPECT_NE(keyStream(QString(), 32), QByteArray(32, '\0'));
}

} // namespace
