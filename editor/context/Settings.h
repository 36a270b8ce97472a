// The editor's settings file, "_Zephor.ini" in the application folder, and the reader of such "KEY=value" files.
#pragma once

#include <QString>
#include <QVector>

namespace zephora {

// Which library files the dialogs offer: the text format of 2000 to 2006, the format of 2008, or both.
enum class LibraryFormat { Zfl, Zfl2, All };

struct Settings
{
    // Also selects the language that the file names. Returns false, and selects All, if the file can't be opened.
    bool readSettings();
    // Writes the current language, the format and the server's address; a failure is ignored.
    void writeSettings() const;

    // Whether the format setting offers files with that extension, given without the dot and in any case.
    bool offers(const QString& extension) const;

    LibraryFormat zflFormat = LibraryFormat::All;
    QString serverAddress;       // of the library server; none is built in
    QString chosenSaveExtension; // "zfl" or "zfl2" as last chosen in a save dialog; not saved
};

struct KeyValue
{
    QString key;
    QString value;
};

// The lines of a file that have a key before their first "=", in order. Empty if the file can't be read.
QVector<KeyValue> readKeyValues(const QString& fileName);

} // namespace zephora
