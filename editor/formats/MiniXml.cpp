/*
 * Parses by recursive descent over a zero-terminated text. A single position, at_, moves forward
 * as tokens are taken, and each read function returns false at the first thing it doesn't know,
 * which ends the whole parse. The functions below the parser look up attributes in the finished
 * tree and turn them into numbers and colours.
 */
#include "editor/formats/MiniXml.h"

#include "editor/support/WholeFile.h"
#include "support/AnsiText.h"

#include <cstring>

namespace zephora {
namespace {

// Far more than a catalogue needs; keeps a damaged file from overflowing the stack.
constexpr int kDeepestNesting = 256;

constexpr std::pair<const char*, ColorRef> kColorNames[] = {
    {"red", makeColorRef(255, 0, 0)},
    {"green", makeColorRef(0, 255, 0)},
    {"blue", makeColorRef(0, 0, 255)},
    {"white", kWhite},
    {"black", 0},
    {"yellow", makeColorRef(255, 255, 0)},
    {"cyan", makeColorRef(0, 255, 255)},
    {"magenta", makeColorRef(255, 0, 255)},
    {"gray", makeColorRef(127, 127, 127)},
    {"transparent", 0xFFFFFFFF},
};

QString decoded(const char* begin, const char* end)
{
    // The ampersand goes last, so that nothing is decoded twice.
    QByteArray text(begin, int(end - begin));
    // For example "&amp;lt;" becomes "&lt;" and stays so; with the ampersand first it would end as
    // "<".
    text.replace("&lt;", "<").replace("&gt;", ">").replace("&apos;", "'").replace("&quot;", "\"").replace("&amp;", "&");
    return fromAnsi(text);
}

class Parser
{
public:
    explicit Parser(const char* text) : at_(text) {}

    bool readDocument(MiniXmlNode& root)
    {
        skipBlanks();
        if (!readElement(root, 0)) return false;
        skipBlanks();
        return *at_ == '\0';
    }

private:
    bool readElement(MiniXmlNode& node, int depth)
    {
        // The root has depth 0, so an element at depth 256 is still read and one at 257 refused. A
        // declaration or comment fails in readName(), as '?' and '!' can't be in a name.
        if (depth > kDeepestNesting || !take("<") || !readName(node.name)) return false;
        // At the end of the text neither token fits and readAttribute() finds no name, so the loop
        // can't run on.
        while (!take(">")) {
            if (take("/>")) return true;
            if (!readAttribute(node.attributes.emplace_back())) return false;
        }
        return readContent(node, depth);
    }

    bool readAttribute(MiniXmlAttribute& attribute)
    {
        if (!readName(attribute.name) || !take("=")) return false;
        skipBlanks();
        const char quote = *at_;
        // At the end of the text the quote is the zero byte, and strchr isn't called beyond it.
        // The value may hold the other kind of quote.
        const char* const end = quote == '"' || quote == '\'' ? std::strchr(at_ + 1, quote) : nullptr;
        if (!end) return false;
        attribute.value = decoded(at_ + 1, end);
        at_ = end + 1;
        skipBlanks();
        return true;
    }

    bool readContent(MiniXmlNode& node, int depth)
    {
        const char* const start = at_;
        while (const char* const tag = std::strchr(at_, '<')) {
            at_ = tag;
            // Has to be tested before a child is read, because both begin with '<'.
            if (take("</")) {
                // Up to here start still marks the end of the start tag, so the text keeps its
                // blanks.
                if (node.children.empty()) node.text = decoded(start, tag);
                QString closing;
                return readName(closing) && closing.compare(node.name, Qt::CaseInsensitive) == 0 && take(">");
            }
            // The reference to the new child stays valid, since the recursion adds only to the
            // child's own vectors.
            if (!readElement(node.children.emplace_back(), depth + 1)) return false;
        }
        return false;
    }

    // Also skips the blanks after the name.
    bool readName(QString& name)
    {
        const size_t length = std::strspn(at_, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_:.&;");
        name = QString::fromLatin1(at_, int(length));
        at_ += length;
        skipBlanks();
        return length > 0;
    }

    // Moves on only if the token fits, so callers can try one token after another. The comparison
    // stops at the zero byte.
    bool take(const char* token)
    {
        const size_t length = std::strlen(token);
        if (std::strncmp(at_, token, length) != 0) return false;
        at_ += length;
        return true;
    }

    void skipBlanks() { at_ += std::strspn(at_, " \t\n\r"); }

    const char* at_;
};

std::optional<ColorRef> parseColor(const QString& text)
{
    if (!text.startsWith('#')) {
        for (const auto& [name, color] : kColorNames)
            if (text.compare(name, Qt::CaseInsensitive) == 0) return color;
        return {};
    }
    QRgb rgb = 0;
    for (const QChar c : text.mid(1)) {
        // Small letters aren't found, so "#ff0000" is refused.
        const int digit = QStringLiteral("0123456789ABCDEF").indexOf(c);
        if (digit < 0) return {};
        // Each digit moves the earlier ones up by four bits: "#FF8000" ends as 0xFF8000.
        rgb = rgb << 4 | digit;
    }
    return colorRefFromRgb(rgb);
}

} // namespace

std::optional<QString> MiniXmlNode::attribute(const QString& attributeName) const
{
    // An absent attribute gives nothing, while an empty one gives an empty text.
    for (const MiniXmlAttribute& candidate : attributes)
        if (candidate.name.compare(attributeName, Qt::CaseInsensitive) == 0) return candidate.value;
    return {};
}

std::optional<MiniXmlNode> miniXmlParse(const QByteArray& text)
{
    MiniXmlNode root;
    if (!Parser(text.constData()).readDocument(root)) return {};
    return root;
}

std::optional<MiniXmlNode> miniXmlLoadFile(const QString& path)
{
    // An unreadable file counts as an empty text, which is refused for lack of a root element.
    return miniXmlParse(readFileContent(path).value_or(QByteArray()));
}

int miniXmlGetIndex(const MiniXmlNode& node)
{
    return leadingInteger(node.attribute("Index").value_or(QString()));
}

bool miniXmlGetRgb(const MiniXmlNode& node, ColorRef& color)
{
    const std::optional<ColorRef> parsed = parseColor(node.attribute("RGB").value_or(QString()));
    if (parsed) color = *parsed;
    return parsed.has_value();
}

} // namespace zephora
