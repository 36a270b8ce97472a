#include "editor/app/documents/SaveChecks.h"

#include "editor/model/CZFLMode.h"

namespace zephora {
namespace {

template <typename Predicate>
int countChannels(const Modes& modes, Predicate matches)
{
    int count = 0;
    for (const CZFLMode* mode : modes)
        for (const auto& channel : mode->channels)
            count += matches(*channel);
    return count;
}

int countOfType(const Modes& modes, ChannelType type)
{
    return countChannels(modes, [type](const CZFLChannel& channel) { return channel.type == type; });
}

bool areBalanced(const Modes& modes, ChannelType first, ChannelType second, ChannelType third)
{
    const int count = countOfType(modes, first);
    return count == countOfType(modes, second) && count == countOfType(modes, third);
}

} // namespace

bool hasPanTiltPair(const Modes& modes)
{
    return countOfType(modes, ChannelType::Pan) > 0 && countOfType(modes, ChannelType::Tilt) > 0;
}

bool hasRollerPair(const Modes& modes)
{
    return countOfType(modes, ChannelType::RollerX) > 0 && countOfType(modes, ChannelType::RollerY) > 0;
}

bool hasBalancedRgb(const Modes& modes)
{
    return areBalanced(modes, ChannelType::Red, ChannelType::Green, ChannelType::Blue);
}

bool hasBalancedCmy(const Modes& modes)
{
    return areBalanced(modes, ChannelType::Cyan, ChannelType::Magenta, ChannelType::Yellow);
}

bool hasTwoPresetsChannelWithoutMaster(const Modes& modes)
{
    return countChannels(modes,
                         [](const CZFLChannel& channel) { return channel.twoPresets && !channel.masterChannel; }) > 0;
}

SaveObjections findSaveObjections(FixtureType type, const Modes& modes, int beamCount)
{
    SaveObjections found;
    switch (type) {
    case FixtureType::Head:
    case FixtureType::Scan:
        if (!hasPanTiltPair(modes)) found.questions += Word::PanTiltMissing;
        break;
    case FixtureType::Roller:
        if (!hasRollerPair(modes)) found.questions += Word::RollerMissing;
        break;
    case FixtureType::ColoredObject:
    case FixtureType::Laser:
    case FixtureType::Other:
        found.masterMissing = hasTwoPresetsChannelWithoutMaster(modes);
        break;
    default:
        found.masterMissing = hasTwoPresetsChannelWithoutMaster(modes);
        if (!hasBalancedRgb(modes)) found.questions += Word::RgbChannelMissing;
        if (!hasBalancedCmy(modes)) found.questions += Word::CmyChannelMissing;
        if (beamCount == 0) found.questions += Word::OneBeamAtLeast;
    }
    return found;
}

} // namespace zephora
