// One node of an XML document. A small value that only refers: it is valid as long as its CXmlDocumentWrapper keeps the
// document. An empty wrapper reads as 0, an empty text or another empty wrapper, and throws XmlError when written to.
#pragma once

#include <QString>

#include <stdexcept>

struct _xmlNode;

namespace zephora {

struct XmlError : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

class CXmlNodeWrapper
{
public:
    explicit CXmlNodeWrapper(_xmlNode* node = nullptr) : node_(node) {}

    bool isValid() const { return node_; }
    // Tells nodes apart.
    const void* identity() const { return node_; }
    // The name without namespace prefix.
    QString nodeName() const;
    // The node and everything below it as single-byte text: Latin-1, with references for all other characters.
    QByteArray xmlText() const;
    // For a finished element below the root: keeps only what xmlText needs, which takes a tenth of the memory. Other
    // wrappers of the element, and of the nodes below it, become invalid.
    void replaceByText();

    CXmlNodeWrapper parentNode() const;
    // These two count nodes of every kind, white space too.
    int childCount() const;
    CXmlNodeWrapper childAt(int index) const;
    // The first child element, and the next sibling element, of a name.
    CXmlNodeWrapper selectFirst(const char* name) const;
    CXmlNodeWrapper selectNext(const char* name) const;

    // Inserts a new element before the child at `index`, or appends it if there is no such child.
    CXmlNodeWrapper insertElement(int index, const char* name);
    CXmlNodeWrapper appendElement(const char* name) { return insertElement(-1, name); }

    int attributeCount() const;
    QString attributeNameAt(int index) const;
    QString attributeValueAt(int index) const;
    // The value in UTF-8, valid until the attribute changes; null if there is no such attribute.
    const char* attributeValue(const char* name) const;

    // An attribute that exists keeps its place. Characters that XML can't hold are dropped.
    void setAttribute(const char* name, const QString& text);
    void setAttribute(const char* name, const char* utf8);
    void setAttribute(const char* name, bool value); // "True" or "False"
    void setAttribute(const char* name, int value);
    void setAttribute(const char* name, float value); // six decimals

private:
    _xmlNode* element() const;

    _xmlNode* node_;
};

} // namespace zephora
