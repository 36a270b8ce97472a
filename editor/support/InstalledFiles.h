// Finds the files that are installed beside the program, by stored paths such as "Zephora\icon\GStar.ico".
#pragma once

#include <QString>

namespace zephora {

// As StoredPath::find and StoredPath::place do below the application folder, except that its library folders, "Zephora"
// and "VistaneLibrary", may be links to wherever the files are.
QString findInstalled(const QString& appFolder, const QString& stored);
QString placeInstalled(const QString& appFolder, const QString& stored);

} // namespace zephora
