// Which presets belong to which channel type: the data behind the library check and its corrections.
#pragma once

#include "editor/model/ChannelType.h"
#include "editor/model/EnumSet.h"
#include "editor/model/PresetFunction.h"

namespace zephora {

struct TypePresets
{
    ChannelType type;

    // The usual preset of the type.
    PresetFunction function;
    const char* name;
    const char* icon;
    bool variable;

    // The entry of the preset catalogues that is proposed for an empty channel. Colours have none: the group is -1.
    int catalogueGroup;
    int catalogueEntry;

    // Functions that can be the default preset when the usual one is missing.
    EnumSet<PresetFunction> defaultFamily;
    // The channel must hold one of these.
    EnumSet<PresetFunction> accepted;
    const char* acceptedText; // completes "Missing ... preset"
};

// Null for continuous and unknown types.
const TypePresets* typePresets(ChannelType type);

// What a linear function becomes when its preset covers a single DMX value.
struct FixedVariant
{
    PresetFunction linear;
    PresetFunction fixed;
    const char* icon;
};

// Null if the function is not linear.
const FixedVariant* fixedVariant(PresetFunction function);

} // namespace zephora
