// Fills a fixture type from the elements of a library document.
#pragma once

#include <QString>

namespace zephora {

class CLibZFL;

// Reads the ZFLLIBRARY of a file into a fresh fixture type and resolves its links. Returns false if that element or its
// properties are missing. Unknown elements and attributes, and the stored counts, are ignored. Throws KorFormatError.
bool readLibrary(const QByteArray& content, const QString& key, CLibZFL& fixture);

} // namespace zephora
