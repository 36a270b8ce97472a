// Unpacks the zip archive in which the server sends its whole library.
#pragma once

#include <QString>

namespace zephora {

// Writes every file of the archive below the folder. An archive with an absolute name, a ".." or a link is refused
// before anything is written. The server's scratch folder "_Tmp" is left out. Returns an error text, empty on success.
QString extractArchive(const QByteArray& archive, const QString& folder);

} // namespace zephora
