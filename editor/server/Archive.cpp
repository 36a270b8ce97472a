/*
 * Turns a zip archive held in memory into files below a folder, in three passes over its entries.
 * The first looks only at names and announced sizes and can refuse the archive with nothing
 * written. The second unpacks the files into a temporary folder, named by index. After a sync to
 * disk the third moves them to their places, so that replacing a file is only a rename.
 */
#include "editor/server/Archive.h"

#include "support/StoredPath.h"

#include <QDir>
#include <QTemporaryDir>

#include <cstdio>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

namespace zephora {
namespace {

constexpr zip_uint64_t kLargestEntry = 256 << 20;
// Far more than all libraries together; a small archive can announce any size.
constexpr zip_uint64_t kLargestLibrary = zip_uint64_t(4) << 30;

QString entryName(zip_t* zip, zip_uint64_t index)
{
    // Backslashes count as separators, so that "..\x" is judged as "../x". A name that libzip
    // can't give comes out empty, which isSafe refuses.
    return QString::fromUtf8(zip_get_name(zip, index, 0)).replace('\\', '/');
}

bool isSafe(zip_t* zip, zip_uint64_t index)
{
    const QString name = entryName(zip, index);
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &system, &attributes);
    // Archives made under Unix keep the file mode in the upper 16 bits of the attributes.
    const bool isLink = system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
    // The ".." must be a whole part of the path: "a/../b" is refused, "a..b" is not. The colon
    // rules out drive names such as "C:".
    return !isLink && !name.isEmpty() && !name.startsWith('/') && !name.contains(':') &&
           !name.split('/').contains("..");
}

// More than any file may have, if the archive doesn't say.
zip_uint64_t sizeOf(zip_t* zip, zip_uint64_t index)
{
    zip_stat_t entry;
    const bool isKnown = zip_stat_index(zip, index, 0, &entry) == 0 && (entry.valid & ZIP_STAT_SIZE);
    return isKnown ? entry.size : kLargestEntry + 1;
}

// Reads to the end, where libzip compares the checksum. A file that is longer than announced is refused.
bool readEntry(zip_t* zip, zip_uint64_t index, QByteArray& content)
{
    const zip_uint64_t size = sizeOf(zip, index);
    if (size > kLargestEntry) return false;
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    content.resize(int(size));
    // One byte more than announced is asked for: 0 means the end with a matching checksum, 1 a
    // longer file, -1 an error.
    char extra = 0;
    return file && zip_fread(file.get(), content.data(), size) == zip_int64_t(size) &&
           zip_fread(file.get(), &extra, 1) == 0;
}

bool isFolder(const QString& name)
{
    return name.endsWith('/');
}

bool isScratch(const QString& name)
{
    return name.section('/', 0, 0) == "_Tmp";
}

// The bytes need not be on the disk yet.
bool writeNew(const QString& path, const QByteArray& content)
{
    QFile file(path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush();
}

// Waiting once for all files is far quicker than once for each.
bool waitForDisk(const QString& folder)
{
    const int descriptor = open(QFile::encodeName(folder).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) return false;
    const bool areWritten = syncfs(descriptor) == 0;
    close(descriptor);
    return areWritten;
}

bool moveInto(StoredPath::Placer& placer, const QString& name, const QString& unpacked)
{
    const QString path = placer.place(name);
    if (path.isEmpty()) return false;
    if (isFolder(name)) return QDir().mkpath(path);
    return QDir().mkpath(QFileInfo(path).path()) &&
           std::rename(QFile::encodeName(unpacked).constData(), QFile::encodeName(path).constData()) == 0;
}

} // namespace

QString extractArchive(const QByteArray& archive, const QString& folder, const std::function<void()>& beforeEntry)
{
    // The 0 leaves the bytes with the caller, so the archive must outlive zip.
    zip_source_t* source = zip_source_buffer_create(archive.constData(), zip_uint64_t(archive.size()), 0, nullptr);
    const std::unique_ptr<zip_t, decltype(&zip_discard)> zip(
        source && !archive.isEmpty() ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr, zip_discard);
    if (!zip) {
        // An opened archive owns its source; only after a failure is it freed here.
        zip_source_free(source);
        return QStringLiteral("Open zip failed");
    }
    const auto count = zip_uint64_t(zip_get_num_entries(zip.get(), 0));
    zip_uint64_t size = 0;
    for (zip_uint64_t i = 0; i < count; ++i) {
        if (!isSafe(zip.get(), i)) return QStringLiteral("%1 leads out of the folder").arg(entryName(zip.get(), i));
        // The cap keeps the sum from overflowing, whatever sizes are announced. Sixteen entries of
        // 256 MiB make exactly 4 GiB and pass; one more byte is refused.
        size += qMin(sizeOf(zip.get(), i), kLargestEntry);
        if (size > kLargestLibrary) return QStringLiteral("The library is too large");
    }
    // All is unpacked before anything is replaced: a damaged archive or a full disk leaves the library as it was.
    const QTemporaryDir unpacked(folder + "/unpacked-XXXXXX");
    // Numbers can't clash or need subfolders, whatever the entries are called. The folder lies
    // below the target because rename can't cross file systems.
    const auto unpackedFile = [&unpacked](zip_uint64_t index) { return unpacked.filePath(QString::number(index)); };
    QByteArray content;
    for (zip_uint64_t i = 0; i < count; ++i) {
        beforeEntry();
        const QString name = entryName(zip.get(), i);
        if (isScratch(name) || isFolder(name)) continue;
        if (!readEntry(zip.get(), i, content)) return QStringLiteral("Cannot unpack %1").arg(name);
        if (!writeNew(unpackedFile(i), content)) return QStringLiteral("Cannot write %1").arg(name);
    }
    // If the renames reached the disk before the contents, a crash could leave empty files in
    // place of good ones.
    if (!waitForDisk(folder)) return QStringLiteral("Cannot write %1").arg(folder);

    StoredPath::Placer placer(folder);
    for (zip_uint64_t i = 0; i < count; ++i) {
        const QString name = entryName(zip.get(), i);
        if (!isScratch(name) && !moveInto(placer, name, unpackedFile(i)))
            return QStringLiteral("Cannot write %1").arg(name);
    }
    return {};
}

} // namespace zephora
