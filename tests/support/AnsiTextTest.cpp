/*
 * Checks that all 256 byte values survive conversion both ways, and that unmappable text gives
 * nullopt.
 */
#include "support/AnsiText.h"

#include <gtest/gtest.h>

namespace {

TEST(AnsiText, KeepsEveryByte)
{
    QByteArray bytes;
    for (int byte = 0; byte < 256; ++byte)
        bytes += char(byte);
    EXPECT_EQ(toAnsi(fromAnsi(bytes)), bytes);
    EXPECT_EQ(fromAnsi("\x80\xE9"), "€é");
    EXPECT_EQ(toAnsi("Ж"), std::nullopt);
}

} // namespace
