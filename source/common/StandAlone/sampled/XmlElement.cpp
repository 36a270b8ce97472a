/*
 * Builds an XML tree through libxml2 and turns it into text. The document owns all nodes and an
 * element is only a pointer to one, so elements must not be used after their document is gone.
 */
#include "StandAlone/sampled/XmlElement.h"

#include <libxml/tree.h>

#include <algorithm>

namespace {

const xmlChar* xmlText(const char* text)
{
    return reinterpret_cast<const xmlChar*>(text);
}

// XML has no way to write most control characters, and libxml2 would let them through.
std::string withoutControls(std::string text)
{
    // The parameter is unsigned because the bytes of UTF-8 letters from 0x80 up could be negative
    // as char and would pass for controls.
    const auto isControl = [](unsigned char c) { return c < ' ' && c != '\t' && c != '\n' && c != '\r'; };
    std::replace_if(text.begin(), text.end(), isControl, ' ');
    return text;
}

} // namespace

XmlElement XmlElement::addChild(const char* name, const std::string& text)
{
    // xmlNewTextChild escapes characters such as "&" in the text, which xmlNewChild would not.
    // Null makes an element without a text node.
    return XmlElement(xmlNewTextChild(node, nullptr, xmlText(name), text.empty() ? nullptr : xmlText(text.c_str())));
}

XmlElement XmlElement::setAttribute(const char* name, const std::string& value)
{
    xmlNewProp(node, xmlText(name), xmlText(withoutControls(value).c_str()));
    return *this;
}

XmlDocument::XmlDocument(const char* rootName) : document(xmlNewDoc(xmlText("1.0")))
{
    xmlDocSetRootElement(document, xmlNewNode(nullptr, xmlText(rootName)));
}

XmlDocument::~XmlDocument()
{
    xmlFreeDoc(document);
}

XmlElement XmlDocument::root() const
{
    return XmlElement(xmlDocGetRootElement(document));
}

std::string XmlDocument::toUtf8() const
{
    xmlChar* bytes = nullptr;
    int size = 0;
    xmlDocDumpFormatMemoryEnc(document, &bytes, &size, "utf-8", 1);
    // The text is copied before libxml2's buffer is freed.
    std::string text(bytes, bytes + size);
    xmlFree(bytes);
    return text;
}
