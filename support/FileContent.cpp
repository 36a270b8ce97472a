#include "support/FileContent.h"

#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>

namespace {

// Returns 0 or the error's number.
int sync(int file)
{
    const int error = TEMP_FAILURE_RETRY(::fsync(file)) == 0 ? 0 : errno;
    // Some file systems, above all on the network, know no such command.
    return error == EINVAL || error == ENOTSUP ? 0 : error;
}

// Otherwise the new name may reach the drive half a minute later.
int syncFolderOf(const QString& path)
{
    const QByteArray name = QFile::encodeName(QFileInfo(path).canonicalPath());
    const int folder = ::open(name, O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return 0; // one can be allowed to write there, but not to read
    const int error = sync(folder);
    ::close(folder);
    return error;
}

} // namespace

bool replaceFileContent(const QString& path, const QByteArray& content, QString* error)
{
    QSaveFile file(path);
    int syncError = 0;
    // commit() doesn't notice when its own flush or sync fails, and would put a cut file in the place of the good one.
    const bool isReplaced = file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush() &&
                            (syncError = sync(file.handle())) == 0 && file.commit() &&
                            (syncError = syncFolderOf(path)) == 0;
    if (!isReplaced && error) *error = syncError ? qt_error_string(syncError) : file.errorString();
    return isReplaced;
}
