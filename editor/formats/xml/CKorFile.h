// The container of library files: one XML text with the root element KWMFILE, scrambled as a whole. It turns the bytes
// of a file into a tree and back, and has a cursor for reading and writing the tree. Made for one read or one write.
#pragma once

#include "editor/formats/xml/CKorXmlTree.h"
#include "editor/formats/xml/CXmlDocumentWrapper.h"

namespace zephora {

// The content is no container: the key is wrong, or the file is damaged or of another kind.
struct KorFormatError : XmlError
{
    using XmlError::XmlError;
};

class CKorFile
{
public:
    // A new document of the given kind. The cursor starts on the root.
    explicit CKorFile(const QString& kind);
    // An existing one, of whatever kind and version. Throws KorFormatError. While it is parsed, `visit` is called with
    // the cursor on each element named `earlyName`; these have no children afterwards.
    CKorFile(const QByteArray& content, const QString& key, const char* earlyName = nullptr,
             const std::function<void(CKorFile&)>& visit = {});

    // The content of the file.
    QByteArray save(const QString& key) const;

    // The element under the cursor.
    CKorXmlTree& current() { return current_; }

    // Moves to a child, as CKorXmlTree::findChild finds it, or with ".." to the parent. If there is no such child the
    // cursor stays and the result is false.
    bool goTo(const char* name, int index = -1);

    // These call `visit` with the cursor on a child, and put the cursor back afterwards.

    template <typename Visit>
    bool inChild(const char* name, Visit visit)
    {
        if (!goTo(name)) return false;
        visit();
        return goTo("..");
    }

    template <typename Visit>
    void inEachChild(const char* name, Visit visit)
    {
        const CKorXmlTree parent = current_;
        for (current_ = parent.findChild(name); current_.isValid(); current_ = current_.selectNext(name))
            visit();
        current_ = parent;
    }

    template <typename Visit>
    void inNewChild(const char* name, Visit visit)
    {
        current_ = current_.addChild(name);
        visit();
        goTo("..");
    }

private:
    CXmlDocumentWrapper document_;
    CKorXmlTree current_;
};

} // namespace zephora
