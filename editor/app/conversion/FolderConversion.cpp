#include "editor/app/conversion/FolderConversion.h"

#include "editor/formats/LibraryFile.h"
#include "editor/model/CLibZFL.h"

#include <QDir>

#include <functional>

namespace zephora {
namespace {

struct Conversion
{
    QString pattern;
    QString newExtension;
    std::function<bool(const QString& source, const QString& target)> convertFile;
};

QStringList convertTree(const QDir& source, const QDir& destination, const Conversion& conversion)
{
    QStringList skipped;
    for (const QFileInfo& file : source.entryInfoList({conversion.pattern}, QDir::Files)) {
        const QString target = destination.filePath(file.completeBaseName() + conversion.newExtension);
        if (!conversion.convertFile(file.filePath(), target)) skipped += file.filePath();
    }
    for (const QString& folder : source.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        destination.mkdir(folder);
        skipped += convertTree(source.filePath(folder), destination.filePath(folder), conversion);
    }
    return skipped;
}

} // namespace

QStringList convertTreeToZfl2(const QString& source, const QString& destination)
{
    const auto convertFile = [](const QString& file, const QString& target) {
        CLibZFL library;
        return loadZfl2002File(library, file) && saveZfl2File(library, target);
    };
    return convertTree(source, destination, {"*.zfl", ".zfl2", convertFile});
}

QStringList convertTreeToZfl(const QString& source, const QString& destination, ColorExport colors)
{
    const auto convertFile = [colors](const QString& file, const QString& target) {
        CLibZFL library;
        return loadZfl2File(library, file) && exportZfl2002(library, 0, colors, target);
    };
    return convertTree(source, destination, {"*.zfl2", ".zfl", convertFile});
}

bool isUsableDestination(const QString& source, const QString& destination)
{
    const auto prefix = [](const QString& folder) {
        const QString path = QDir(folder).canonicalPath();
        return path.endsWith('/') ? path : path + '/';
    };
    return !prefix(destination).startsWith(prefix(source));
}

} // namespace zephora
