// The program's texts in the language of its user. Texts are looked up by their English form; where a translation is
// missing, the English text stands. One language holds for the whole process; it may be read from any thread.
//
// The translations are text files in support/languages, one a language, built into the program.
#pragma once

#include <QString>

class QtTralex
{
public:
    static constexpr int kNumberOfLanguages = 20;

    // 0 English, 1 French, 2 Italian, 3 German ... in the order of the settings file. Unknown numbers are English.
    static void setLanguage(int language);
    static int getLanguage();
    static int getNumberOfLanguages();
    // The language's name in the language itself.
    static QString getNameOfLanguage(int language);
    // Two letters, such as "fr"; "en" for an unknown number.
    static QString getCodeOfLanguage(int language);

    // Language -1 is the current language; upperCase returns the text in capitals.
    static QString tr(const QString& text, int language = -1, bool upperCase = false);
};
