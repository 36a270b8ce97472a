// The one rule that leads from a preset's icon path ("Zephora\icon\Presets\Dimmer\Dimmer") to its file. Catalogues,
// tiles and the library check all use it. GUI thread only.
#pragma once

#include <QString>

namespace zephora {

constexpr char kIconFolder[] = R"(Zephora\icon)";
constexpr char kPresetIconFolder[] = R"(Zephora\icon\Presets\)";

// The part of an icon path after its last backslash.
QString iconFileName(const QString& icon);

// The ".ico" file of an icon path below the application folder; empty if there is none. A bare name is looked up in
// "Zephora\icon".
QString findIconFile(const QString& appFolder, const QString& icon);

// Whether that file exists and is a readable picture. The result is cached, since the check asks after every edit.
bool isIconLoadable(const QString& appFolder, const QString& icon);
// Drops the cached results. Call it after icon files were added or removed.
void forgetIconProbes();

} // namespace zephora
