/*
 * Answers questions about a channel type from one table indexed by the type's number, with rowOf
 * as the only way in.
 */
#include "editor/model/ChannelType.h"

namespace zephora {
namespace {

// A type has exactly one trait, so needsTarget and isBeamType are never both true for it.
enum Trait { Plain = 0, PerBeam = 1, Targeted = 2 };

struct TypeRow
{
    const char* name;
    Trait trait;
};

// In the order of ChannelType.
constexpr TypeRow kTypes[kChannelTypeCount] = {
    {"Undef", Plain},
    {"Pan", PerBeam},
    {"Tilt", PerBeam},
    {"Roller X", PerBeam},
    {"Roller Y", PerBeam},
    {"Color", PerBeam},
    {"Color rot", Targeted},
    {"Dimmer", PerBeam},
    {"Gobo", Plain},
    {"Gobo rot", Targeted},
    {"Gobo index", Targeted},
    {"Shake", Targeted},
    {"Gobo wheel rot", Targeted},
    {"Iris", PerBeam},
    {"Zoom", PerBeam},
    {"Shutter", PerBeam},
    {"Focus", PerBeam},
    {"Frost", PerBeam},
    {"Speed", Targeted},
    {"Prism", Plain},
    {"Prism Rot", Targeted},
    {"Prism index", Targeted},
    {"Lamp", PerBeam},
    {"Filter", Plain},
    {"Smoke", Plain},
    {"Red", PerBeam},
    {"Green", PerBeam},
    {"Blue", PerBeam},
    {"Cyan", PerBeam},
    {"Magenta", PerBeam},
    {"Yellow", PerBeam},
    {"White\\Amber", PerBeam},
};

TypeRow rowOf(ChannelType type)
{
    // A file may hold any number, so the range is checked before indexing. Type 99 gets an empty
    // name and Plain, which makes it neither targeted nor per beam, while type 9 gives "Gobo rot"
    // and Targeted.
    return isKnownType(type) ? kTypes[int(type)] : TypeRow{"", Plain};
}

} // namespace

bool needsTarget(ChannelType type)
{
    return rowOf(type).trait == Targeted;
}

bool isBeamType(ChannelType type)
{
    return rowOf(type).trait == PerBeam;
}

QString channelTypeName(ChannelType type)
{
    return rowOf(type).name;
}

} // namespace zephora
