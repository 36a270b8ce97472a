/*
 * Reads the kind and the channel count of a text library line by line. readZflSummary feeds the
 * unscrambled lines to parseLine and stops at the first one that fails, which leaves in the
 * summary what was read before. The stream operators must name the same fields in the same order.
 */
#include "editor/formats/text/CLibZFL2002Fast.h"

#include "editor/formats/text/Lines2002.h"
#include "editor/support/WholeFile.h"
#include "support/AnsiText.h"

#include <QDataStream>

namespace zephora {

bool CLibZFL2002Fast::parseLine(const QString& line)
{
    const std::optional<Line2002> parts = splitLine2002(line, version);
    if (!parts) return false;
    // A kind that isKind2002 doesn't accept is skipped without an error, so the earlier one stays.
    if (parts->key == "ZFLTYPE" && isKind2002(parts->value)) kind = parts->value;
    if (parts->key == "ZFLNBCHANNEL") channelCount = leadingInteger(parts->value);
    return true;
}

bool readZflSummary(const QString& path, CLibZFL2002Fast& summary)
{
    const std::optional<QByteArray> content = readFileContent(path);
    if (!content) return false;
    for (const QString& line : unscrambleLines2002(*content))
        if (!summary.parseLine(line)) return false;
    return true;
}

QDataStream& operator<<(QDataStream& stream, const CLibZFL2002Fast& summary)
{
    return stream << summary.version << summary.kind << summary.reserved << summary.channelCount;
}

QDataStream& operator>>(QDataStream& stream, CLibZFL2002Fast& summary)
{
    return stream >> summary.version >> summary.kind >> summary.reserved >> summary.channelCount;
}

} // namespace zephora
