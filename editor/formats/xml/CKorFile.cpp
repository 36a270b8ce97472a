#include "editor/formats/xml/CKorFile.h"

#include "support/ARACrypt.h"

namespace zephora {
namespace {

constexpr char kRootName[] = "KWMFILE";
constexpr int kVersion = 2;

// Spares a large file of another kind, such as a film, the work on all of it.
bool startsWithMarkup(const QByteArray& content, const QString& key)
{
    constexpr int kStart = 1000;
    QByteArray start = content.left(kStart);
    ARACrypt().ApplyKeyStream(key, start);
    return start.trimmed().startsWith('<');
}

} // namespace

CKorFile::CKorFile(const QString& kind)
{
    document_.loadText('<' + QByteArray(kRootName) + "/>");
    current_ = document_.rootElement();
    current_.setAttribute("TYPE", kind);
    current_.setAttribute("VERSION", kVersion);
}

CKorFile::CKorFile(QByteArray content, const QString& key, const char* earlyName,
                   const std::function<void(CKorFile&)>& visit)
{
    if (!startsWithMarkup(content, key)) throw KorFormatError("not a library container");
    ARACrypt().ApplyKeyStream(key, content);
    const auto read = [&](CXmlNodeWrapper element) {
        current_ = element;
        visit(*this);
    };
    document_.loadText(content, {earlyName, read});
    current_ = document_.rootElement();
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
    if (qstrcmp(name, "..") == 0) {
        current_ = current_.parentNode();
        return true;
    }
    const CKorXmlTree child = current_.findChild(name, index);
    if (child.isValid()) current_ = child;
    return child.isValid();
}

} // namespace zephora
