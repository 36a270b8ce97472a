// Turns a fixture type into the elements of a library document.
#pragma once

namespace zephora {

class CKorFile;
class CLibZFL;

// Appends ZFLLIBRARY below the cursor.
void writeLibrary(CKorFile& file, const CLibZFL& fixture);

} // namespace zephora
