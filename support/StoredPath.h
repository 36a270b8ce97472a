// Files and libraries store paths with backslashes and in any letter case. This is the one place that finds the file
// behind such a path; it never leaves the folder it is given. Callable from any thread.
#pragma once

#include <QHash>
#include <QStringList>

namespace StoredPath {

// The existing file or folder below `folder` that `stored` names, as an absolute path; empty when there is none or when
// the path would lead out of the folder.
QString find(const QString& folder, const QString& stored);

// Where a file of that name belongs below `folder`: existing parts keep their case on the disk. Empty for a path that
// leads out of the folder.
QString place(const QString& folder, const QString& stored);

// The names in folders. Each folder is listed once, when it is first asked for.
class Listings
{
public:
    // The names on the disk that differ from `name` in case alone.
    QStringList spellings(const QString& folder, const QString& name);
    void add(const QString& folder, const QString& name);

private:
    using Names = QMultiHash<QString, QString>; // by their case-folded form

    QHash<QString, Names> folders_;
};

// place() for many files: the time doesn't grow with the square of their number. Nobody else may write to the folder
// meanwhile.
class Placer
{
public:
    explicit Placer(const QString& folder) : folder_(folder) {}
    QString place(const QString& stored);

private:
    const QString folder_;
    Listings listings_;
};

} // namespace StoredPath
