// Files and libraries store paths with backslashes and in any letter case. This is the one place that finds the file
// behind such a path; it never leaves the folder it is given. Callable from any thread.
#pragma once

#include <QString>

namespace StoredPath {

// The existing file or folder below `folder` that `stored` names, as an absolute path; empty when there is none or when
// the path would lead out of the folder.
QString find(const QString& folder, const QString& stored);

// Where a file of that name belongs below `folder`: existing parts keep their case on the disk. Empty for a path that
// leads out of the folder.
QString place(const QString& folder, const QString& stored);

} // namespace StoredPath
