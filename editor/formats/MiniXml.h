// A reader for the small subset of XML in which the colour-filter catalogue is written: elements, attributes, text and
// the five standard entities. Declarations, comments and CDATA are refused; end tags may differ in letter case.
#pragma once

#include "editor/support/ColorRef.h"

#include <QString>

#include <optional>
#include <vector>

namespace zephora {

struct MiniXmlAttribute
{
    QString name;
    QString value;
};

struct MiniXmlNode
{
    // The value of the first attribute of a name, in any letter case.
    std::optional<QString> attribute(const QString& attributeName) const;

    QString name;
    QString text; // only of an element without children
    std::vector<MiniXmlAttribute> attributes;
    std::vector<MiniXmlNode> children;
};

// The root element; nothing if the text is refused. It is Windows-1252 and ends at its first zero byte.
std::optional<MiniXmlNode> miniXmlParse(const QByteArray& text);
std::optional<MiniXmlNode> miniXmlLoadFile(const QString& path);

// The number in the "Index" attribute; 0 if it is absent.
int miniXmlGetIndex(const MiniXmlNode& node);
// Reads the "RGB" attribute: "#RRGGBB" in capitals, or one of ten colour names. Otherwise `color` is left alone.
bool miniXmlGetRgb(const MiniXmlNode& node, ColorRef& color);

} // namespace zephora
