/*
 * Judges a chosen library file and, where needed, stores it in the library folder. The file is
 * read whole and parsed, then either left where it is, if the library lists it already, or written
 * under a name that will be listed. Nothing is written before the checks have passed and the user
 * has agreed to replace an existing file. Every refusal shows its reason and yields an empty
 * string, the same result as a declined overwrite.
 */
#include "views/setup/LibraryImport.h"

#include "app/ORV.h"
#include "editor/formats/LibraryFile.h"
#include "editor/model/CLibZFL.h"
#include "editor/support/WholeFile.h"
#include "support/QtTralex.h"
#include "support/StoredPath.h"
#include "support/dialogs/Dialogs.h"

#include <QDir>

#include <algorithm>

namespace {

bool isListed(const QString& path)
{
    // Canonical paths have links and ".." resolved, so two spellings of one folder compare equal.
    // The slash at the end keeps a neighbour such as "Library2" from passing as "Library".
    const QString library = QFileInfo(ORV::getLibraryFolder()).canonicalFilePath() + '/';
    return path.endsWith(".zfl2", Qt::CaseInsensitive) && QFileInfo(path).canonicalFilePath().startsWith(library);
}

// Only files with the extension are listed. Shows know a file by its name in any letter case, so it replaces one that
// differs in nothing else.
QString placeInLibrary(QString name)
{
    // "a.zfl" becomes "a.zfl2", "a.ZFL2" stays as it is, and "a.txt" becomes "a.txt.zfl2".
    if (name.endsWith(".zfl", Qt::CaseInsensitive))
        name += '2';
    else if (!name.endsWith(".zfl2", Qt::CaseInsensitive))
        name += ".zfl2";
    return StoredPath::place(ORV::getLibraryFolder(), "_Imported/" + name);
}

} // namespace

QString importLibrary(const QString& source, QWidget* parent)
{
    const auto refuse = [parent](const QString& reason) {
        Dialogs::warning(parent, QtTralex::tr("An error occurred"),
                         QtTralex::tr("Unable to import selected library !") + '\n' + reason);
        return QString();
    };

    const QString name = QFileInfo(source).fileName();
    const std::optional<QByteArray> content = zephora::readFileContent(source);
    if (!content) return refuse(QtTralex::tr("Access to %1 was denied.").arg(name));
    zephora::CLibZFL fixture;
    bool isTextLibrary = false;
    if (!zephora::readZfl2(fixture, *content, &isTextLibrary))
        return refuse(QtTralex::tr("%1 is damaged or no fixture library.").arg(name));
    // One mode with channels is enough. A file without any mode is refused too, since none_of
    // holds for an empty range.
    const auto hasChannels = [](const auto& mode) { return mode->channelCount() > 0; };
    if (std::none_of(fixture.modes.begin(), fixture.modes.end(), hasChannels))
        return refuse(QtTralex::tr("%1 has no channels.").arg(name));
    // A text library goes on even if it lies in the library already, because it still has to be
    // converted.
    if (isListed(source) && !isTextLibrary) return source;

    const QString target = placeInLibrary(name);
    if (QFileInfo::exists(target)) {
        const auto answer = Dialogs::question(parent, QtTralex::tr("Import library"),
                                              QtTralex::tr("An library with the same name already exist.\n"
                                                           "Would you like to overwrite it ?"),
                                              QMessageBox::Yes | QMessageBox::No, QMessageBox::No);
        if (answer != QMessageBox::Yes) return {};
    }
    // This program reads only the newer format.
    const QByteArray stored = isTextLibrary ? zephora::writeZfl2(fixture) : *content;
    QDir().mkpath(QFileInfo(target).path());
    QString error;
    return zephora::replaceFileContent(target, stored, &error) ? target : refuse(target + ": " + error);
}
