// An XML document, held by libxml2, which keeps attributes in the order they were set. Owns all its nodes.
#pragma once

#include "editor/formats/xml/CXmlNodeWrapper.h"

#include <functional>
#include <memory>

struct _xmlDoc;

namespace zephora {

// Reads the elements of one name as soon as the parser has finished each. Their children are freed afterwards, so that
// a large document is never in memory as a whole.
struct EarlyReader
{
    const char* elementName = nullptr;
    std::function<void(CXmlNodeWrapper)> read;
};

class CXmlDocumentWrapper
{
public:
    // An empty document.
    CXmlDocumentWrapper();

    bool isValid() const { return bool(document_); }

    // Replaces the content with a Windows-1252 text, which ends at its first zero byte. If it isn't well-formed, the
    // document is left empty. Nothing outside the text is ever loaded.
    bool loadText(const QByteArray& text, const EarlyReader& early = {});

    CXmlNodeWrapper rootElement() const;

private:
    std::unique_ptr<_xmlDoc, void (*)(_xmlDoc*)> document_;
};

} // namespace zephora
