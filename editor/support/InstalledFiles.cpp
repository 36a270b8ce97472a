#include "editor/support/InstalledFiles.h"

#include "support/StoredPath.h"

#include <QFileInfo>

namespace zephora {
namespace {

using Lookup = QString (*)(const QString& folder, const QString& stored);

QString lookUp(Lookup lookup, const QString& appFolder, const QString& stored)
{
    const QString path = QString(stored).replace('/', '\\');
    const QString first = path.section('\\', 0, 0);
    const QString rest = path.section('\\', 1);
    for (const char* name : {"Zephora", "VistaneLibrary"}) {
        const QString folder = appFolder + '/' + name;
        if (first.compare(QLatin1String(name), Qt::CaseInsensitive) != 0 || !QFileInfo::exists(folder)) continue;
        return rest.isEmpty() ? folder : lookup(folder, rest);
    }
    return lookup(appFolder, stored);
}

} // namespace

QString findInstalled(const QString& appFolder, const QString& stored)
{
    return lookUp(StoredPath::find, appFolder, stored);
}

QString placeInstalled(const QString& appFolder, const QString& stored)
{
    return lookUp(StoredPath::place, appFolder, stored);
}

} // namespace zephora
