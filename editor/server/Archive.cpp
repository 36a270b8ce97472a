#include "editor/server/Archive.h"

#include "editor/support/WholeFile.h"
#include "support/StoredPath.h"

#include <QDir>

#include <memory>
#include <sys/stat.h>
#include <zip.h>

namespace zephora {
namespace {

constexpr zip_uint64_t kLargestEntry = 256 << 20;

QString entryName(zip_t* zip, zip_uint64_t index)
{
    return QString::fromUtf8(zip_get_name(zip, index, 0)).replace('\\', '/');
}

bool isSafe(zip_t* zip, zip_uint64_t index)
{
    const QString name = entryName(zip, index);
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    zip_file_get_external_attributes(zip, index, 0, &system, &attributes);
    const bool isLink = system == ZIP_OPSYS_UNIX && S_ISLNK(attributes >> 16);
    return !isLink && !name.isEmpty() && !name.startsWith('/') && !name.contains(':') &&
           !name.split('/').contains("..");
}

// Reads to the end, where libzip compares the checksum.
bool readEntry(zip_t* zip, zip_uint64_t index, QByteArray& content)
{
    zip_stat_t entry;
    if (zip_stat_index(zip, index, 0, &entry) != 0 || entry.size > kLargestEntry) return false;
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    content.resize(int(entry.size));
    char extra = 0;
    return file && zip_fread(file.get(), content.data(), entry.size) == zip_int64_t(entry.size) &&
           zip_fread(file.get(), &extra, 1) == 0;
}

QString extractEntry(zip_t* zip, zip_uint64_t index, const QString& folder)
{
    const QString name = entryName(zip, index);
    if (name.section('/', 0, 0) == "_Tmp") return {};
    const QString path = StoredPath::place(folder, name);
    const bool isFolder = name.endsWith('/');
    QByteArray content;
    if (!isFolder && !readEntry(zip, index, content)) return QStringLiteral("Cannot unpack %1").arg(name);
    if (path.isEmpty() || !QDir().mkpath(isFolder ? path : QFileInfo(path).path()) ||
        (!isFolder && !replaceFileContent(path, content)))
        return QStringLiteral("Cannot write %1").arg(name);
    return {};
}

} // namespace

QString extractArchive(const QByteArray& archive, const QString& folder, const std::function<void()>& beforeEntry)
{
    zip_source_t* source = zip_source_buffer_create(archive.constData(), zip_uint64_t(archive.size()), 0, nullptr);
    const std::unique_ptr<zip_t, decltype(&zip_discard)> zip(
        source && !archive.isEmpty() ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr, zip_discard);
    if (!zip) {
        zip_source_free(source);
        return QStringLiteral("Open zip failed");
    }
    const auto count = zip_uint64_t(zip_get_num_entries(zip.get(), 0));
    for (zip_uint64_t i = 0; i < count; ++i)
        if (!isSafe(zip.get(), i)) return QStringLiteral("%1 leads out of the folder").arg(entryName(zip.get(), i));
    for (zip_uint64_t i = 0; i < count; ++i) {
        beforeEntry();
        if (const QString error = extractEntry(zip.get(), i, folder); !error.isEmpty()) return error;
    }
    return {};
}

} // namespace zephora
