/*
 * Decides which channels a preset function may act on and which one it gets by default. Both
 * answers rest on wheelOf for wheel functions and treat speeds apart.
 */
#include "editor/model/PresetTargets.h"

#include "editor/model/EnumSet.h"

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Everything not named here falls to Gobo, so callers must first rule out functions without a
// target and speeds.
T wheelOf(F function)
{
    if (function == F::ColorRotation) return T::Color;
    return function == F::PrismRotation || function == F::PrismIndex ? T::Prism : T::Gobo;
}

} // namespace

bool canBeTarget(PresetFunction function, const CZFLChannel& channel)
{
    constexpr EnumSet<T> kNeverSped{T::Tilt, T::Speed, T::Green, T::Blue, T::Magenta, T::Yellow};
    // A fine channel is refused even if its type fits.
    if (!needsTarget(function) || channel.lsb) return false;
    return isSpeed(function) ? !kNeverSped.contains(channel.type) : channel.type == wheelOf(function);
}

CZFLChannel* usualTarget(const CZFLMode& mode, PresetFunction function)
{
    if (!needsTarget(function)) return nullptr;
    if (!isSpeed(function)) return mode.channelAt(mode.indexOfType(wheelOf(function)));
    // Pan is preferred for a speed; Tilt serves only where there is no Pan.
    CZFLChannel* const pan = mode.channelAt(mode.indexOfType(T::Pan));
    return pan ? pan : mode.channelAt(mode.indexOfType(T::Tilt));
}

} // namespace zephora
