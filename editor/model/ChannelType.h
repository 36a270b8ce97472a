// What a DMX channel controls. The numbers are those of the library files, which may also hold others.
#pragma once

#include <QString>

namespace zephora {

enum class ChannelType : int {
    Undef = 0,
    Pan = 1,
    Tilt = 2,
    RollerX = 3,
    RollerY = 4,
    Color = 5,
    ColorRot = 6,
    Dimmer = 7,
    Gobo = 8,
    GoboRot = 9,
    GoboIndex = 10,
    Shake = 11,
    GoboWheelRot = 12,
    Iris = 13,
    Zoom = 14,
    Shutter = 15,
    Focus = 16,
    Frost = 17,
    Speed = 18,
    Prism = 19,
    PrismRot = 20,
    PrismIndex = 21,
    Lamp = 22,
    Filter = 23,
    Smoke = 24,
    Red = 25,
    Green = 26,
    Blue = 27,
    Cyan = 28,
    Magenta = 29,
    Yellow = 30,
    WhiteAmber = 31,
};
constexpr int kChannelTypeCount = 32;

constexpr bool isKnownType(ChannelType type)
{
    return type >= ChannelType::Undef && type <= ChannelType::WhiteAmber;
}

constexpr bool isPositionType(ChannelType type)
{
    return type >= ChannelType::Pan && type <= ChannelType::RollerX;
}

constexpr bool isColorMixType(ChannelType type)
{
    return type >= ChannelType::Red && type <= ChannelType::WhiteAmber;
}

// A continuous channel has no presets of its own.
constexpr bool isContinuous(ChannelType type)
{
    return isPositionType(type) || isColorMixType(type);
}

// The rotation, index, shake and speed types, whose presets name a target channel.
bool needsTarget(ChannelType type);
// The types that are repeated once per beam; their type index numbers the beams.
bool isBeamType(ChannelType type);
// "Pan", "Color rot" ...: the untranslated default name of a channel. Empty for an unknown type.
QString channelTypeName(ChannelType type);

} // namespace zephora
