#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/PictureReader.h"

#include <QHash>

namespace zephora {
namespace {

struct Probes
{
    QString appFolder;
    QHash<QString, bool> loadable;
};

Probes& probes()
{
    static Probes cache;
    return cache;
}

} // namespace

QString iconFileName(const QString& icon)
{
    return icon.mid(icon.lastIndexOf('\\') + 1);
}

QString findIconFile(const QString& appFolder, const QString& icon)
{
    QString stored = icon;
    if (!icon.contains('\\')) stored = QString(kIconFolder) + '\\' + icon;
    // The picture of "Undef" lies beside its folder, not in it.
    if (icon.compare(QString(kPresetIconFolder) + R"(Undef\Undef)", Qt::CaseInsensitive) == 0)
        stored = QString(kPresetIconFolder) + "Undef";
    return findInstalled(appFolder, stored + ".ico");
}

bool isIconLoadable(const QString& appFolder, const QString& icon)
{
    Probes& cache = probes();
    if (cache.appFolder != appFolder) cache = {appFolder, {}};
    auto known = cache.loadable.find(icon);
    if (known == cache.loadable.end()) {
        const QString file = findIconFile(appFolder, icon);
        known = cache.loadable.insert(icon, !file.isEmpty() && !readPictureFile(file).isNull());
    }
    return *known;
}

void forgetIconProbes()
{
    probes().loadable.clear();
}

} // namespace zephora
