// An element of a library document, with the value forms that such documents use.
#pragma once

#include "editor/formats/xml/CXmlNodeWrapper.h"

namespace zephora {

class CKorXmlTree : public CXmlNodeWrapper
{
public:
    CKorXmlTree(CXmlNodeWrapper node = CXmlNodeWrapper()) : CXmlNodeWrapper(node) {}

    // The child element at `index` among those of a name; -1 is the first, too. Empty if there is none.
    CKorXmlTree findChild(const char* name, int index = -1) const;
    CKorXmlTree addChild(const char* name) { return appendElement(name); }

    // These return false and leave `value` alone if the attribute is absent.
    bool getAttribute(const char* name, QString& value) const;
    bool getAttribute(const char* name, int& value) const; // the leading decimal number
    // "True" or "False" in any letter case; any other text counts as absent.
    bool getAttribute(const char* name, bool& value) const;
};

} // namespace zephora
