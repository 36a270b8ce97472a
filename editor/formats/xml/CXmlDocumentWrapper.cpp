/*
 * Parses library text with libxml2 and hooks into the end of each element, so that chosen elements
 * can be read and emptied while parsing goes on.
 */
#include "editor/formats/xml/CXmlDocumentWrapper.h"

#include "support/AnsiText.h"

#include <libxml/SAX2.h>
#include <libxml/parser.h>

#include <utility>

namespace zephora {
namespace {

void onElementEnd(void* context, const xmlChar* name, const xmlChar* prefix, const xmlChar* uri)
{
    const auto* const parser = static_cast<xmlParserCtxt*>(context);
    const auto* const early = static_cast<const EarlyReader*>(parser->_private);
    // Taken before the default handler runs, because that handler makes the parent the current
    // node.
    xmlNode* const element = parser->node;
    xmlSAX2EndElementNs(context, name, prefix, uri);
    // A reader without a name matches nothing, since qstrcmp finds a null string unequal to any
    // text.
    if (!early || !element || qstrcmp(reinterpret_cast<const char*>(element->name), early->elementName) != 0) return;
    early->read(CXmlNodeWrapper(element));
    // The element itself stays in the tree with its attributes. Both child pointers must be
    // cleared, or they would point to freed nodes.
    xmlFreeNodeList(std::exchange(element->children, nullptr));
    element->last = nullptr;
}

} // namespace

CXmlDocumentWrapper::CXmlDocumentWrapper() : document_(xmlNewDoc(nullptr), xmlFreeDoc) {}

bool CXmlDocumentWrapper::loadText(const QByteArray& text, const EarlyReader& early)
{
    // The text is converted to UTF-8 before parsing, so an encoding named in its declaration must
    // be ignored.
    constexpr int kOptions =
        XML_PARSE_NONET | XML_PARSE_IGNORE_ENC | XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_COMPACT;
    // A large fixture has more than the 10 MB that are read otherwise. Entities could grow beyond all limits then.
    const int sizeOption = text.contains("<!ENTITY") ? 0 : XML_PARSE_HUGE;
    const QByteArray utf8 = fromAnsi(text.left(int(qstrlen(text.constData())))).toUtf8();
    const std::unique_ptr<xmlParserCtxt, void (*)(xmlParserCtxt*)> parser(xmlNewParserCtxt(), xmlFreeParserCtxt);
    if (!parser) throw std::bad_alloc();
    parser->sax->endElementNs = onElementEnd;
    parser->_private = const_cast<EarlyReader*>(&early);
    xmlDoc* const parsed =
        xmlCtxtReadMemory(parser.get(), utf8.constData(), utf8.size(), nullptr, nullptr, kOptions | sizeOption);
    // A failed parse still leaves a document, so rootElement can be called and wraps a null node.
    document_.reset(parsed ? parsed : xmlNewDoc(nullptr));
    return parsed;
}

CXmlNodeWrapper CXmlDocumentWrapper::rootElement() const
{
    return CXmlNodeWrapper(xmlDocGetRootElement(document_.get()));
}

} // namespace zephora
