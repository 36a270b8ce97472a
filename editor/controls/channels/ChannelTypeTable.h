// The rows of the effect palette and the channels that they stand for. A list position is a row, 0 to 26, or one of the
// components of the rows "Pan / Tilt", "RGB" and "CMY", -1 to -8.
#pragma once

#include "editor/context/DragState.h"
#include "editor/model/ChannelType.h"

#include <optional>

namespace zephora {

constexpr int kChannelTypeRowCount = 27;
constexpr int kChannelIconSize = 38;

// With its name in the current language.
ChannelTemplate channelTemplate(int listPosition);
// The channels that a template stands for: two or three components, or itself.
QVector<ChannelTemplate> componentsOf(const ChannelTemplate& row);

ChannelType typeOf(const ChannelTemplate& single);
// 0 for a type that only a file from elsewhere can hold.
int listPositionOf(ChannelType type);

// The page of the preset palette that fits a channel; none for channels without presets.
std::optional<PresetFamily> presetFamilyOf(ChannelType type);

enum class IconState { Normal, Hot, Pressed };
QPixmap channelIcon(int listPosition, IconState state = IconState::Normal, bool hasErrors = false);

} // namespace zephora
