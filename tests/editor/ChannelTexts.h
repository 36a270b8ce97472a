// Modes and channels as short texts, to compare them in one line.
#pragma once

#include "editor/model/CZFLMode.h"

#include <QStringList>

#include <string>

namespace zephora {

// Joins one text per element with single spaces. Elements are dereferenced before describe sees
// them, so the list must hold pointers, none of them null. An empty list gives an empty string.
template <typename List, typename Describe>
std::string describeEach(const List& list, Describe describe)
{
    QStringList texts;
    for (const auto& item : list)
        texts += describe(*item);
    return texts.join(' ').toStdString();
}

// "Pan Tilt Dimmer"
inline std::string names(const CZFLMode& mode)
{
    return describeEach(mode.channels, [](const CZFLChannel& channel) { return channel.name; });
}

inline std::string names(const CZFLChannel& channel)
{
    // Overload for a single channel: lists its presets instead of a mode's channels.
    return describeEach(channel.presets, [](const CZFLPreset& preset) { return preset.name; });
}

// "all 0 1,2": what each channel acts on.
inline std::string beams(const CZFLMode& mode)
{
    // Commas join the beams within a channel, because spaces already separate the channels.
    return describeEach(mode.channels, [](const CZFLChannel& channel) {
        QStringList numbers;
        for (const int beam : channel.beams)
            numbers += QString::number(beam);
        // No beams listed reads as "all". The explicit QString gives both branches one type.
        return numbers.isEmpty() ? QString("all") : numbers.join(',');
    });
}

// "0-127 128-255"
inline std::string ranges(const CZFLChannel& channel)
{
    // Both ends are printed as stored, so a preset of one value reads like "5-5".
    return describeEach(channel.presets, [](const CZFLPreset& preset) {
        return QString("%1-%2").arg(preset.dmxStart).arg(preset.dmxEnd);
    });
}

// "63 191"
inline std::string defaults(const CZFLChannel& channel)
{
    return describeEach(channel.presets, [](const CZFLPreset& preset) { return QString::number(preset.dmxDefault); });
}

} // namespace zephora
