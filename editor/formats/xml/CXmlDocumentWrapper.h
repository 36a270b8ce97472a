// An XML document, held by libxml2, which keeps attributes in the order they were set. Owns all its nodes.
#pragma once

#include "editor/formats/xml/CXmlNodeWrapper.h"

#include <memory>

struct _xmlDoc;

namespace zephora {

class CXmlDocumentWrapper
{
public:
    // An empty document.
    CXmlDocumentWrapper();

    bool isValid() const { return bool(document_); }

    // Replaces the content with a Windows-1252 text, which ends at its first zero byte. If it isn't well-formed, the
    // document is left empty. Nothing outside the text is ever loaded.
    bool loadText(const QByteArray& text);

    CXmlNodeWrapper rootElement() const;

private:
    std::unique_ptr<_xmlDoc, void (*)(_xmlDoc*)> document_;
};

} // namespace zephora
