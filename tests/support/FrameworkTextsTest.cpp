/*
 * Checks the framework's own texts twice: as translate() returns them, and as the buttons of a
 * shown message box carry them. The language is global, so each test sets it back to 0 through a
 * scope guard, which also runs when the test ends early.
 */
#include "support/FrameworkTexts.h"
#include "support/QtTralex.h"

#include <QAbstractButton>
#include <QMessageBox>
#include <QScopeGuard>

#include <gtest/gtest.h>

namespace {

constexpr int kGerman = 3;

// A message box takes the letter of a button without Alt. Typed on, "Étoile" closed the warning about its first letter.
TEST(FrameworkTextsTest, OnlyYesAndNoHaveALetterInMessages)
{
    struct Case
    {
        const char* context;
        const char* text;
        const char* english;
        const char* german;
    };
    // The context decides, not the text alone: "&Save" loses its letter under QGnomeTheme and
    // keeps it under QFileDialog.
    const Case cases[] = {
        {"KStandardGuiItem", "&OK", "OK", "OK"},     {"KStandardGuiItem", "&Cancel", "Cancel", "Abbrechen"},
        {"KStandardGuiItem", "&Yes", "&Yes", "&Ja"}, {"QGnomeTheme", "&Save", "Save", "Speichern"},
        {"QPlatformTheme", "&No", "&No", "&Nein"},   {"QFileDialog", "&Save", "&Save", "&Speichern"},
    };
    const auto reset = qScopeGuard([] { QtTralex::setLanguage(0); });
    // One object serves both languages, so the language has to be read at each call and not at
    // construction.
    const FrameworkTexts texts;
    for (const Case& each : cases) {
        QtTralex::setLanguage(0);
        EXPECT_EQ(texts.translate(each.context, each.text, nullptr, -1), each.english) << each.context;
        QtTralex::setLanguage(kGerman);
        EXPECT_EQ(texts.translate(each.context, each.text, nullptr, -1), each.german) << each.context;
    }
}

// KDE's theme asks no translator for them, so this test installs none.
TEST(FrameworkTextsTest, YesAndNoAreInTheLanguageOfTheProgram)
{
    QtTralex::setLanguage(kGerman);
    const auto reset = qScopeGuard([] { QtTralex::setLanguage(0); });
    // Never used by name below: that it exists has to be enough for the buttons to change.
    const FrameworkTexts texts;
    const auto answers = QMessageBox::Yes | QMessageBox::No;
    QMessageBox question(QMessageBox::Question, "Title", "Save?", answers);
    QMessageBox withOwnText(QMessageBox::Question, "Title", "Save?", answers);
    // Set before the box is shown, to prove that a caller's own text isn't replaced.
    withOwnText.button(QMessageBox::No)->setText("Drop it");
    question.show();
    withOwnText.show();
    EXPECT_EQ(question.button(QMessageBox::Yes)->text(), "&Ja");
    EXPECT_EQ(question.button(QMessageBox::No)->text(), "&Nein");
    EXPECT_EQ(withOwnText.button(QMessageBox::No)->text(), "Drop it");
}

} // namespace
