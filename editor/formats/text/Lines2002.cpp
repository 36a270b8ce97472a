/*
 * Turns the bytes of a text library into plain lines and back, and takes single lines apart. A
 * line's key depends on its position and on the total count, so both directions need the whole
 * list before they handle the first line. splitLine2002 must see the lines in file order, since
 * the version it stores decides whether later lines are accepted.
 */
#include "editor/formats/text/Lines2002.h"

#include "editor/support/ScrambledLines.h"
#include "support/AnsiText.h"

namespace zephora {
namespace {

// Of three lines, the keys are -3, -6 and -9.
qint64 lineKey(int lineCount, int lineIndex)
{
    return -qint64(lineCount) * (lineIndex + 1);
}

} // namespace

QStringList unscrambleLines2002(const QByteArray& content)
{
    QVector<QByteArray> stored = splitLines(content);
    QStringList lines;
    for (QByteArray& line : stored) {
        // Each pass adds one entry to `lines`, so its size is the index of the current line.
        unscrambleLine(lineKey(stored.size(), lines.size()), line);
        if (line.endsWith('\n')) line.chop(1);
        lines += fromAnsi(line);
    }
    return lines;
}

std::optional<QByteArray> scrambleLines2002(const QStringList& lines)
{
    QByteArray content;
    for (int i = 0; i < lines.size(); ++i) {
        std::optional<QByteArray> line = toAnsi(lines[i]);
        if (!line) return {};
        // A line end within a value would change the key of every line.
        line->replace("\r\n", " ").replace('\r', ' ').replace('\n', ' ').append('\n');
        scrambleLine(lineKey(lines.size(), i), *line);
        content += *line;
    }
    return content;
}

std::optional<Line2002> splitLine2002(const QString& line, int& version)
{
    constexpr int kNewestVersion = 19;
    const int equals = line.indexOf('=');
    if (equals < 0) return {};
    Line2002 parts{line.left(equals), line.mid(equals + 1)};
    // A version line is returned whatever its number; after a 20, the lines that follow are
    // refused.
    if (parts.key == QLatin1String("ZFLVERSION"))
        version = leadingInteger(parts.value);
    else if (version < 1 || version > kNewestVersion)
        return {};
    return parts;
}

bool isKind2002(const QString& kind)
{
    return kind == "SCAN" || kind == "LYRE" || kind == "PANEL" || kind == "OBJECT" || kind == "LASER";
}

bool readTaggedValue(const QString& text, const QString& tag, int& value)
{
    const int start = text.indexOf(tag + '=');
    if (start >= 0) value = leadingInteger(text.mid(start + tag.size() + 1));
    return start >= 0;
}

} // namespace zephora
