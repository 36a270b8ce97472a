/*
 * Puts a recording fsync() in place of the system's and lets it fail at the file or the folder, to
 * see what replaceFileContent reports and leaves behind.
 */
#include "support/FileContent.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <cerrno>
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace {

QByteArray contentOf(const QString& path)
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// A drive that can be told to fail.
struct Drive
{
    QString watched;
    int fileError = 0, folderError = 0;
    QStringList synced; // each time, with what the watched name stood for
} drive;

} // namespace

// In place of the system's.
extern "C" int fsync(int file)
{
    struct stat status = {};
    const bool isFolder = ::fstat(file, &status) == 0 && S_ISDIR(status.st_mode);
    drive.synced += contentOf(drive.watched) + (isFolder ? " folder" : " file");
    // Set last, since reading the watched file above may change errno.
    errno = isFolder ? drive.folderError : drive.fileError;
    return errno == 0 ? 0 : -1;
}

TEST(FileContent, CountsAsReplacedWhenTheDriveHasItUnderItsName)
{
    const struct
    {
        int fileError, folderError;
        const char* content;
        // EINVAL and ENOTSUP don't count as failures. A real error at the file keeps the old
        // content; one at the folder comes after the renaming, so the new content is there
        // although the call fails.
        bool isReplaced;
    } cases[] = {{0, 0, "new", true},       {EINVAL, EINVAL, "new", true}, {0, ENOTSUP, "new", true},
                 {ENOSPC, 0, "old", false}, {EIO, 0, "old", false},        {0, EIO, "new", false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(std::to_string(each.fileError) + ' ' + std::to_string(each.folderError));
        const QTemporaryDir folder;
        const QString path = folder.filePath("show.kwm");
        drive = {path, 0, 0, {}};
        ASSERT_TRUE(replaceFileContent(path, "old"));
        // Starts a new record, without the syncs of the first write.
        drive = {path, each.fileError, each.folderError, {}};
        QString error;
        EXPECT_EQ(replaceFileContent(path, "new", &error), each.isReplaced);
        EXPECT_EQ(contentOf(path), each.content);
        const bool isRenamed = each.content == QString("new");
        // The first sync has to come while the name still stands for the old content.
        EXPECT_EQ(drive.synced.join(", "), isRenamed ? "old file, new file, new folder" : "old file");
        // In the failing cases one of the two is 0, so the sum is the other.
        EXPECT_EQ(error, each.isReplaced ? "" : qt_error_string(each.fileError + each.folderError));
        EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("show.kwm"));
    }
}
