/*
 * Puts values of different types into a variant and reads, compares and assigns them. Reading as
 * text works for the values listed here, whereas reading as a number fails rather than convert,
 * and ok tells the two outcomes apart. Type counts in comparisons, and an empty variant equals
 * another empty one.
 */
#include "runtime/values/VAK_Variant.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

namespace {

using Bytes = std::vector<unsigned char>;

TEST(VAK_Variant, ReadsAsTextWhateverItHolds)
{
    struct Case
    {
        VAK_Variant value;
        const char* text;
    };
    // The literal "HALL" must be kept as text, although a pointer would also convert to bool.
    // Doubles show six significant digits, so a third becomes 0.333333 and 100000.0 needs no
    // exponent.
    const Case cases[] = {
        {true, "true"},
        {false, "false"},
        {-42, "-42"},
        {UINT_MAX, "4294967295"},
        {2.5, "2.5"},
        {1.0 / 3, "0.333333"},
        {100000.0, "100000"},
        {"HALL", "HALL"},
        {VAK_DayMonth{25, 12}, "25/12"},
        {VAK_NamedVariant("Disabled", 0), "0"},
    };
    for (const Case& c : cases) {
        // Starts as the opposite of what is expected, so a call that leaves it alone is noticed.
        bool ok = false;
        EXPECT_EQ(c.value.toString(&ok), c.text);
        EXPECT_TRUE(ok) << c.text;
    }
    bool ok = true;
    EXPECT_EQ(VAK_Variant().toString(&ok), "");
    EXPECT_FALSE(ok);
}

TEST(VAK_Variant, NeverTurnsOneNumberIntoAnother)
{
    bool ok = true;
    // Even a 5 that would fit is not read as unsigned when it was stored as signed; the result is
    // 0 with ok false.
    EXPECT_EQ(VAK_Variant(5).toUInt(&ok), 0u);
    EXPECT_FALSE(ok);
    EXPECT_EQ(VAK_Variant(2.5).toInt(&ok), 0);
    EXPECT_FALSE(ok);
    EXPECT_EQ(VAK_Variant(-5).toInt(&ok), -5);
    EXPECT_TRUE(ok);
}

TEST(VAK_Variant, EqualsTheSameValueOfTheSameType)
{
    EXPECT_EQ(VAK_Variant(), VAK_Variant());
    EXPECT_NE(VAK_Variant(), VAK_Variant(0));
    EXPECT_NE(VAK_Variant(5), VAK_Variant(5u));
    EXPECT_EQ(VAK_Variant(VAK_DayMonth{1, 3}), VAK_Variant(VAK_DayMonth{1, 3}));
    EXPECT_NE(VAK_Variant(VAK_DayMonth{1, 3}), VAK_Variant(VAK_DayMonth{1, 4}));
    EXPECT_EQ(VAK_Variant(Bytes{1, 2}), VAK_Variant(Bytes{1, 2}));
    const VAK_Variant nan(std::nan(""));
    // The same object stands on both sides, so a shortcut that compares addresses would wrongly
    // find NaN equal.
    EXPECT_FALSE(nan == nan);
    EXPECT_TRUE(nan != nan);
}

TEST(VAK_Variant, NamedValueKeepsItsNameAndActsAsItsValue)
{
    VAK_Variant choice(5);
    choice = VAK_NamedVariant("Disabled", 0);
    bool ok = false;
    EXPECT_EQ(choice.getType(), VAK_VariantType::Named);
    EXPECT_EQ(choice.toInt(&ok), 0);
    EXPECT_TRUE(ok);
    EXPECT_EQ(choice.toNamedVariant().getName(), "Disabled");
    EXPECT_EQ(choice, VAK_Variant(VAK_NamedVariant("Disabled", 0)));
    // The names count as well, though both hold 0.
    EXPECT_NE(choice, VAK_Variant(VAK_NamedVariant("Off", 0)));
}

TEST(VAK_Variant, AssignmentReplacesAndSurvivesItself)
{
    // The text is long enough to need its own memory, so an assignment to itself that released the
    // old value first would lose it.
    VAK_Variant value("a text that is too long for any small buffer of a string");
    const VAK_Variant copy = value;
    const VAK_Variant& self = value;
    value = self;
    EXPECT_EQ(value, copy);
    value = Bytes{7};
    EXPECT_EQ(value.toByteVector(), Bytes{7});
    value = VAK_Variant();
    EXPECT_FALSE(value.isValid());
}

} // namespace
