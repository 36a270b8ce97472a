#include "editor/support/WholeFile.h"

#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

namespace zephora {

std::optional<QByteArray> readFileContent(const QString& path)
{
    // Decoded, the content must still fit into a QString.
    constexpr qint64 kLargestFile = 256 << 20;
    QFile file(path);
    if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadOnly) || file.size() > kLargestFile) return {};
    QByteArray content = file.readAll();
    if (file.error() != QFile::NoError) return {};
    return content;
}

bool replaceFileContent(const QString& path, const QByteArray& content)
{
    QSaveFile file(path);
    // commit() doesn't notice when the last buffered bytes fail to reach the disk.
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush() && file.commit();
}

} // namespace zephora
