/*
 * Reads and edits single nodes of a libxml2 tree and turns elements into text. Lookups among
 * children and attributes follow the `next` links and start only from an element, so a wrapper
 * that is empty or holds text finds none. Writing goes through element(), which throws before
 * anything is changed. Text is UTF-8 inside the tree and becomes single-byte only in xmlText, so
 * replaceByText stores UTF-8 that a later xmlText of an ancestor converts with the rest.
 */
#include "editor/formats/xml/CXmlNodeWrapper.h"

#include <QVector>

#include <libxml/parserInternals.h>
#include <libxml/tree.h>

#include <algorithm>
#include <charconv>
#include <cstring>

namespace zephora {
namespace {

const xmlChar* toXml(const char* text)
{
    return reinterpret_cast<const xmlChar*>(text);
}

const char* fromXml(const xmlChar* text)
{
    return reinterpret_cast<const char*>(text);
}

bool isElement(const xmlNode* node)
{
    return node && node->type == XML_ELEMENT_NODE;
}

xmlNode* firstChild(const xmlNode* node)
{
    return isElement(node) ? node->children : nullptr;
}

// The type has to be checked first: the libxml2 structures for attributes and documents share only
// their leading fields with xmlNode, and `properties` is not among these.
xmlAttr* firstAttribute(const xmlNode* node)
{
    return isElement(node) ? node->properties : nullptr;
}

// Children and attributes are linked lists.
template <typename Item>
int countFrom(const Item* item)
{
    int count = 0;
    for (; item; item = item->next)
        ++count;
    return count;
}

template <typename Item>
Item* itemAt(Item* item, int index)
{
    if (index < 0) return nullptr;
    for (; item && index > 0; --index)
        item = item->next;
    return item;
}

// The type is compared before the name, since a libxml2 text node bears the name "text" and must
// not pass for an element called that.
template <typename Item>
Item* findNamed(Item* item, xmlElementType type, const char* name)
{
    while (item && (item->type != type || std::strcmp(fromXml(item->name), name) != 0))
        item = item->next;
    return item;
}

// Entities of a document's own are not expanded: the value ends before the first of them.
const char* valueOf(const xmlAttr& attribute)
{
    const xmlNode* const text = attribute.children;
    return text && text->type == XML_TEXT_NODE && text->content ? fromXml(text->content) : "";
}

// Called with UTF-16 units, so the surrogates 0xD800 to 0xDFFF have to pass, or characters beyond
// 0xFFFF would be lost.
bool isAllowedInXml(uint code)
{
    return code >= ' ' ? code != 0xFFFE && code != 0xFFFF : code == '\t' || code == '\n' || code == '\r';
}

// The bytes 0x80 to 0x9F mean different things in Latin-1 and Windows-1252, so they are never written.
QByteArray toSingleByte(const QByteArray& utf8)
{
    if (std::all_of(utf8.begin(), utf8.end(), [](char byte) { return quint8(byte) < 0x80; })) return utf8;
    QByteArray text;
    text.reserve(utf8.size());
    // toUcs4 joins surrogate pairs, so that such a character gives one reference, not two. 0xE9
    // becomes a single byte, 0x20AC becomes "&#8364;".
    for (const uint code : QString::fromUtf8(utf8).toUcs4()) {
        if (code < 0x80 || (code >= 0xA0 && code <= 0xFF))
            text += char(code);
        else
            text += "&#" + QByteArray::number(code) + ';';
    }
    return text;
}

QByteArray serialize(xmlNode* node)
{
    QByteArray utf8;
    const auto append = [](void* target, const char* bytes, int length) {
        static_cast<QByteArray*>(target)->append(bytes, length);
        return length;
    };
    xmlOutputBuffer* const output = xmlOutputBufferCreateIO(append, nullptr, &utf8, nullptr);
    // Level and format are 0, so no indentation is added. It would come back as text nodes, which
    // childCount counts.
    xmlNodeDumpOutput(output, node->doc, node, 0, 0, "UTF-8");
    // Closing flushes what is still buffered, so `utf8` is complete only after this.
    if (xmlOutputBufferClose(output) < 0) throw XmlError("cannot serialize the document");
    return utf8;
}

} // namespace

QString CXmlNodeWrapper::nodeName() const
{
    return isElement(node_) ? QString::fromUtf8(fromXml(node_->name)) : QString();
}

QByteArray CXmlNodeWrapper::xmlText() const
{
    return node_ ? toSingleByte(serialize(node_)) : QByteArray();
}

void CXmlNodeWrapper::replaceByText()
{
    // The replacement is ready before the tree is touched, so a throw leaves the element in place.
    // A second call throws, because the node is text by then.
    const QByteArray utf8 = serialize(element());
    xmlNode* const text = xmlNewDocTextLen(node_->doc, toXml(utf8.constData()), utf8.size());
    if (!text) throw std::bad_alloc();
    text->name = xmlStringTextNoenc; // written as it is, without escaping
    // xmlReplaceNode unlinks the old element and returns it; freeing it takes its whole subtree
    // along. node_ has to move to the text, or it would point to freed memory.
    xmlFreeNode(xmlReplaceNode(node_, text));
    node_ = text;
}

CXmlNodeWrapper CXmlNodeWrapper::parentNode() const
{
    // The parent of the root is the document node, which is no element, so the root reads as
    // having no parent.
    return CXmlNodeWrapper(node_ && isElement(node_->parent) ? node_->parent : nullptr);
}

int CXmlNodeWrapper::childCount() const
{
    return countFrom(firstChild(node_));
}

CXmlNodeWrapper CXmlNodeWrapper::childAt(int index) const
{
    return CXmlNodeWrapper(itemAt(firstChild(node_), index));
}

CXmlNodeWrapper CXmlNodeWrapper::selectFirst(const char* name) const
{
    return CXmlNodeWrapper(findNamed(firstChild(node_), XML_ELEMENT_NODE, name));
}

CXmlNodeWrapper CXmlNodeWrapper::selectNext(const char* name) const
{
    return CXmlNodeWrapper(findNamed(node_ ? node_->next : nullptr, XML_ELEMENT_NODE, name));
}

CXmlNodeWrapper CXmlNodeWrapper::insertElement(int index, const char* name)
{
    // element() comes first, so nothing is allocated for a wrapper that can't be written to. With
    // three children, index 1 inserts before the second; 3 or -1 finds no child and appends.
    xmlNode* const added = xmlNewDocNode(element()->doc, nullptr, toXml(name), nullptr);
    if (!added) throw std::bad_alloc();
    xmlNode* const following = childAt(index).node_;
    return CXmlNodeWrapper(following ? xmlAddPrevSibling(following, added) : xmlAddChild(node_, added));
}

int CXmlNodeWrapper::attributeCount() const
{
    return countFrom(firstAttribute(node_));
}

QString CXmlNodeWrapper::attributeNameAt(int index) const
{
    const xmlAttr* const attribute = itemAt(firstAttribute(node_), index);
    return attribute ? QString::fromUtf8(fromXml(attribute->name)) : QString();
}

QString CXmlNodeWrapper::attributeValueAt(int index) const
{
    const xmlAttr* const attribute = itemAt(firstAttribute(node_), index);
    return attribute ? QString::fromUtf8(valueOf(*attribute)) : QString();
}

const char* CXmlNodeWrapper::attributeValue(const char* name) const
{
    const xmlAttr* const attribute = findNamed(firstAttribute(node_), XML_ATTRIBUTE_NODE, name);
    return attribute ? valueOf(*attribute) : nullptr;
}

void CXmlNodeWrapper::setAttribute(const char* name, const QString& text)
{
    QString allowed = text;
    const auto isRefused = [](QChar c) { return !isAllowedInXml(c.unicode()); };
    if (std::any_of(text.begin(), text.end(), isRefused))
        allowed.truncate(int(std::remove_if(allowed.begin(), allowed.end(), isRefused) - allowed.begin()));
    setAttribute(name, allowed.toUtf8().constData());
}

void CXmlNodeWrapper::setAttribute(const char* name, const char* utf8)
{
    if (!xmlSetProp(element(), toXml(name), toXml(utf8))) throw std::bad_alloc();
}

void CXmlNodeWrapper::setAttribute(const char* name, bool value)
{
    // A string literal prefers the const char* overload to the bool one, so this doesn't call
    // itself.
    setAttribute(name, value ? "True" : "False");
}

void CXmlNodeWrapper::setAttribute(const char* name, int value)
{
    // Room for the longest int, 11 characters, and a terminating zero. to_chars writes no such
    // zero, so the last byte is held back from it and stays 0.
    char digits[sizeof "-2147483648"] = {};
    std::to_chars(digits, digits + sizeof digits - 1, value);
    setAttribute(name, digits);
}

void CXmlNodeWrapper::setAttribute(const char* name, float value)
{
    setAttribute(name, QByteArray::number(value, 'f', 6).constData());
}

xmlNode* CXmlNodeWrapper::element() const
{
    if (!isElement(node_)) throw XmlError("no element to write to");
    return node_;
}

} // namespace zephora
