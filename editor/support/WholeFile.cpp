#include "editor/support/WholeFile.h"

#include <QFile>
#include <QFileInfo>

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

} // namespace zephora
