/*
 * Keeps the recent paths in memory and mirrors them into numbered profile entries. The constructor
 * reads the entries once; after that add() and remove() change the list and end with write(),
 * which brings all entries into line.
 */
#include "editor/app/documents/RecentFiles.h"

#include "editor/app/documents/LibraryNames.h"
#include "editor/context/Settings.h"

#include <QSettings>

namespace zephora {
namespace {

constexpr char kProfile[] = "Zephora";
constexpr int kDisplayLength = 30;

QString keyOf(int index)
{
    // Index 0 gives the entry "File1".
    return QString("Recent File List/File%1").arg(index + 1);
}

} // namespace

RecentFiles::RecentFiles()
{
    const QSettings profile(kProfile, kProfile);
    for (int i = 0; i < kCapacity; ++i)
        paths_ += profile.value(keyOf(i)).toString();
    paths_.removeAll({});
}

void RecentFiles::add(const QString& path)
{
    paths_.removeAll(path);
    paths_.prepend(path);
    paths_ = paths_.mid(0, kCapacity);
    write();
}

void RecentFiles::remove(const QString& path)
{
    paths_.removeAll(path);
    write();
}

void RecentFiles::keepOffered(const Settings& settings)
{
    // Walks over a copy, since remove() changes paths_ during the loop.
    for (const QString& path : QStringList(paths_))
        if (!settings.offers(fileExtensionLower(path))) remove(path);
}

QString RecentFiles::displayName(const QString& path)
{
    QStringList parts = path.split('/');
    QString shown = path;
    // The last part is never dropped, so a long file name may still exceed the limit.
    while (shown.size() > kDisplayLength && parts.size() > 1) {
        parts.removeFirst();
        shown = ".../" + parts.join('/');
    }
    return shown;
}

void RecentFiles::write() const
{
    QSettings profile(kProfile, kProfile);
    for (int i = 0; i < kCapacity; ++i) {
        // Entries beyond the list are deleted, or a removed path would be read again at the next
        // start.
        if (i < paths_.size())
            profile.setValue(keyOf(i), paths_[i]);
        else
            profile.remove(keyOf(i));
    }
}

} // namespace zephora
