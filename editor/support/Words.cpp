#include "editor/support/Words.h"

#include "support/QtTralex.h"

namespace zephora {
namespace {

const char* englishText(int wordId)
{
    switch (wordId) {
#define WORD(id, name, english)                                                                                        \
    case id:                                                                                                           \
        return english;
#include "editor/support/WordTable.inc"
#undef WORD
    }
    return nullptr;
}

} // namespace

QString getWordText(int id)
{
    return getWordTextEx(id, -1);
}

QString getWordTextEx(int id, int language)
{
    if (language == -1) language = getCurrentLanguage();
    if (id == Word::LanguageName) return QtTralex::getNameOfLanguage(language);
    const QString english = QString::fromUtf8(englishText(id));
    const QString translated = QtTralex::tr(english, language);
    return translated.isEmpty() || translated == "=" ? english : translated;
}

void loadTranslationLibrary()
{
    setCurrentLanguage(0);
}

int getCurrentLanguage()
{
    return QtTralex::getLanguage();
}

void setCurrentLanguage(int language)
{
    QtTralex::setLanguage(language);
}

QString getLanguageCode()
{
    return QtTralex::getCodeOfLanguage(getCurrentLanguage());
}

} // namespace zephora
