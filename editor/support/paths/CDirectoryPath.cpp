#include "editor/support/paths/CDirectoryPath.h"

#include "editor/support/ApplicationFolder.h"
#include "editor/support/paths/PathText.h"

#include <QDir>

namespace zephora {

CDirectoryPath::CDirectoryPath(const QString& text) : CPath(normalizeDirectoryPath(text)) {}

bool CDirectoryPath::Remove() const
{
    if (text().isEmpty()) return true;
    if (hasParentReference(text()) || !Exists()) return false;
    const QString path = nativePath();
    return QFileInfo(path).isSymLink() ? QFile::remove(path) : QDir(path).removeRecursively();
}

bool CDirectoryPath::Exists() const
{
    return QFileInfo(nativePath()).isDir();
}

bool CDirectoryPath::Create() const
{
    const QString path = nativePath();
    return !hasParentReference(text()) && !path.isEmpty() && QDir().mkpath(path);
}

CFilePath CDirectoryPath::ResolvePath(const QString& stored, bool createFolder, bool fileMustExist) const
{
    const auto fits = [&](const QString& tail, const CFilePath& candidate) {
        // Only the stored part is judged: this folder's own name may hold characters that a stored path can't.
        const bool valid = hasValidPathCharacters(tail) && !tail.endsWith('\\') && !hasParentReference(tail);
        return valid && !candidate.text().isEmpty() && (!createFolder || candidate.GetDirectory().Create()) &&
               (!fileMustExist || candidate.Exists());
    };

    const QString path = normalizeFilePath(stored);
    if ((hasDriveRoot(path) || isUncPath(path)) && fits(path, CFilePath(path))) return CFilePath(path);
    for (QString tail = findKnownFolderTail(path);; tail = tail.mid(tail.indexOf('\\') + 1)) {
        if (const CFilePath candidate(*this, tail); fits(tail, candidate)) return candidate;
        if (!tail.contains('\\')) return CFilePath();
    }
}

CDirectoryPath getModuleFolder()
{
    return CDirectoryPath(applicationFolder());
}

} // namespace zephora
