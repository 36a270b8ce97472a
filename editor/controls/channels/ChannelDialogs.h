// The modal dialogs that the channel strip opens. The caller marks the document as modified, runs the check and
// repaints after one was confirmed.
#pragma once

#include "editor/context/DragState.h"

#include <optional>

namespace zephora {

class CChannel;
class CDrawChannels;

// These return the user's choice; none if there is nothing to change.
std::optional<ChannelTemplate> runChannelTypeDialog(CDrawChannels& strip, const CChannel& channel);
std::optional<QVector<quint8>> runChannelBeamsDialog(CDrawChannels& strip, const CChannel& channel);

// These write into the channel, and return whether they were confirmed.
bool runTwoPresetsDialog(CDrawChannels& strip, CChannel& channel);
bool runWhiteAmberDialog(CDrawChannels& strip, CChannel& channel);

} // namespace zephora
