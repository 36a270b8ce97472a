// The lines of a text library: "KEY=value", each scrambled with a key made from its number and the number of lines.
#pragma once

#include <QStringList>

#include <optional>

namespace zephora {

struct Line2002
{
    QString key;
    QString value;
};

// The plain lines of a file, without their line ends.
QStringList unscrambleLines2002(const QByteArray& content);
// The content of a file with these lines, each ended by a line feed; nothing if the code page lacks a letter of them.
std::optional<QByteArray> scrambleLines2002(const QStringList& lines);

// Splits a line at its first "=". A version line sets `version`. Returns nothing if there is no "=", or if the line
// follows a version that we can't read.
std::optional<Line2002> splitLine2002(const QString& line, int& version);

// Whether a text may stand in the ZFLTYPE line.
bool isKind2002(const QString& kind);

// Reads the number after "TAG=" in a text such as "X=1|Y=2". If the tag is absent, `value` is left alone.
bool readTaggedValue(const QString& text, const QString& tag, int& value);

} // namespace zephora
