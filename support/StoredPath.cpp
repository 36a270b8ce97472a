#include "support/StoredPath.h"

#include <QDir>
#include <QFileInfo>

namespace StoredPath {
namespace {

// The parts of a stored path; not valid when it climbs above its folder or holds what no path can.
struct Parts
{
    bool valid = true;
    QStringList names;
};

Parts split(const QString& stored)
{
    Parts parts;
    if (stored.contains(QChar(0))) return {false, {}};
    const QStringList names = QString(stored).replace('\\', '/').split('/', Qt::SkipEmptyParts);
    for (const QString& name : names) {
        if (name == ".") continue;
        if (name != "..") {
            parts.names += name;
        } else if (parts.names.isEmpty()) {
            return {false, {}};
        } else {
            parts.names.removeLast();
        }
    }
    return parts;
}

// Links may lead anywhere, so the file's real location is checked.
bool isInside(const QString& folder, const QString& path)
{
    const QString root = QFileInfo(folder).canonicalFilePath();
    const QString real = QFileInfo(path).canonicalFilePath();
    return !root.isEmpty() && (real == root || real.startsWith(root.endsWith('/') ? root : root + '/'));
}

// Walks down from `path` as far as the disk has the names, and says how many it had. A name's own spelling goes before
// others that differ in case alone; folders are listed only when it leads nowhere.
QString descend(const QString& path, const QStringList& names, Listings& listings, int& depth)
{
    depth = 0;
    QString best = path;
    if (names.isEmpty()) return best;
    const QString& name = names.first();
    const auto tryEntry = [&](const QString& entry) {
        int below = 0;
        const QString reached = descend(path + '/' + entry, names.mid(1), listings, below);
        if (below + 1 <= depth) return;
        best = reached;
        depth = below + 1;
    };

    if (QFileInfo::exists(path + '/' + name)) tryEntry(name);
    if (depth == names.size()) return best;
    for (const QString& entry : listings.spellings(path, name))
        tryEntry(entry);
    return best;
}

} // namespace

QString find(const QString& folder, const QString& stored)
{
    const Parts parts = split(stored);
    if (!parts.valid || folder.isEmpty()) return {};
    Listings listings;
    int depth = 0;
    const QString path = descend(QDir(folder).absolutePath(), parts.names, listings, depth);
    return depth == parts.names.size() && isInside(folder, path) ? path : QString();
}

QString place(const QString& folder, const QString& stored)
{
    return Placer(folder).place(stored);
}

QString Placer::place(const QString& stored)
{
    const Parts parts = split(stored);
    if (!parts.valid || parts.names.isEmpty() || folder_.isEmpty()) return {};
    int depth = 0;
    QString path = descend(QDir(folder_).absolutePath(), parts.names, listings_, depth);
    const bool folderExists = QFileInfo::exists(folder_);
    if (folderExists && !isInside(folder_, path)) return {};
    for (const QString& name : parts.names.mid(depth)) {
        listings_.add(path, name);
        path += '/' + name;
        // A write would follow a dangling link.
        if (QFileInfo(path).isSymLink()) return {};
    }
    return path;
}

QStringList Listings::spellings(const QString& folder, const QString& name)
{
    if (!folders_.contains(folder)) {
        Names& names = folders_[folder];
        const auto filters = QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden | QDir::System;
        for (const QString& entry : QDir(folder).entryList(filters, QDir::Unsorted))
            names.insert(entry.toCaseFolded(), entry);
    }
    QStringList found = folders_[folder].values(name.toCaseFolded());
    found.removeAll(name);
    found.sort();
    return found;
}

void Listings::add(const QString& folder, const QString& name)
{
    if (folders_.contains(folder)) folders_[folder].insert(name.toCaseFolded(), name);
}

} // namespace StoredPath
