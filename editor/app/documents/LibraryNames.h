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

// Replaces "&" and "%", which the library server can't take, in the file's name.
QString withAuthorizedName(const QString& path);
// Adds an extension unless the path ends in ".zfl" or ".zfl2", in any letter case.
QString withLibraryExtension(const QString& path, const Settings& settings);

} // namespace zephora
