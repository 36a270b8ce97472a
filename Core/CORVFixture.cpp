/*
 * Joins a fixture type from the library with its patch: one CPatchChannel for each library
 * channel, in the same order, and one beam object for each library beam. Levels lie in two sets,
 * the live ones and those of the out mode. Changes to live levels go through methods that also let
 * the beams work out their colour again. For the out mode, the mode of each channel, the list of
 * such channels and the flag have to change together.
 */
#include "Core/CORVFixture.h"

#include "Core/CZFLFixture.h"
#include "support/QtTralex.h"

#include <QStringList>

#include <algorithm>
#include <initializer_list>

namespace {

// How a channel behaves, derived from its type and from whether the fixture has a dimmer.
struct ChannelFlags
{
    bool fade;
    bool intensity;
};

// What moves or mixes smoothly is crossfaded; wheels, gobos, shutters and the like jump.
ChannelFlags flagsOf(int type, bool fixtureHasDimmer)
{
    switch (type) {
    case CZFLChannel::Pan:
    case CZFLChannel::Tilt:
    case CZFLChannel::RollerX:
    case CZFLChannel::RollerY:
    case CZFLChannel::Iris:
    case CZFLChannel::Zoom:
    case CZFLChannel::Focus:
        return {true, false};
    case CZFLChannel::Dimmer:
        return {true, true};
    // This range check relies on the colour types standing together in the enum, from Red to
    // MixColor.
    default:
        // Without a dimmer channel the colours are dimmed themselves.
        const bool mixesColor = type >= CZFLChannel::Red && type <= CZFLChannel::MixColor;
        // Red on a fixture without a dimmer gives {true, true}; with a dimmer it gives {true,
        // false}, as the dimmer channel then carries the intensity.
        return {mixesColor, mixesColor && !fixtureHasDimmer};
    }
}

// The level of the first preset that is of one of the types, -1 when the channel has none.
int presetLevel(const CZFLChannel& channel, std::initializer_list<int> types)
{
    // GetPreset() ends the loop by returning null behind the last preset. The order of the
    // channel's presets decides, not the order of `types`.
    for (int i = 0; const CZFLPreset* preset = channel.GetPreset(i); ++i)
        if (std::find(types.begin(), types.end(), preset->type) != types.end()) return preset->dmxDefault;
    return -1;
}

// The level with which a channel lets the light out, -1 when it has no say in it.
int openLevel(const CZFLChannel& channel)
{
    switch (channel.GetType()) {
    case CZFLChannel::Dimmer:
        return presetLevel(channel, {CZFLPreset::Dimmer, CZFLPreset::FixedDimmer});
    case CZFLChannel::Iris:
        return presetLevel(channel, {CZFLPreset::Iris, CZFLPreset::FixedIris});
    case CZFLChannel::Shutter:
        return presetLevel(channel, {CZFLPreset::ShutterOpen});
    case CZFLChannel::Red:
    case CZFLChannel::Green:
    case CZFLChannel::Blue:
        // Full red, green and blue together give white, without looking at the presets.
        return 255;
    default:
        return -1;
    }
}

} // namespace

CORVFixture::CORVFixture(CZFLFixture* libraryFixture) : libraryFixture_(libraryFixture)
{
    createChannels();
    for (int i = 0; i < libraryFixture->GetNbBeam(); ++i) {
        ownedBeams_.push_back(std::make_unique<CORVFixtureBeam>(this, &libraryFixture->GetBeam(i), i));
        // The plain pointers are for passing around; `ownedBeams_` owns the beams, and both lists
        // keep the same order.
        beams_.append(ownedBeams_.back().get());
    }
    live_.SetFixture(this);
    outMode_.SetFixture(this);
}

CORVFixture::~CORVFixture() = default;

void CORVFixture::createChannels()
{
    for (int i = 0; i < libraryFixture_->GetNbChannel(); ++i)
        libraryChannels_.push_back(libraryFixture_->GetChannel(i));
    // This has to be known before the first channel gets its flags, because the dimmer may come
    // behind the colours.
    const bool hasDimmer =
        std::any_of(libraryChannels_.begin(), libraryChannels_.end(),
                    [](const CZFLChannel* channel) { return channel->GetType() == CZFLChannel::Dimmer; });
    for (const CZFLChannel* libraryChannel : libraryChannels_) {
        auto channel = std::make_unique<CPatchChannel>();
        const ChannelFlags flags = flagsOf(libraryChannel->GetType(), hasDimmer);
        channel->fade = flags.fade;
        channel->intensity = flags.intensity;
        channel->owner = this;
        channels_.push_back(std::move(channel));
    }
}

void CORVFixture::SetShortcut(const QString& shortcut)
{
    // Without pan or tilt on the first beam the call is ignored and the old shortcut stays.
    // AddFixtureCommand may therefore offer a key to every fixture.
    if (libraryFixture_->BeamHasPanTilt(0)) shortcut_ = shortcut;
}

void CORVFixture::GetParameters(CORVFixtureParam& parameters) const
{
    parameters = {address_, name_, position_, shortcut_};
}

