// The names of a library's files.
#pragma once

#include <QString>

namespace zephora {

struct Settings;

constexpr char kZflExtension[] = "zfl";
constexpr char kZfl2Extension[] = "zfl2";

// The text after the last dot of the file's name, in lower case.
QString fileExtensionLower(const QString& path);
// The path without that dot and text.
QString withoutExtension(const QString& path);

// A ".zfl" file holds one mode. For "X.zfl" these are X.zfl, X_mode2.zfl, X_mode3.zfl ...; for "X_mode1.zfl" the
// number is counted up.
QStringList modeFileNames(const QString& firstFile, int modeCount);

// Replaces "&" and "%", which the library server can't take, in the file's name.
QString withAuthorizedName(const QString& path);
// Adds an extension unless the path ends in ".zfl" or ".zfl2", in lower case.
QString withLibraryExtension(const QString& path, const Settings& settings);

} // namespace zephora
