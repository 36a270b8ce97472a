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

// Otherwise the new name may reach the drive half a minute later. With FAT, as on many sticks, the folder alone is not
// enough: the new name would stand for the content that was there before.
int syncName(const QString& path)
{
    const QFileInfo target(QFileInfo(path).canonicalFilePath());
    for (const QString& each : {target.filePath(), target.path()}) {
        const int file = ::open(QFile::encodeName(each), O_RDONLY | O_CLOEXEC);
        if (file < 0) continue; // one can be allowed to write there, but not to read
        const int error = sync(file);
        ::close(file);
        if (error != 0) return error;
    }
    return 0;
}

} // namespace

bool replaceFileContent(const QString& path, const QByteArray& content, QString* error)
{
    QSaveFile file(path);
    int syncError = 0;
    // commit() doesn't notice when its own flush or sync fails, and would put a cut file in the place of the good one.
    const bool isReplaced = file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush() &&
                            (syncError = sync(file.handle())) == 0 && file.commit() &&
                            (syncError = syncName(path)) == 0;
    if (!isReplaced && error) *error = syncError ? qt_error_string(syncError) : file.errorString();
    return isReplaced;
}
