/*
 * Keeps the settings as "KEY=value" lines, with the language and the format written as names. A
 * name's index in its list is the number used in memory, so reordering a list changes what
 * existing numbers mean. Writing replaces the whole file, so keys other than the three handled
 * here are lost.
 */
#include "editor/context/Settings.h"

#include "editor/support/ApplicationFolder.h"
#include "editor/support/Words.h"

#include <QFileInfo>
#include <QSaveFile>

namespace zephora {
namespace {

// By language number.
const QStringList kLanguageNames = {"ENGLISH",
                                    "FRENCH",
                                    "ITALIAN",
                                    "GERMAN",
                                    "SPANISH",
                                    "FINNISH",
                                    "JAPANESE",
                                    "DANISH",
                                    "GREEK",
                                    "KOREAN",
                                    "CHINESE",
                                    "HUNGARIAN",
                                    "RUSSIAN",
                                    "DUTCH",
                                    "SWEDISH",
                                    "PORTUGUESE",
                                    "TRADITIONAL CHINESE",
                                    "SLOVAK",
                                    "POLISH",
                                    "ROMANIAN"};
// In the order of LibraryFormat.
const QStringList kFormatNames = {"ZFL", "ZFL2", "ALL"};

QString settingsFile()
{
    return applicationFolder() + "/_Zephor.ini";
}

} // namespace

bool Settings::readSettings()
{
    // Reset first, so that a file without ZFLFORMAT gives All. The language and the server's
    // address keep their values when their keys are absent.
    zflFormat = LibraryFormat::All;
    for (const auto& [key, value] : readKeyValues(settingsFile())) {
        // Keys must match in case. An unknown language gives index -1, which qMax turns into 0,
        // ENGLISH.
        if (key == "ZFLFORMAT")
            zflFormat = kFormatNames.contains(value) ? LibraryFormat(kFormatNames.indexOf(value)) : LibraryFormat::All;
        else if (key == "LANGUAGE")
            setCurrentLanguage(qMax(0, kLanguageNames.indexOf(value.toUpper())));
        else if (key == "SERVER")
            serverAddress = value.trimmed();
    }
    return QFileInfo(settingsFile()).isReadable();
}

void Settings::writeSettings() const
{
    // QSaveFile replaces the old file at commit, so a write that fails before it leaves the former
    // settings in place.
    QSaveFile file(settingsFile());
    if (!file.open(QIODevice::WriteOnly)) return;
    file.write(QString("LANGUAGE=%1\r\nZFLFORMAT=%2\r\n")
                   .arg(kLanguageNames.value(getCurrentLanguage()), kFormatNames[int(zflFormat)])
                   .toLatin1());
    if (!serverAddress.isEmpty()) file.write("SERVER=" + serverAddress.toUtf8() + "\r\n");
    if (file.flush()) file.commit();
}

bool Settings::offers(const QString& extension) const
{
    // The whole name is compared: with Zfl2 set, "zfl2" becomes "ZFL2" and matches, while "zfl"
    // doesn't.
    return zflFormat == LibraryFormat::All || extension.toUpper() == kFormatNames[int(zflFormat)];
}

QVector<KeyValue> readKeyValues(const QString& fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) return {};
    QVector<KeyValue> entries;
    for (QString line : QString::fromUtf8(file.readAll()).split('\n')) {
        if (line.endsWith('\r')) line.chop(1);
        // The first "=" splits the line, so "A=b=c" gives the key "A" and the value "b=c". A line
        // that starts with "=" is skipped.
        if (const int sign = line.indexOf('='); sign > 0) entries.append({line.left(sign), line.mid(sign + 1)});
    }
    return entries;
}

} // namespace zephora
