#include "support/QtTralex.h"

#include <gtest/gtest.h>

namespace {

class QtTralexTest : public testing::Test
{
protected:
    void TearDown() override { QtTralex::setLanguage(0); }
};

TEST_F(QtTralexTest, LanguageInUse)
{
    EXPECT_EQ(QtTralex::tr("Error"), "Error");
    QtTralex::setLanguage(1);
    EXPECT_EQ(QtTralex::getLanguage(), 1);
    EXPECT_EQ(QtTralex::tr("Error"), "Erreur");
    EXPECT_EQ(QtTralex::tr("Error", 0), "Error");
    EXPECT_EQ(QtTralex::tr("Error", -1, true), "ERREUR");
    EXPECT_EQ(QtTralex::tr("no such text"), "no such text");
    EXPECT_EQ(QtTralex::tr(""), "");
    EXPECT_EQ(QtTralex::tr("Error", 2), "Error") << "a language without texts shows English";
    QtTralex::setLanguage(20);
    EXPECT_EQ(QtTralex::getLanguage(), 0);
}

TEST_F(QtTralexTest, BlanksAroundATextStay)
{
    EXPECT_EQ(QtTralex::tr("Error: ", 1), "Error: ") << "only blanks are apart from the text";
    EXPECT_EQ(QtTralex::tr(" Error ", 1), " Erreur ");
}

TEST_F(QtTralexTest, Languages)
{
    EXPECT_EQ(QtTralex::getNumberOfLanguages(), 20);
    EXPECT_EQ(QtTralex::getNameOfLanguage(3), "Deutsch");
    EXPECT_EQ(QtTralex::getNameOfLanguage(19), QString::fromUtf8("Română"));
    EXPECT_TRUE(QtTralex::getNameOfLanguage(20).isEmpty());
}

} // namespace
