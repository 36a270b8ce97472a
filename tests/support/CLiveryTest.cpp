/*
 * Takes one object through refused codes, both editions and a refused code again. The order
 * matters: the first checks need an object without an edition, the last one needs KLT as the
 * latest choice.
 */
#include "support/CLivery.h"

#include <gtest/gtest.h>

namespace {

TEST(CLivery, TwoEditionsAndNoOther)
{
    CLivery livery;
    // Lower case or a trailing blank is enough for a refusal.
    for (const char* code : {"", "corvane", "KLT ", "OTHER"})
        EXPECT_FALSE(livery.InitSoftwareType(code, CLivery::SoftwareType::MainProgram)) << code;
    EXPECT_EQ(livery.GetIndexOem(), -1);
    EXPECT_TRUE(livery.GetImageSplash().isNull());

    for (const char* code : {"CORVANE", "KLT"}) {
        ASSERT_TRUE(livery.InitSoftwareType(code, CLivery::SoftwareType::MainProgram));
        EXPECT_EQ(livery.GetStringCodeOem(), code);
        EXPECT_FALSE(livery.GetTitle().isEmpty());
        EXPECT_FALSE(livery.GetImageSplash().isNull());
        EXPECT_FALSE(livery.GetIcon().isNull());
    }
    EXPECT_FALSE(livery.InitSoftwareType("", CLivery::SoftwareType::MainProgram));
    EXPECT_EQ(livery.GetStringCodeOem(), "KLT") << "a refused code changes nothing";
}

} // namespace
