/*
 * Walks a folder tree and converts each matching file into a second tree. convertTree() does the
 * walking and knows nothing of formats; the two public functions hand it a pattern, an extension
 * and a function that loads, saves and notes failures in the report. A failed file does not stop
 * the walk.
 */
#include "editor/app/conversion/FolderConversion.h"

#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLosses.h"
#include "editor/model/CLibZFL.h"

#include <QDir>

#include <functional>

namespace zephora {
namespace {

struct Conversion
{
    QString pattern;
    QString newExtension;
    std::function<void(const QString& source, const QString& target)> convertFile;
};

void convertTree(const QDir& source, const QDir& destination, const Conversion& conversion)
{
    for (const QFileInfo& file : source.entryInfoList({conversion.pattern}, QDir::Files)) {
        // Only the last extension is replaced: "a.b.zfl" becomes "a.b.zfl2".
        const QString target = destination.filePath(file.completeBaseName() + conversion.newExtension);
        conversion.convertFile(file.filePath(), target);
    }
    for (const QString& folder : source.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        // The result is not needed: mkdir also returns false for a folder that exists already,
        // which is normal in a repeated run.
        destination.mkdir(folder);
        convertTree(source.filePath(folder), destination.filePath(folder), conversion);
    }
}

} // namespace

ConversionReport convertTreeToZfl2(const QString& source, const QString& destination)
{
    ConversionReport report;
    const auto convertFile = [&report](const QString& file, const QString& target) {
        CLibZFL library;
        // A file that fails to load is not saved, so its target stays untouched.
        if (!loadZfl2002File(library, file) || !saveZfl2File(library, target)) report.skipped += file;
    };
    convertTree(source, destination, {"*.zfl", ".zfl2", convertFile});
    return report;
}

ConversionReport convertTreeToZfl(const QString& source, const QString& destination, ColorExport colors)
{
    ConversionReport report;
    const auto convertFile = [&report, colors](const QString& file, const QString& target) {
        CLibZFL library;
        if (!loadZfl2File(library, file) || !exportZfl2002(library, 0, colors, target))
            report.skipped += file;
        else if (library.modeCount() > 1 || !findTextLosses(library).isPartOf({}))
            report.incomplete += file;
    };
    convertTree(source, destination, {"*.zfl2", ".zfl", convertFile});
    return report;
}

bool isUsableDestination(const QString& source, const QString& destination)
{
    // The closing slash keeps "/a/library" from counting as inside "/a/lib". Canonical paths
    // resolve links, so a link that leads into the source is refused as well.
    const auto prefix = [](const QString& folder) {
        const QString path = QDir(folder).canonicalPath();
        return path.endsWith('/') ? path : path + '/';
    };
    return !prefix(destination).startsWith(prefix(source));
}

} // namespace zephora
