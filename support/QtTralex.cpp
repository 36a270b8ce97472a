/*
 * Translates English texts through one table per language, filled from a built-in text file on
 * first use and only read afterwards. A lookup takes the process-wide language number unless the
 * caller names one, trims the text and swaps the match in. English, an unknown number or a missing
 * entry gives the text back untranslated.
 */
#include "support/QtTralex.h"

#include <QFile>
#include <QHash>
#include <QTextStream>

#include <array>
#include <atomic>
#include <mutex>

namespace {

struct Language
{
    const char* code;
    const char* name;
};

// The position is the language number, and the code names the file: 3 is "de", read from
// :/languages/de.txt.
constexpr std::array<Language, QtTralex::kNumberOfLanguages> kLanguages = {{
    {"en", "English"},   {"fr", "Français"}, {"it", "Italiano"},   {"de", "Deutsch"},    {"es", "Español"},
    {"fi", "Suomi"},     {"jp", "日本語"},   {"dk", "Dansk"},      {"gr", "Ελληνικά"},   {"kr", "한국어"},
    {"cn", "简体中文"},  {"hu", "Magyar"},   {"ru", "Русский"},    {"nl", "Nederlands"}, {"se", "Svenska"},
    {"pt", "Português"}, {"ct", "繁體中文"}, {"sk", "Slovenčina"}, {"pl", "Polski"},     {"ro", "Română"},
}};

using Texts = QHash<QString, QString>;

std::atomic<int> currentLanguage{0};

bool isKnown(int language)
{
    return language >= 0 && language < QtTralex::kNumberOfLanguages;
}

// Lines "English = translated"; "\n" is a line break, and a line that starts with "#" is a comment.
Texts readTexts(const QString& fileName)
{
    Texts texts;
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) return texts;
    QTextStream stream(&file);
    stream.setCodec("UTF-8");
    const QString separator = QStringLiteral(" = ");
    // Trimmed first, so that a break written at either end of a translation survives.
    const auto text = [](const QStringRef& part) { return part.trimmed().toString().replace("\\n", "\n"); };
    while (!stream.atEnd()) {
        const QString line = stream.readLine();
        // The first separator splits: "A = B = C" gives "B = C" for "A".
        const int middle = line.indexOf(separator);
        if (line.startsWith('#') || middle < 0) continue;
        texts.insert(text(line.leftRef(middle)), text(line.midRef(middle + separator.size())));
    }
    return texts;
}

// A language is read when its first text is asked for, and never changed, so that every thread may look at it.
const Texts& textsOf(int language)
{
    struct Entry
    {
        std::once_flag read;
        Texts texts;
    };
    // Never deleted, so the texts stay valid for threads that still run while the program exits.
    static auto* const entries = new std::array<Entry, QtTralex::kNumberOfLanguages>;
    Entry& entry = (*entries)[language];
    // Other threads wait here until the table is full; a file that can't be opened leaves it empty
    // for good.
    std::call_once(entry.read, [&] {
        entry.texts = readTexts(QStringLiteral(":/languages/%1.txt").arg(kLanguages[language].code));
    });
    return entry.texts;
}

} // namespace

void QtTralex::setLanguage(int language)
{
    currentLanguage = isKnown(language) ? language : 0;
}

int QtTralex::getLanguage()
{
    return currentLanguage;
}

int QtTralex::getNumberOfLanguages()
{
    return kNumberOfLanguages;
}

QString QtTralex::getNameOfLanguage(int language)
{
    return isKnown(language) ? QString::fromUtf8(kLanguages[language].name) : QString();
}

QString QtTralex::getCodeOfLanguage(int language)
{
    return kLanguages[isKnown(language) ? language : 0].code;
}

QString QtTralex::tr(const QString& text, int language, bool upperCase)
{
    if (language == -1) language = currentLanguage;
    QString translated = text;
    if (language != 0 && isKnown(language)) {
        // Callers join texts with blanks of their own: those stay around the translation.
        const QString core = text.trimmed();
        const Texts& texts = textsOf(language);
        const auto found = texts.constFind(core);
        // For " Save: " only the five characters from index 1 are replaced.
        if (found != texts.constEnd()) translated.replace(text.indexOf(core), core.size(), *found);
    }
    // Capitals come last, since the lookup depends on case.
    return upperCase ? translated.toUpper() : translated;
}
