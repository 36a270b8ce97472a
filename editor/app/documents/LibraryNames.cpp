/*
 * Splits and rebuilds paths as text, without looking at the disk; changes apply to the part after
 * the last slash and leave the folder alone.
 */
#include "editor/app/documents/LibraryNames.h"

#include "editor/context/Settings.h"

#include <QFileInfo>

namespace zephora {
namespace {

QString folderPart(const QString& path)
{
    // Without a slash the index is -1, so this gives an empty folder and namePart the whole path.
    return path.left(path.lastIndexOf('/') + 1);
}

QString namePart(const QString& path)
{
    return path.mid(path.lastIndexOf('/') + 1);
}

} // namespace

QString fileExtensionLower(const QString& path)
{
    return QFileInfo(path).suffix().toLower();
}

QString withoutExtension(const QString& path)
{
    // Cuts at the last dot only: "a.b.zfl" gives "a.b".
    return folderPart(path) + QFileInfo(path).completeBaseName();
}

QString withAuthorizedName(const QString& path)
{
    return folderPart(path) + namePart(path).replace('&', "_and_").replace('%', "_pct_");
}

QString withLibraryExtension(const QString& path, const Settings& settings)
{
    const QString extension = fileExtensionLower(path);
    if (extension == kZflExtension || extension == kZfl2Extension) return path;
    if (!settings.chosenSaveExtension.isEmpty()) return path + '.' + settings.chosenSaveExtension;
    return path + '.' + (settings.zflFormat == LibraryFormat::Zfl ? kZflExtension : kZfl2Extension);
}

} // namespace zephora
