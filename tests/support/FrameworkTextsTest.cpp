#include "support/FrameworkTexts.h"
#include "support/QtTralex.h"

#include <QScopeGuard>

#include <gtest/gtest.h>

namespace {

// A message box takes the letter of a button without Alt. Typed on, "Étoile" closed the warning about its first letter.
TEST(FrameworkTextsTest, OnlyYesAndNoHaveALetterInMessages)
{
    constexpr int kGerman = 3;
    struct Case
    {
        const char* context;
        const char* text;
        const char* english;
        const char* german;
    };
    const Case cases[] = {
        {"KStandardGuiItem", "&OK", "OK", "OK"},     {"KStandardGuiItem", "&Cancel", "Cancel", "Abbrechen"},
        {"KStandardGuiItem", "&Yes", "&Yes", "&Ja"}, {"QGnomeTheme", "&Save", "Save", "Speichern"},
        {"QPlatformTheme", "&No", "&No", "&Nein"},   {"QFileDialog", "&Save", "&Save", "&Speichern"},
    };
    const auto reset = qScopeGuard([] { QtTralex::setLanguage(0); });
    const FrameworkTexts texts;
    for (const Case& each : cases) {
        QtTralex::setLanguage(0);
        EXPECT_EQ(texts.translate(each.context, each.text, nullptr, -1), each.english) << each.context;
        QtTralex::setLanguage(kGerman);
        EXPECT_EQ(texts.translate(each.context, each.text, nullptr, -1), each.german) << each.context;
    }
}

} // namespace
