// What the library check can find on a channel.
#pragma once

namespace zephora {

enum class ChannelErrorType : int {
    DefaultPresetMissing,
    SimilarPresets,
    EmptyChannel,
    EmptyName,
    UndefPreset,
    TargetChannelMissing,
    MasterChannelMissing,
    PresetTypeMissing,
    ShutterOpenPresetMissing,
    BeamAngleTooHigh,
    IconNotFound,
    RelatedChannelMissing,
    RgbChannelMissing,
    CmyChannelMissing,
    MicroChannelIndexError,
    LinearPresetSameStartEnd,
};

} // namespace zephora
