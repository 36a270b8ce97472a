// One channel of a text library, and its line: the name, then "[name,level,start,end,flags,icon,function]" per preset.
#pragma once

#include <QString>
#include <QVector>

namespace zephora {

struct zflPreset2002
{
    int level = -1; // the default DMX value
    int dmxStart = -1;
    int dmxEnd = -1;
    QString name;
    QString flags; // "A": the channel's default preset; "B": shown with a level
    QString icon;
    QString function;
};

struct zflChannel2002
{
    static constexpr int kMaxPresets = 257;

    QString name;
    QVector<zflPreset2002> presets;
};

// The format has no escapes: square brackets become round ones, and the commas of presets blanks.
QString channelText2002(QString text);
QString presetText2002(const QString& text);

QString formatChannel2002(const zflChannel2002& channel);
// Presets beyond kMaxPresets are ignored.
zflChannel2002 parseChannel2002(const QString& text);

} // namespace zephora
