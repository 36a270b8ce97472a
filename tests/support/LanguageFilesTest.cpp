// A text that a language lacks shows in English, and only a user of that language would notice.
#include "support/QtTralex.h"

#include <QDirIterator>
#include <QMap>
#include <QRegularExpression>
#include <QSet>
#include <gtest/gtest.h>

namespace {

// Written the same everywhere, the name of a language, and the font that only three languages replace.
const QSet<QString> kNeedNoTranslation = {"?", "USB", "ETHERNET", "Zephora", "English", "Noto Sans CJK JP"};

QString contentOf(const QString& fileName)
{
    QFile file(fileName);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << qPrintable(fileName);
    return QString::fromUtf8(file.readAll());
}

// By their English forms, with line breaks as "\n".
QMap<QString, QString> textsOf(int language)
{
    QMap<QString, QString> texts;
    for (const QString& line :
         contentOf(QString(":/languages/%1.txt").arg(QtTralex::getCodeOfLanguage(language))).split('\n')) {
        if (line.isEmpty() || line.startsWith('#')) continue;
        const QStringList sides = line.split(" = ");
        EXPECT_EQ(sides.size(), 2) << qPrintable(line);
        EXPECT_FALSE(texts.contains(sides.first())) << "twice: " << qPrintable(line);
        texts.insert(sides.first(), sides.last());
    }
    return texts;
}

// The places to fill, and the marks of mnemonics.
std::string marksIn(const QString& text)
{
    static const QRegularExpression mark("%\\d|&");
    QStringList found;
    for (auto matches = mark.globalMatch(text); matches.hasNext();)
        found += matches.next().captured();
    found.sort();
    return found.join(' ').toStdString();
}

// The literals that the programs hand to the lookup, and the library editor's table of words.
QSet<QString> textsInSources()
{
    static const QRegularExpression lookup(
        R"re((?:\b(?:tr|translated)\((?:QStringLiteral\()?|\bWORD\(\d+, \w+,)\s*((?:"(?:[^"\\]|\\.)*"\s*)+)\))re");
    static const QRegularExpression quotes(R"re(^"|"\s+"|"\s*$)re");
    static const QRegularExpression blanksAround(R"(^(\s|\\n)+|(\s|\\n)+$)");
    QSet<QString> texts;
    for (const char* folder : {"support", "Core", "app", "widgets", "views", "scenebuilder", "window", "editor"}) {
        QDirIterator files(QDir(SOURCE_FOLDER).filePath(folder), {"*.cpp", "*.h", "*.inc"}, QDir::Files,
                           QDirIterator::Subdirectories);
        while (files.hasNext())
            for (auto matches = lookup.globalMatch(contentOf(files.next())); matches.hasNext();)
                texts += matches.next().captured(1).remove(quotes).remove(blanksAround).replace("\\t", "\t");
    }
    return texts;
}

TEST(LanguageFilesTest, EveryLanguageHasEveryText)
{
    QSet<QString> wanted = textsInSources();
    ASSERT_TRUE(wanted.contains("Fade time") && wanted.contains("Gobo editor")) << "the sources were not read";
    // Texts that reach the lookup through a variable, and Qt's own, are known by being in one of the files.
    for (int language = 1; language < QtTralex::kNumberOfLanguages; ++language)
        for (const QString& english : textsOf(language).keys())
            wanted += english;
    wanted -= kNeedNoTranslation;

    for (int language = 1; language < QtTralex::kNumberOfLanguages; ++language) {
        const QMap<QString, QString> texts = textsOf(language);
        for (const QString& english : wanted)
            EXPECT_FALSE(texts.value(english).isEmpty())
                << qPrintable(QtTralex::getCodeOfLanguage(language)) << " lacks: " << qPrintable(english);
    }
}

// Callers fill the places by their numbers: a translation that loses one shows half a message.
TEST(LanguageFilesTest, TranslationsKeepPlacesAndMnemonics)
{
    for (int language = 1; language < QtTralex::kNumberOfLanguages; ++language) {
        const QMap<QString, QString> texts = textsOf(language);
        for (auto text = texts.begin(); text != texts.end(); ++text)
            EXPECT_EQ(marksIn(text.value()), marksIn(text.key())) << qPrintable(text.value());
    }
}

} // namespace
