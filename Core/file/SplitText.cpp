#include "Core/file/SplitText.h"

#include <algorithm>
#include <string>

namespace {

// The text's end when there is no more. Nothing else can look like the start of an element: in names and texts, XML
// writes "<" in another way.
size_t findElement(std::string_view text, const std::string& tag, size_t from)
{
    constexpr std::string_view kBehindName = " \t\r\n/>";
    size_t found = text.find(tag, from);
    while (found != std::string_view::npos &&
           kBehindName.find(text.substr(found + tag.size(), 1)) == std::string_view::npos)
        found = text.find(tag, found + 1);
    return std::min(found, text.size());
}

} // namespace

SplitText::SplitText(std::string_view text, std::string_view parent, std::string_view child)
{
    const std::string tag = '<' + std::string(child);
    const size_t end = std::min(text.rfind("</" + std::string(parent) + '>'), text.size());
    size_t start = std::min(findElement(text, tag, 0), end);
    rest = QByteArray(text.data(), static_cast<int>(start)) +
           QByteArray(text.data() + end, static_cast<int>(text.size() - end));
    while (start < end) {
        const size_t next = std::min(findElement(text, tag, start + 1), end);
        children.push_back(text.substr(start, next - start));
        start = next;
    }
}
