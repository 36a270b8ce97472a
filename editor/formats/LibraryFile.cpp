/*
 * Finds out the format of a library by trying: the XML reader with one key, then with the other,
 * then the text reader. Each attempt resets the fixture type first, so nothing half read by a
 * failed one survives into the next. Writing knows only the XML format and the legacy key, which
 * reading tries first.
 */
#include "editor/formats/LibraryFile.h"

#include "editor/formats/TextLibraryFile.h"
#include "editor/formats/xml/CKorFile.h"
#include "editor/formats/xml/LibraryReader.h"
#include "editor/formats/xml/LibraryWriter.h"
#include "editor/model/CLibZFL.h"
#include "editor/support/WholeFile.h"
#include "support/ARACrypt.h"

namespace zephora {

bool loadZfl2File(CLibZFL& fixture, const QString& path, bool* converted)
{
    return readZfl2(fixture, readFileContent(path).value_or(QByteArray()), converted);
}

bool readZfl2(CLibZFL& fixture, const QByteArray& content, bool* converted)
{
    const bool isXml = readZfl2Tree(fixture, content, ARACrypt::legacyKey()) ||
                       readZfl2Tree(fixture, content, ARACrypt::showFileKey());
    const bool isText = !isXml && loadZfl2002(fixture, content);
    // Also set on failure, to false.
    if (converted) *converted = isText;
    return isXml || isText;
}

bool readZfl2Tree(CLibZFL& fixture, const QByteArray& content, const QString& key)
{
    fixture.resetProperties(true);
    try {
        return readLibrary(content, key, fixture);
    } catch (const KorFormatError&) {
        return false;
    }
}

bool saveZfl2File(CLibZFL& fixture, const QString& path)
{
    return replaceFileContent(path, writeZfl2(fixture));
}

QByteArray writeZfl2(CLibZFL& fixture)
{
    // Changes the caller's fixture too, which is why it isn't const here.
    fixture.setDefaultIcon();
    CKorFile file("ZFLLIBRARY2008");
    writeLibrary(file, fixture);
    return file.save(ARACrypt::legacyKey());
}

} // namespace zephora
