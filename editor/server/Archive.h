// Unpacks the zip archive in which the server sends its whole library.
#pragma once

#include <QString>

#include <functional>

namespace zephora {

// Writes every file of the archive below the folder. An archive with an absolute name, a ".." or a link is refused
// before anything is written. The server's scratch folder "_Tmp" is left out. Returns an error text, empty on success.
// `beforeEntry` is called for each entry, since a whole library takes a while.
QString extractArchive(const QByteArray& archive, const QString& folder, const std::function<void()>& beforeEntry);

} // namespace zephora
