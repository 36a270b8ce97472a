// The text of an XML element with many children of one kind, which are read apart from the rest: several at a time, and
// damage in one spares the others. Nearly all of a large show are steps, and the values of fixtures in them.
#pragma once

#include <QByteArray>

#include <string_view>
#include <vector>

struct SplitText
{
    // Tags are found by searching the text, which is wrong inside comments, CDATA sections and processing instructions.
    // A document that has any goes through the XML parser first, and only its elements are kept.
    static QByteArray withoutMarkup(const QByteArray& document);

    // The names of both elements. The text must outlive the children.
    SplitText(std::string_view text, std::string_view parent, std::string_view child);

    QByteArray rest;
    std::vector<std::string_view> children;
};
