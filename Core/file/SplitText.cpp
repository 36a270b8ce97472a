#include "Core/file/SplitText.h"

#include <QXmlStreamReader>

#include <algorithm>
#include <string>

namespace {

constexpr size_t kNone = std::string_view::npos;

// Whether the name of a tag ends at the position.
bool endsName(std::string_view text, size_t position)
{
    return std::string_view(" \t\r\n/>").find(text.substr(position, 1)) != kNone;
}

// Both return the text's end when there is no such tag.
size_t findTag(std::string_view text, const std::string& tag, size_t from)
{
    size_t found = text.find(tag, from);
    while (found != kNone && !endsName(text, found + tag.size()))
        found = text.find(tag, found + 1);
    return std::min(found, text.size());
}

size_t findLastTag(std::string_view text, const std::string& tag)
{
    size_t found = text.rfind(tag);
    while (found != kNone && !endsName(text, found + tag.size()))
        found = found == 0 ? kNone : text.rfind(tag, found - 1);
    return std::min(found, text.size());
}

// Whether "<" followed by the mark stands anywhere behind the start. The marks are rare, so they are searched first.
bool hasMarkup(const QByteArray& text, char mark)
{
    for (int found = text.indexOf(mark, 2); found >= 0; found = text.indexOf(mark, found + 1))
        if (text.at(found - 1) == '<') return true;
    return false;
}

} // namespace

QByteArray SplitText::withoutMarkup(const QByteArray& document)
{
    if (!document.startsWith("<!") && !hasMarkup(document, '!') && !hasMarkup(document, '?')) return document;

    QXmlStreamReader in(QString::fromUtf8(document));
    QString text;
    QXmlStreamWriter out(&text);
    while (!in.atEnd()) {
        in.readNext();
        if (in.isStartElement() || in.isEndElement()) out.writeCurrentToken(in);
    }
    return in.hasError() ? document : text.toUtf8();
}

SplitText::SplitText(std::string_view text, std::string_view parent, std::string_view child)
{
    const std::string tag = '<' + std::string(child);
    const size_t end = findLastTag(text, "</" + std::string(parent));
    size_t start = std::min(findTag(text, tag, 0), end);
    rest = QByteArray(text.data(), static_cast<int>(start)) +
           QByteArray(text.data() + end, static_cast<int>(text.size() - end));
    while (start < end) {
        const size_t next = std::min(findTag(text, tag, start + 1), end);
        children.push_back(text.substr(start, next - start));
        start = next;
    }
}
