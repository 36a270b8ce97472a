/*
 * Counts channel types over all modes together and turns what is absent or uneven into questions
 * for the user or a veto on the save. findSaveObjections() picks the tests by fixture type; the
 * other functions supply the answers and change nothing.
 */
#include "editor/app/documents/SaveChecks.h"

#include "editor/model/CZFLMode.h"

#include <algorithm>
#include <numeric>

namespace zephora {
namespace {

int countOfType(const Modes& modes, ChannelType type)
{
    return std::accumulate(modes.begin(), modes.end(), 0,
                           [type](int count, const CZFLMode* mode) { return count + mode->countOfType(type); });
}

bool areBalanced(const Modes& modes, ChannelType first, ChannelType second, ChannelType third)
{
    // The counts are sums: 1, 1, 1 in one mode and 2, 2, 2 in another compare as 3, 3, 3. Having
    // none of the three passes as 0, 0, 0.
    const int count = countOfType(modes, first);
    return count == countOfType(modes, second) && count == countOfType(modes, third);
}

} // namespace

bool hasPanTiltPair(const Modes& modes)
{
    // Pan in one mode and Tilt in another are enough.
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
    const auto lacksMaster = [](const auto& channel) { return channel->twoPresets && !channel->masterChannel; };
    return std::any_of(modes.begin(), modes.end(), [&](const CZFLMode* mode) {
        return std::any_of(mode->channels.begin(), mode->channels.end(), lacksMaster);
    });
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
    // Types without a case of their own get the colour and beam tests. These don't exclude each
    // other, so one call can add up to three questions besides the veto.
    default:
        found.masterMissing = hasTwoPresetsChannelWithoutMaster(modes);
        if (!hasBalancedRgb(modes)) found.questions += Word::RgbChannelMissing;
        if (!hasBalancedCmy(modes)) found.questions += Word::CmyChannelMissing;
        if (beamCount == 0) found.questions += Word::OneBeamAtLeast;
    }
    return found;
}

} // namespace zephora
