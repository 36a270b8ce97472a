/*
 * Adds lookup by index and typed attribute reading to the plain node wrapper. The getters write
 * `value` only on success, so a caller can set a default beforehand.
 */
#include "editor/formats/xml/CKorXmlTree.h"

#include "support/AnsiText.h"

namespace zephora {

CKorXmlTree CKorXmlTree::findChild(const char* name, int index) const
{
    CXmlNodeWrapper child = selectFirst(name);
    // Both -1 and 0 skip the loop and give the first match; 2 steps on twice, or stops early at an
    // invalid node.
    for (; index > 0 && child.isValid(); --index)
        child = child.selectNext(name);
    return child;
}

bool CKorXmlTree::getAttribute(const char* name, QString& value) const
{
    const char* const text = attributeValue(name);
    if (!text) return false;
    value = QString::fromUtf8(text);
    // Some libraries spell the micro sign in UTF-8.
    if (value.contains(QLatin1String("\xC2\xB5"))) value.remove(QChar(0xC2));
    return true;
}

bool CKorXmlTree::getAttribute(const char* name, int& value) const
{
    const char* const text = attributeValue(name);
    if (text) value = leadingBits(text);
    return text;
}

bool CKorXmlTree::getAttribute(const char* name, bool& value) const
{
    const char* const text = attributeValue(name);
    // An absent attribute gives a null text, which qstricmp accepts and finds unequal to both
    // words.
    const bool isTrue = qstricmp(text, "True") == 0;
    if (!isTrue && qstricmp(text, "False") != 0) return false;
    value = isTrue;
    return true;
}

} // namespace zephora
