// Reads and writes a fixture type as a library file (".zfl2"), the scrambled XML that the main program patches from.
// Nothing here throws or shows a message. Paths are those of this system, not stored ones.
#pragma once

#include <QByteArray>
#include <QString>

namespace zephora {

class CLibZFL;

// Reads a file of either format. On failure the fixture type is reset and has no modes. `converted` tells whether the
// file was a text library (".zfl").
bool loadZfl2File(CLibZFL& fixture, const QString& path, bool* converted = nullptr);
// The same from the content of a file.
bool readZfl2(CLibZFL& fixture, const QByteArray& content, bool* converted = nullptr);
// Reads only the XML format, scrambled with the given key.
bool readZfl2Tree(CLibZFL& fixture, const QByteArray& content, const QString& key);

// Replaces the file in one step: on failure it stays as it was. A fixture without icon gets its generic one.
bool saveZfl2File(CLibZFL& fixture, const QString& path);
// The content of that file.
QByteArray writeZfl2(CLibZFL& fixture);

} // namespace zephora
