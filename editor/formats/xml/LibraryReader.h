// Fills a fixture type from the elements of a library document.
#pragma once

namespace zephora {

class CKorFile;
class CLibZFL;

// Reads the ZFLLIBRARY below the cursor into a fresh fixture type and resolves its links. Returns false if that element
// or its properties are missing. Unknown elements and attributes, and the stored counts, are ignored.
bool readLibrary(CKorFile& file, CLibZFL& fixture);

} // namespace zephora
