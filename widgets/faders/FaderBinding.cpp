/*
 * Resolves a patch channel once, on construction, into its fixture, library channel and beams, and
 * answers from these what a fader shows and which picker it opens. A set libraryChannel implies
 * that channel and fixture are set too, so the public methods test just that one pointer before
 * they use the others. The list of beams is not refreshed later: after a change to the patch a new
 * binding is needed.
 */
#include "widgets/faders/FaderBinding.h"

#include "Core/library/CZFLChannel.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/pickers/QControlPresets.h"

namespace {

constexpr int kPickerSize = 100;

} // namespace

// Each initialiser reads the member before it, so the order in which the header declares channel,
// fixture and libraryChannel must stay.
FaderBinding::FaderBinding(CPatchChannel* patchChannel)
    : channel(patchChannel), fixture(channel ? channel->owner : nullptr),
      libraryChannel(fixture ? fixture->GetZFLChannel(channel->address) : nullptr)
{
    if (!libraryChannel) return;
    for (CORVFixtureBeam* beam : fixture->GetBeams())
        if (beam->IsUsingChannel(libraryChannel)) beams.append(beam);
}

FaderBinding::Swatch FaderBinding::currentSwatch() const
{
    Swatch swatch;
    if (!libraryChannel) return swatch;
    // A preset takes precedence over mixing. A colour preset fills the swatch with its colours and
    // another one is passed on for its icon; without a preset, a mixing channel shows the output
    // colour of its first beam. Otherwise the swatch stays transparent.
    const CZFLPreset* preset =
        libraryChannel->IsPresetChannel() ? fixture->GetCurrentPreset(channel->address) : nullptr;
    if (preset && preset->IsColor())
        swatch.color = preset->GetColors();
    else if (preset)
        swatch.preset = preset;
    else if (libraryChannel->IsColorMixing() && !beams.isEmpty())
        swatch.color = fixture->GetDmx().GetOutputColor(beams.first()->GetIndex());
    return swatch;
}

bool FaderBinding::swatchFollowsOtherChannels() const
{
    return libraryChannel && (libraryChannel->IsColorMixing() || libraryChannel->HasTwoLists());
}

bool FaderBinding::hasTooFewPresets() const
{
    return libraryChannel && libraryChannel->IsPresetChannel() && libraryChannel->GetNbPreset() < 2;
}

QControlPopup* FaderBinding::makePicker(QWidget* parent) const
{
    if (!libraryChannel) return nullptr;
    // Decided before the beams are looked at, since presets can be offered for a channel that no
    // beam uses.
    if (libraryChannel->IsPresetChannel()) return makePresetPicker(parent);
    // The colour and pan/tilt pickers read beams.first(), which must not be called on an empty
    // list.
    if (beams.isEmpty()) return nullptr;
    const CZFLFixture* library = fixture->GetZFLFixture();
    if (libraryChannel->IsColorMixing() && library->BeamHasColor(0)) return makeColorPicker(parent);
    if (libraryChannel->IsPanTilt() && library->BeamHasPanTilt(0)) return makePanTiltPicker(parent);
    return nullptr;
}

QControlPopup* FaderBinding::makePresetPicker(QWidget* parent) const
{
    auto* presets = new QControlPresets(parent, libraryChannel, kPickerSize);
    for (int i = 0; i < libraryChannel->GetNbPreset(); ++i)
        presets->addPreset(libraryChannel->GetPreset(i), 0);
    presets->selectPreset(fixture->GetCurrentPreset(channel->address), fixture->GetDmxValue(channel->address));
    return presets;
}

QControlPopup* FaderBinding::makeColorPicker(QWidget* parent) const
{
    auto* wheel = new QControlColorWheel(parent, kPickerSize);
    CFixtureDmx values = fixture->GetDmx();
    // Must come before GetBeamColor, so that the wheel is set from the values with the dimmer
    // taken in.
    values.TakeDimmerIntoColor(beams.first()->GetIndex());
    wheel->setColor(values.GetBeamColor(beams.first()->GetIndex()));
    return wheel;
}

QControlPopup* FaderBinding::makePanTiltPicker(QWidget* parent) const
{
    const CZFLFixture* library = fixture->GetZFLFixture();
    const bool isHead = library->GetType() == CZFLFixture::Head;
    auto* pad = new QControlPanTilt(parent, kPickerSize, isHead);
    // The range comes from the library, and just a head's pad is given one, before its position is
    // set.
    if (isHead) pad->setPanRange(library->GetProperties().panAmplitude);
    const CORVFixtureBeam* beam = beams.first();
    pad->setPositions(beam->GetPanTilt(), {-1, -1});
    return pad;
}
