#include "editor/formats/xml/CXmlDocumentWrapper.h"

#include "editor/support/AnsiText.h"

#include <libxml/parser.h>

namespace zephora {

CXmlDocumentWrapper::CXmlDocumentWrapper() : document_(xmlNewDoc(nullptr), xmlFreeDoc) {}

bool CXmlDocumentWrapper::loadText(const QByteArray& text)
{
    constexpr int kOptions =
        XML_PARSE_NONET | XML_PARSE_IGNORE_ENC | XML_PARSE_NOERROR | XML_PARSE_NOWARNING | XML_PARSE_COMPACT;
    const QByteArray utf8 = fromAnsi(text.left(int(qstrlen(text.constData())))).toUtf8();
    xmlDoc* const parsed = xmlReadMemory(utf8.constData(), utf8.size(), nullptr, nullptr, kOptions);
    document_.reset(parsed ? parsed : xmlNewDoc(nullptr));
    return parsed;
}

CXmlNodeWrapper CXmlDocumentWrapper::rootElement() const
{
    return CXmlNodeWrapper(xmlDocGetRootElement(document_.get()));
}

} // namespace zephora
