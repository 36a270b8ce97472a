// Reads and replaces files in one piece.
#pragma once

#include "support/FileContent.h"

#include <QByteArray>
#include <QString>

#include <optional>

namespace zephora {

// Nothing if the file can't be read or is too large to be one of ours.
std::optional<QByteArray> readFileContent(const QString& path);

using ::replaceFileContent;

} // namespace zephora
