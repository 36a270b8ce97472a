// Reads and replaces files in one piece.
#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace zephora {

// Nothing if the file can't be read or is too large to be one of ours.
std::optional<QByteArray> readFileContent(const QString& path);

// Writes beside the file and renames: on failure the file stays as it was, or stays absent.
bool replaceFileContent(const QString& path, const QByteArray& content);

} // namespace zephora
