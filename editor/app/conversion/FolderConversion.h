// Converts every library of a folder tree into the other format, in a second tree of the same shape. Existing files
// are replaced; links to folders are not followed. It shows no window.
#pragma once

#include "editor/formats/TextLibraryFile.h"

namespace zephora {

struct ConversionReport
{
    QStringList skipped;    // files that could not be read or written
    QStringList incomplete; // files that hold more than the other format
};

ConversionReport convertTreeToZfl2(const QString& source, const QString& destination);
// Converts the first mode only.
ConversionReport convertTreeToZfl(const QString& source, const QString& destination, ColorExport colors);

// False for the source itself and for a folder inside it, where the conversion would meet its own results.
bool isUsableDestination(const QString& source, const QString& destination);

} // namespace zephora
