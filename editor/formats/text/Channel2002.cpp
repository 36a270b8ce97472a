/*
 * Converts a channel to its line and back by splitting at brackets and commas. Since nothing is
 * escaped, names and icons are cleaned when written. The function text may keep its commas,
 * because it is the last field and parsePreset joins the rest of the group again.
 */
#include "editor/formats/text/Channel2002.h"

#include "support/AnsiText.h"

#include <QStringList>

namespace zephora {
namespace {

zflPreset2002 parsePreset(const QString& group)
{
    enum Field { Name, Level, Start, End, Flags, Icon, Function };
    const QStringList fields = group.split(',');
    // Missing and empty numbers both give -1: in "Open,,0" the level and the end are -1 and the
    // start is 0.
    const auto number = [&fields](Field field) {
        return fields.value(field).isEmpty() ? -1 : leadingInteger(fields[field]);
    };
    return {number(Level),
            number(Start),
            number(End),
            fields[Name],
            fields.value(Flags),
            fields.value(Icon),
            fields.mid(Function).join(',')};
}

} // namespace

QString channelText2002(QString text)
{
    return text.replace('[', '(').replace(']', ')');
}

QString presetText2002(const QString& text)
{
    return channelText2002(text).replace(',', ' ');
}

QString formatChannel2002(const zflChannel2002& channel)
{
    QString text = channelText2002(channel.name);
    for (const zflPreset2002& preset : channel.presets) {
        const QStringList fields = {presetText2002(preset.name),
                                    QString::number(preset.level),
                                    QString::number(preset.dmxStart),
                                    QString::number(preset.dmxEnd),
                                    preset.flags,
                                    presetText2002(preset.icon),
                                    preset.function};
        text += '[' + fields.join(',') + ']';
    }
    return text;
}

zflChannel2002 parseChannel2002(const QString& text)
{
    int open = text.indexOf('[');
    // Without a bracket, open is -1, and left(-1) gives the whole text as the name.
    zflChannel2002 channel{text.left(open), {}};
    while (open >= 0 && channel.presets.size() < zflChannel2002::kMaxPresets) {
        const int close = text.indexOf(']', open + 1);
        if (close < 0) break;
        channel.presets += parsePreset(text.mid(open + 1, close - open - 1));
        // The next group has to follow at once, as its opening bracket is stepped over without
        // being looked at. After the last group no closing bracket is found, which ends the loop.
        open = close + 1;
    }
    return channel;
}

} // namespace zephora
