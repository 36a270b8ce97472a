/*
 * Checks the lookup of translated texts: by the language in use or by one given for a single call,
 * with the source text as the result where there is no translation. The language is shared by the
 * whole process, which is why the fixture resets it after each test.
 */
#include "support/QtTralex.h"

#include <QSet>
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
    // A language given as an argument goes before the one in use, while -1 stands for the one in
    // use.
    EXPECT_EQ(QtTralex::tr("Error", 0), "Error");
    EXPECT_EQ(QtTralex::tr("Error", -1, true), "ERREUR");
    EXPECT_EQ(QtTralex::tr("no such text"), "no such text");
    EXPECT_EQ(QtTralex::tr(""), "");
    // The indexes end at 19, so 20 falls back to language 0.
    QtTralex::setLanguage(20);
    EXPECT_EQ(QtTralex::getLanguage(), 0);
}

TEST_F(QtTralexTest, EveryLanguageOfTheMenuHasItsTexts)
{
    const QString text = "The document has been modified.";
    // The source text is in the set from the start, so a language without a translation fails, as
    // does one that repeats another's.
    QSet<QString> translations{text};
    for (int language = 1; language < QtTralex::getNumberOfLanguages(); ++language) {
        const QString translated = QtTralex::tr(text, language);
        EXPECT_FALSE(translations.contains(translated)) << QtTralex::getNameOfLanguage(language).toStdString();
        translations += translated;
    }
}

TEST_F(QtTralexTest, BlanksAroundATextStay)
{
    EXPECT_EQ(QtTralex::tr("Error: ", 1), "Error: ") << "only blanks are apart from the text";
    EXPECT_EQ(QtTralex::tr(" Error ", 1), " Erreur ");
}

TEST_F(QtTralexTest, LineBreaksWithin)
{
    // The text is the key of the lookup, so its spelling has to stay as it is.
    const QString text = "An library with the same name already exist.\nWould you like to overwrite it ?";
    EXPECT_EQ(QtTralex::tr(text, 1), QString::fromUtf8("Une bibliothèque du même nom existe déjà.\n"
                                                       "Voulez-vous la remplacer ?"));
}

TEST_F(QtTralexTest, Languages)
{
    EXPECT_EQ(QtTralex::getNumberOfLanguages(), 20);
    EXPECT_EQ(QtTralex::getNameOfLanguage(3), "Deutsch");
    EXPECT_EQ(QtTralex::getNameOfLanguage(19), QString::fromUtf8("Română"));
    EXPECT_TRUE(QtTralex::getNameOfLanguage(20).isEmpty());
}

} // namespace
