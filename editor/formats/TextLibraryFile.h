// Imports and exports the text libraries of 2000 to 2006 (".zfl"), which hold one DMX mode each and less about it than
// the model does. Nothing here throws or shows a message.
#pragma once

#include <QByteArray>
#include <QStringList>

#include <optional>

namespace zephora {

class CLibZFL;

// Modes with more can't be exported.
constexpr int kMostChannels2002 = 299;

// How colour presets are exported.
enum class ColorExport { RgbValues, NearestIcons };

// On failure the fixture type is reset and has no modes.
bool loadZfl2002File(CLibZFL& fixture, const QString& path);
// The same from the content of a file.
bool loadZfl2002(CLibZFL& fixture, const QByteArray& content);

// Writes one mode, with CR LF line ends. Fails, and leaves the file as it was, if the mode has too many channels
// or unfit names, or if the file can't be written.
bool exportZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors, const QString& path);
// The content of such a file, with LF line ends; nothing if the mode has too many channels or unfit names.
std::optional<QByteArray> writeZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors);

// The names in a mode that can't be written: the format has only the letters of Western Europe.
QStringList unfitNames2002(const CLibZFL& fixture, int modeIndex);

// The files of a library's modes, of which each holds one. For "X.zfl" these are X.zfl, X_mode2.zfl, X_mode3.zfl ...;
// for "X_mode1.zfl" the number is counted up.
QStringList modeFileNames(const QString& firstFile, int modeCount);

} // namespace zephora
