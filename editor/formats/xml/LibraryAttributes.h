// Which attribute of a library document holds which field of the model, in writing order. The reader and the writer
// both go through these functions, so they can't drift apart. `io` is one of them and offers, for a name and a field:
//
//   number    an integer, byte, colour or enumeration as a decimal number
//   flag      a bool as 1 or 0
//   boolean   a bool as "True" or "False"
//   text      a text, absent if it is empty
//
// A condition here sees a field after it was read.
#pragma once

#include "editor/model/CLibZFL.h"

namespace zephora::LibraryAttributes {

template <typename Io, typename Fixture>
void properties(Io io, Fixture& fixture)
{
    io.number("ZFLFIXTFAMILY", fixture.fixtureFamily);
    io.number("ZFLFIXTTYPE", fixture.fixtureType);
    io.number("ZFLSIZEX", fixture.sizeX);
    io.number("ZFLSIZEY", fixture.sizeY);
    io.number("ZFLSIZEZ", fixture.sizeZ);
    io.number("ZFLWEIGHT", fixture.weight);
    io.number("ZFLBEAMOPENING", fixture.beamOpening);
    io.number("ZFLBEAMOPENING2", fixture.beamOpening2);
    io.number("ZFLAMPLIPAN", fixture.panAmplitude);
    io.number("ZFLAMPLITILT", fixture.tiltAmplitude);
    io.number("ZFLTIMEPAN", fixture.panTime);
    io.number("ZFLTIMETILT", fixture.tiltTime);
    io.number("ZFLPANCENTER", fixture.panCenter);
    io.number("ZFLTILTCENTER", fixture.tiltCenter);
    io.boolean("ZFLINVPAN", fixture.invertPan);
    io.boolean("ZFLINVTILT", fixture.invertTilt);
    io.number("ZFLLAMPPOWER", fixture.lampPower);
    io.number("ZFLLAMPLIFE", fixture.lampLife);
    io.number("ZFLLAMPTEMP", fixture.lampTemperature);
    io.text("ZFLLAMPTYPE", fixture.lampType);
    io.text("ZFLLAMPREF", fixture.lampReference);
    io.number("ZFLBEAMTYPE", fixture.beamType);
    io.text("ZFLICON", fixture.icon);
    io.text("ZFL3DOBJECTFILE", fixture.object3DFile);
    io.number("ZFLCOLOR", fixture.color);
    io.text("ZFLRDMMANUFACTURERNAME", fixture.rdmManufacturerName);
    io.number("ZFLRDMMANUFACTURERID", fixture.rdmManufacturerId);
    io.text("ZFLRDMFIXTURENAME", fixture.rdmFixtureName);
    io.number("ZFLRDMFIXTUREID", fixture.rdmFixtureId);
    io.number("ZFLTYPEDRAW", fixture.typeDraw);
    io.text("ZFLCREATOR", fixture.creator);
}

template <typename Io, typename Channel>
void channel(Io io, Channel& channel)
{
    io.number("ZFLCHANNELTYPE", channel.type);
    io.text("ZFLCHANNELNAME", channel.name);
    io.number("ZFLCHANNELTYPEINDEX", channel.typeIndex);
    io.number("ZFLCHANNELMINPRESETID", channel.minPresetId);
    if (channel.type == ChannelType::WhiteAmber) {
        io.number("ZFLCHANNELCOLORMIN", channel.colorMin);
        io.number("ZFLCHANNELCOLORMAX", channel.colorMax);
    }
    io.flag("ZFLCHANNELMSB", channel.msb);
    bool neverFine = false;
    io.flag("ZFLCHANNELLSB", channel.msb ? neverFine : channel.lsb);
    if (channel.msb || channel.lsb) io.number("ZFLCHANNEL16BITSINDEX", channel.index16);
    io.flag("ZFLCHANNEL2PRESETS", channel.twoPresets);
    if (channel.twoPresets) io.number("ZFLCHANNEL2PRESETSINDEX", channel.masterIndex);
}

template <typename Io, typename Range>
void range(Io io, Range& range)
{
    io.number("ZFLCHANNELRANGEMIN", range.rangeMin);
    io.number("ZFLCHANNELRANGEMAX", range.rangeMax);
    io.number("ZFLCHANNELRANGEINDEX", range.rangeIndex);
}

template <typename Io, typename Preset>
void parameters(Io io, Preset& preset)
{
    io.number("ZFLPRESETPARAMMIN", preset.paramMin);
    io.number("ZFLPRESETPARAMMAX", preset.paramMax);
}

template <typename Io, typename Preset>
void effect(Io io, Preset& preset)
{
    if (needsTarget(preset.function)) io.number("ZFLPRESETTARGET", preset.target);
    parameters(io, preset);
    io.number("ZFLPRESETLEVELMIN", preset.levelMin);
    io.number("ZFLPRESETLEVELMAX", preset.levelMax);
    io.flag("ZFLPRESETEFFECTTYPE", preset.effect);
    io.flag("ZFLPRESETRANDOM", preset.random);
    io.flag("ZFLPRESETPRIORITY", preset.priority);
}

// How a gobo or a prism moves. The values of one that stands still are kept as well, for when it is set in motion.
template <typename Io, typename Preset>
void movement(Io io, Preset& preset)
{
    io.flag("ZFLPRESETSELFROTARY", preset.selfRotary);
    io.flag("ZFLPRESETINDEX", preset.indexed);
    effect(io, preset);
}

template <typename Io, typename Preset>
void preset(Io io, Preset& preset)
{
    io.number("ZFLPRESETTYPE", preset.function);
    io.text("ZFLPRESETNAME", preset.name);
    io.text("ZFLPRESETICON", preset.icon);
    io.number("ZFLPRESETDMXSTART", preset.dmxStart);
    io.number("ZFLPRESETDMXEND", preset.dmxEnd);
    io.number("ZFLPRESETDMXDEFAULT", preset.dmxDefault);
    io.flag("ZFLPRESETSHOWDIMMER", preset.showDimmer);
    io.text("ZFLPRESETID", preset.id);
    io.flag("ZFLPRESETDEFAULTPRESET", preset.isDefault);

    using F = PresetFunction;
    switch (preset.function) {
    case F::Color:
        io.number("ZFLPRESETCOLOR", preset.color);
        break;
    case F::HalfColor:
        io.number("ZFLPRESETCOLOR", preset.color);
        io.number("ZFLPRESETCOLOR2", preset.color2);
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
        io.number("ZFLPRESETPARAMMIN", preset.paramMin);
        break;
    case F::FilterFix:
        io.number("ZFLPRESETPARAMMIN", preset.paramMin);
        io.number("ZFLPRESETCOLOR", preset.color);
        break;
    case F::LampOn:
    case F::LampOff:
        io.flag("ZFLPRESETEFFECTTYPE", preset.effect);
        io.number("ZFLPRESETPARAMMIN", preset.paramMin);
        break;
    case F::Gobo:
        io.number("ZFLPRESETCOLOR", preset.color);
        io.flag("ZFLPRESETROTARY", preset.rotary);
        io.flag("ZFLPRESETSHAKE", preset.shake);
        movement(io, preset);
        break;
    case F::Prism:
        io.number("ZFLPRESETPRISMTYPE", preset.prismType);
        io.flag("ZFLPRESETROTARY", preset.rotary);
        movement(io, preset);
        break;
    default:
        if (needsTarget(preset.function)) effect(io, preset);
    }
}

// Beam positions are stored in hundredths of a grid cell.
constexpr float kBeamScale = 100;

} // namespace zephora::LibraryAttributes