// The address is left out although GetParameters() delivers it: a new address goes through
// SetAddress(), which moves the channels too.
void CORVFixture::SetParameters(const CORVFixtureParam& parameters)
{
    SetName(parameters.name);
    SetPosition(parameters.position);
    SetShortcut(parameters.shortcut);
}

QString CORVFixture::GetToolTip() const
{
    const auto line = [](const char* label, const QString& value) {
        return QtTralex::tr(QString::fromLatin1(label)) + QStringLiteral(": ") + value;
    };
    return QStringList{line("Name", name_), line("Library", libraryFixture_->GetName()),
                       line("Universe", QString::number(address_.GetUniverse())),
                       line("Address", QString::number(address_.GetAddress())),
                       line("Number of channels", QString::number(GetNbChannel()))}
        .join(QLatin1Char('\n'));
}

void CORVFixture::SetAddress(const CDmxAddr& address)
{
    address_ = address;
    // Channel i lies i places behind the start, so a fixture at 101 with 3 channels takes 101, 102
    // and 103. Setting `address_` alone would leave the channels at their old places.
    for (int i = 0; i < GetNbChannel(); ++i)
        channels_[i]->address = address + i;
}

bool CORVFixture::ContainsAddress(const CDmxAddr& address) const
{
    return GetPatchChannel(address) != nullptr;
}

CPatchChannel* CORVFixture::GetPatchChannel(const CDmxAddr& address) const
{
    const int channel = GetChannelAt(address);
    // An address in front of the fixture or behind its last channel gives null, which is what
    // ContainsAddress() tests for.
    return channel >= 0 && channel < GetNbChannel() ? GetPatchChannel(channel) : nullptr;
}

uchar CORVFixture::GetDmxValue(const CZFLChannel* channel) const
{
    return GetDmxValue(channel->GetIndex());
}

void CORVFixture::SetDmxValue(int channel, uchar level)
{
    live_.SetValue(channel, level);
    // Only beams that use the channel can change colour through it.
    for (CORVFixtureBeam* beam : beams_)
        if (beam->IsUsingChannel(GetZFLChannel(channel))) beam->UpdateColor();
}

void CORVFixture::SetAllLevels(uchar level)
{
    // The beam dimmers go back to full first, so that an earlier dimming does not stay in force
    // beside the new levels.
    live_.SetBeamDimmer(255, CFixtureDmx::kAllBeams);
    live_.SetAllLevels(level);
    for (CORVFixtureBeam* beam : beams_)
        beam->UpdateColor();
}

void CORVFixture::SetDmxFromUniverse(const CDmxUniverses& levels)
{
    live_.SetBeamDimmer(255, CFixtureDmx::kAllBeams);
    live_.SetValuesFrom(levels, address_);
    for (CORVFixtureBeam* beam : beams_)
        beam->UpdateColor();
}

// The address has to lie on this fixture, as the channel found is used without a check.
CZFLPreset* CORVFixture::GetCurrentPreset(const CDmxAddr& address) const
{
    const CZFLChannel* channel = GetZFLChannel(address);
    // On a channel with two lists the level alone does not settle the preset; the partner
    // channel's level goes into the choice.
    const CZFLChannel* selector = channel->HasTwoLists() ? channel->GetTwoListPartner() : nullptr;
    const uchar level = GetDmxValue(channel);
    return selector ? channel->GetPresetByValue(level, GetDmxValue(selector)) : channel->GetPresetByValue(level);
}

void CORVFixture::OpenBeam(int beam)
{
    for (const CZFLChannel* channel : GetBeam(beam)->GetChannels()) {
        const int level = openLevel(*channel);
        // Channels without a say, or without a fitting preset, answer -1 and keep their level.
        // Going through SetDmxValue() keeps the beam colours in step.
        if (level >= 0) SetDmxValue(channel->GetIndex(), static_cast<uchar>(level));
    }
}

void CORVFixture::SetOutModeValue(int channel, short level)
{
    // The level is a short so that -1 can mean "no out mode", beside the DMX levels 0 to 255.
    if (level == -1) {
        RemoveOutModeChannel(GetPatchChannel(channel));
        return;
    }
    outMode_.SetValue(channel, static_cast<uchar>(level));
    AddOutModeChannel(GetPatchChannel(channel));
}

void CORVFixture::AddOutModeChannel(CPatchChannel* channel)
{
    hasOutMode_ = true;
    // A channel that has another mode already keeps it; only one without any becomes a fixed
    // level.
    if (channel->outMode == CPatchChannel::NoOutMode) channel->outMode = CPatchChannel::FixedLevel;
    if (!outModeChannels_.contains(channel)) outModeChannels_.append(channel);
}

void CORVFixture::RemoveOutModeChannel(CPatchChannel* channel)
{
    outModeChannels_.removeAll(channel);
    channel->outMode = CPatchChannel::NoOutMode;
    // The flag stays set as long as one channel is left in the list.
    if (outModeChannels_.isEmpty()) hasOutMode_ = false;
}

void CORVFixture::ClearOutMode()
{
    hasOutMode_ = false;
    outMode_.SetAllLevels(0);
    // Goes over all channels rather than the list, so that no mode is left behind on any of them.
    for (const auto& channel : channels_)
        channel->outMode = CPatchChannel::NoOutMode;
    outModeChannels_.clear();
}
