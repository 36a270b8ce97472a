// The editor's messages, captions and labels. Each is a word with an id and an English text (WordTable.inc); other
// languages come from the translation files that both programs share. Ask for a text when it is shown: the language
// can change while the editor runs.
#pragma once

#include <QString>

namespace zephora {

namespace Word {
enum Id : int {
#define WORD(id, name, english) name = id,
#include "editor/support/WordTable.inc"
#undef WORD
};
} // namespace Word

// The text of a word in the current language; empty for an unknown id.
QString getWordText(int id);
// The same in a given language; -1 is the current one.
QString getWordTextEx(int id, int language);

// Marks a caption that has no word id.
inline QString untranslatedText(const QString& text)
{
    return text;
}

// Selects English. Translations are read when first needed.
void loadTranslationLibrary();

// Languages are numbered as in QtTralex: 0 English, 1 French ... 19 Romanian.
int getCurrentLanguage();
void setCurrentLanguage(int language);
// Two letters for the current language, such as "en".
QString getLanguageCode();

} // namespace zephora
