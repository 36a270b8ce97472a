/*
 * Builds or opens a library container and moves a cursor through its tree. Opening unscrambles the
 * bytes, parses them and then checks the name of the root; saving writes out the tree and applies
 * the key stream to that text.
 */
#include "editor/formats/xml/CKorFile.h"

#include "support/ARACrypt.h"
#include "support/library/LibraryXml.h"

namespace zephora {
namespace {

constexpr char kRootName[] = "KWMFILE";
constexpr int kVersion = 2;

} // namespace

CKorFile::CKorFile(const QString& kind)
{
    document_.loadText('<' + QByteArray(kRootName) + "/>");
    current_ = document_.rootElement();
    current_.setAttribute("TYPE", kind);
    current_.setAttribute("VERSION", kVersion);
}

CKorFile::CKorFile(const QByteArray& content, const QString& key, const char* earlyName,
                   const std::function<void(CKorFile&)>& visit)
{
    const QByteArray text = unscrambleLibrary(content, key);
    if (text.isEmpty()) throw KorFormatError("not a library container");
    // The parser calls this in the middle of loading, so the cursor is moved to the root only
    // after loadText returns.
    const auto read = [&](CXmlNodeWrapper element) {
        current_ = element;
        visit(*this);
    };
    document_.loadText(text, {earlyName, read});
    current_ = document_.rootElement();
    // Checked after parsing, so `visit` may already have run when this throws.
    if (current_.nodeName() != kRootName) throw KorFormatError("not a library container");
}

QByteArray CKorFile::save(const QString& key) const
{
    QByteArray content = document_.rootElement().xmlText();
    ARACrypt().ApplyKeyStream(key, content);
    return content;
}

bool CKorFile::goTo(const char* name, int index)
{
    // The step up reports true without a check, so callers must balance it with an earlier step
    // down.
    if (qstrcmp(name, "..") == 0) {
        current_ = current_.parentNode();
        return true;
    }
    const CKorXmlTree child = current_.findChild(name, index);
    if (child.isValid()) current_ = child;
    return child.isValid();
}

} // namespace zephora
