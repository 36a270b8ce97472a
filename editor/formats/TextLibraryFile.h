// Imports and exports the text libraries of 2000 to 2006 (".zfl"), which hold one DMX mode each and less about it than
// the model does. Nothing here throws or shows a message.
#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace zephora {

class CLibZFL;

// How colour presets are exported.
enum class ColorExport { RgbValues, NearestIcons };

// On failure the fixture type is reset and has no modes.
bool loadZfl2002File(CLibZFL& fixture, const QString& path);
// The same from the content of a file.
bool loadZfl2002(CLibZFL& fixture, const QByteArray& content);

// Writes one mode, with CR LF line ends. Fails, and leaves the file as it was, if the mode has more than 299 channels
// or the file can't be written.
bool exportZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors, const QString& path);
// The content of such a file, with LF line ends; nothing if the mode has too many channels.
std::optional<QByteArray> writeZfl2002(const CLibZFL& fixture, int modeIndex, ColorExport colors);

// The file of a mode: "Spot.zfl" for index 0, "Spot_mode2.zfl" for index 1. `basePath` has no extension.
QString zfl2002ModePath(const QString& basePath, int modeIndex);

} // namespace zephora
