// Which attribute of a library file holds which field of a fixture type, in writing order. The main program and the
// library editor have models of their own, but read and write them through these functions, so that they can't drift
// apart. `io` is a reader or a writer of one of them. It is called with the name of each attribute and its field, and
// knows how its program takes a missing one.
//
// A condition here sees a field after it was read.
#pragma once

#include "support/library/PresetFunction.h"

namespace LibraryAttributes {

// Beam positions are stored in hundredths of a grid cell.
constexpr float kBeamScale = 100;
// The type of the channels that mix in a colour of their own, such as white and amber.
constexpr int kMixColorChannel = 31;

template <typename Io, typename Fixture>
void properties(Io io, Fixture& fixture)
{
    io("ZFLFIXTFAMILY", fixture.fixtureFamily);
    io("ZFLFIXTTYPE", fixture.fixtureType);
    io("ZFLSIZEX", fixture.sizeX);
    io("ZFLSIZEY", fixture.sizeY);
    io("ZFLSIZEZ", fixture.sizeZ);
    io("ZFLWEIGHT", fixture.weight);
    io("ZFLBEAMOPENING", fixture.beamOpening);
    io("ZFLBEAMOPENING2", fixture.beamOpening2);
    io("ZFLAMPLIPAN", fixture.panAmplitude);
    io("ZFLAMPLITILT", fixture.tiltAmplitude);
    io("ZFLTIMEPAN", fixture.panTime);
    io("ZFLTIMETILT", fixture.tiltTime);
    io("ZFLPANCENTER", fixture.panCenter);
    io("ZFLTILTCENTER", fixture.tiltCenter);
    if constexpr (Io::kInEditor) {
        io.boolean("ZFLINVPAN", fixture.invertPan);
        io.boolean("ZFLINVTILT", fixture.invertTilt);
    }
    io("ZFLLAMPPOWER", fixture.lampPower);
    io("ZFLLAMPLIFE", fixture.lampLife);
    io("ZFLLAMPTEMP", fixture.lampTemperature);
    io("ZFLLAMPTYPE", fixture.lampType);
    io("ZFLLAMPREF", fixture.lampReference);
    io("ZFLBEAMTYPE", fixture.beamType);
    io("ZFLICON", fixture.icon);
    io("ZFL3DOBJECTFILE", fixture.object3DFile);
    io("ZFLCOLOR", fixture.color);
    io("ZFLRDMMANUFACTURERNAME", fixture.rdmManufacturerName);
    io("ZFLRDMMANUFACTURERID", fixture.rdmManufacturerId);
    io("ZFLRDMFIXTURENAME", fixture.rdmFixtureName);
    io("ZFLRDMFIXTUREID", fixture.rdmFixtureId);
    io("ZFLTYPEDRAW", fixture.typeDraw);
    if constexpr (Io::kInEditor) io("ZFLCREATOR", fixture.creator);
}

template <typename Io, typename Channel>
void channel(Io io, Channel& channel)
{
    io("ZFLCHANNELTYPE", channel.type);
    io("ZFLCHANNELNAME", channel.name);
    io("ZFLCHANNELTYPEINDEX", channel.typeIndex);
    if constexpr (Io::kInEditor) io("ZFLCHANNELMINPRESETID", channel.minPresetId);
    if (static_cast<int>(channel.type) == kMixColorChannel) {
        io("ZFLCHANNELCOLORMIN", channel.colorMin);
        io("ZFLCHANNELCOLORMAX", channel.colorMax);
    }
    io("ZFLCHANNELMSB", channel.msb);
    bool neverFine = false;
    io("ZFLCHANNELLSB", channel.msb ? neverFine : channel.lsb);
    if (channel.msb || channel.lsb) io("ZFLCHANNEL16BITSINDEX", channel.index16);
    io("ZFLCHANNEL2PRESETS", channel.twoPresets);
    if (channel.twoPresets) io("ZFLCHANNEL2PRESETSINDEX", channel.masterIndex);
}

// The levels of a selector channel for which one list of presets holds.
template <typename Io, typename Level, typename Index>
void range(Io io, Level& minimum, Level& maximum, Index& index)
{
    io("ZFLCHANNELRANGEMIN", minimum);
    io("ZFLCHANNELRANGEMAX", maximum);
    io("ZFLCHANNELRANGEINDEX", index);
}

template <typename Io, typename Preset>
void parameters(Io io, Preset& preset)
{
    io("ZFLPRESETPARAMMIN", preset.paramMin);
    io("ZFLPRESETPARAMMAX", preset.paramMax);
}

template <typename Io, typename Preset>
void effect(Io io, Preset& preset)
{
    parameters(io, preset);
    io("ZFLPRESETLEVELMIN", preset.levelMin);
    io("ZFLPRESETLEVELMAX", preset.levelMax);
    io("ZFLPRESETEFFECTTYPE", preset.effect);
    io("ZFLPRESETRANDOM", preset.random);
    io("ZFLPRESETPRIORITY", preset.priority);
}

// How a gobo or a prism moves. The library editor also keeps the values of one that stands still, for when it is set in
// motion.
template <typename Io, typename Preset>
void movement(Io io, Preset& preset)
{
    io("ZFLPRESETINDEX", preset.indexed);
    if (!Io::kInEditor && !preset.rotary && !preset.shake && !preset.indexed) return;
    io("ZFLPRESETSELFROTARY", preset.selfRotary);
    if (Io::kInEditor || preset.selfRotary) effect(io, preset);
}

// `function` is the field of the preset that tells what it does; the two models name it differently.
template <typename Io, typename Preset, typename Function>
void preset(Io io, Preset& preset, Function& function)
{
    io("ZFLPRESETTYPE", function);
    io("ZFLPRESETNAME", preset.name);
    io("ZFLPRESETICON", preset.icon);
    io("ZFLPRESETDMXSTART", preset.dmxStart);
    io("ZFLPRESETDMXEND", preset.dmxEnd);
    io("ZFLPRESETDMXDEFAULT", preset.dmxDefault);
    io("ZFLPRESETSHOWDIMMER", preset.showDimmer);
    io("ZFLPRESETID", preset.id);
    io("ZFLPRESETDEFAULTPRESET", preset.isDefault);

    using F = PresetFunction;
    switch (F(function)) {
    case F::Color:
        io("ZFLPRESETCOLOR", preset.color);
        break;
    case F::HalfColor:
        io("ZFLPRESETCOLOR", preset.color);
        io("ZFLPRESETCOLOR2", preset.color2);
        break;
    case F::DimmerPulse:
    case F::IrisPulse:
    case F::FrostPulse:
    case F::Strobe:
    case F::Flash:
    case F::RollerRotation:
        effect(io, preset);
        break;
    case F::Dimmer:
    case F::Iris:
    case F::Zoom:
    case F::Focus:
    case F::Frost:
    case F::Filter:
    case F::Smoke:
        parameters(io, preset);
        break;
    case F::DimmerFix:
    case F::IrisFix:
    case F::ZoomFix:
    case F::FocusFix:
    case F::FrostFix:
    case F::SmokeFix:
        io("ZFLPRESETPARAMMIN", preset.paramMin);
        break;
    case F::FilterFix:
        io("ZFLPRESETPARAMMIN", preset.paramMin);
        io("ZFLPRESETCOLOR", preset.color);
        break;
    case F::LampOn:
    case F::LampOff:
        io("ZFLPRESETEFFECTTYPE", preset.effect);
        if (Io::kInEditor || preset.effect) io("ZFLPRESETPARAMMIN", preset.paramMin);
        break;
    case F::Gobo:
        io("ZFLPRESETCOLOR", preset.color);
        io("ZFLPRESETROTARY", preset.rotary);
        io("ZFLPRESETSHAKE", preset.shake);
        movement(io, preset);
        break;
    case F::Prism:
        io("ZFLPRESETPRISMTYPE", preset.prismType);
        io("ZFLPRESETROTARY", preset.rotary);
        movement(io, preset);
        break;
    default:
        if (!needsTarget(F(function))) break;
        io("ZFLPRESETTARGET", preset.target);
        effect(io, preset);
    }
}

} // namespace LibraryAttributes
