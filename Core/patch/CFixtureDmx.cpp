#include "Core/patch/CFixtureDmx.h"

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/DimmerScale.h"

#include <algorithm>

namespace {

// The level that the dimmer makes this one of, as far as there is one.
uchar undimmed(int level, int dimmer)
{
    if (dimmer == 0) return static_cast<uchar>(level);
    return static_cast<uchar>(std::min(255, (level * CFixtureDmx::kFullDimmer + dimmer - 1) / dimmer));
}

QVarLengthArray<int, 8> intensitiesOf(const CORVFixture& fixture, int beam)
{
    QVarLengthArray<int, 8> channels;
    for (const CZFLChannel* channel : fixture.GetBeam(beam)->GetChannels())
        if (fixture.GetPatchChannel(channel->GetIndex())->IsIntensity()) channels.append(channel->GetIndex());
    return channels;
}

} // namespace

void CFixtureDmx::SetFixture(CORVFixture* fixture)
{
    fixture_ = fixture;
    values_->beams.resize(fixture->GetNbBeam());
    const int count = fixture->GetNbChannel();
    for (Levels* levels : {&values_->output, &values_->full}) {
        const int kept = std::min(levels->size(), count);
        levels->resize(count);
        std::fill(levels->begin() + kept, levels->end(), uchar(0));
    }
}

int CFixtureDmx::channelAt(const CDmxAddr& address) const
{
    return fixture_->GetChannelAt(address);
}

bool CFixtureDmx::IsSameOutput(const CFixtureDmx& other) const
{
    return values_->output == other.values_->output;
}

bool CFixtureDmx::HasSameValues(const CFixtureDmx& other) const
{
    const auto hasSameDimmer = [](const CFixtureBeamState& a, const CFixtureBeamState& b) {
        return a.dimmer == b.dimmer;
    };
    return values_ == other.values_ ||
           (values_->output == other.values_->output && values_->full == other.values_->full &&
            std::equal(values_->beams.begin(), values_->beams.end(), other.values_->beams.begin(),
                       other.values_->beams.end(), hasSameDimmer));
}

// --- Levels ---

void CFixtureDmx::SetValue(int channel, uchar level)
{
    // A level that goes out already leaves the colour alone that a closed dimmer hides.
    if (GetOutputValue(channel) == level) return;
    for (const int beam : dimmedBeamsOf(channel))
        if (level > GetBeamDimmer(beam)) raiseDimmer(beam, level);
    SetValueOnly(channel, level);
}

void CFixtureDmx::SetValueOnly(int channel, uchar level)
{
    values_->output[channel] = values_->full[channel] = level;
    for (const int beam : dimmedBeamsOf(channel))
        values_->full[channel] = undimmed(level, GetBeamDimmer(beam));
}

void CFixtureDmx::SetAllLevels(uchar level)
{
    std::fill(values_->output.begin(), values_->output.end(), level);
    openDimmers();
}

void CFixtureDmx::SetValues(const uchar* levels, int count)
{
    const int present = std::min(count, GetNbChannel());
    std::fill(std::copy_n(levels, present, values_->output.begin()), values_->output.end(), uchar(0));
    openDimmers();
}

void CFixtureDmx::SetValuesFrom(const CDmxUniverses& levels, const CDmxAddr& address)
{
    levels.GetValues(address, values_->output.data(), GetNbChannel());
    openDimmers();
}

// --- The beams' own dimmers ---

void CFixtureDmx::openDimmers()
{
    std::copy(values_->output.cbegin(), values_->output.cend(), values_->full.begin());
    for (CFixtureBeamState& state : values_->beams)
        state.dimmer = kFullDimmer;
}

bool CFixtureDmx::IsDimmed() const
{
    return std::any_of(values_->beams.cbegin(), values_->beams.cend(),
                       [](const CFixtureBeamState& state) { return state.dimmer != kFullDimmer; });
}

QVarLengthArray<int, 4> CFixtureDmx::dimmedBeamsOf(int channel) const
{
    QVarLengthArray<int, 4> beams;
    if (!IsDimmed() || !fixture_->GetPatchChannel(channel)->IsIntensity()) return beams;
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        if (GetBeamDimmer(beam) != kFullDimmer &&
            fixture_->GetBeam(beam)->IsUsingChannel(fixture_->GetZFLChannel(channel)))
            beams.append(beam);
    return beams;
}

void CFixtureDmx::raiseDimmer(int beam, int level)
{
    values_->beams[beam].dimmer = level;
    for (const int channel : intensitiesOf(*fixture_, beam))
        values_->full[channel] = undimmed(GetOutputValue(channel), level);
}

CFixtureDmx::Channels CFixtureDmx::SetBeamDimmer(int level, int beam)
{
    const CZFLChannel* dimmer = fixture_->GetZFLFixture()->GetBeamDimmerChannel(beam);
    if (!dimmer) {
        const auto channels = intensitiesOf(*fixture_, beam);
        for (const int channel : channels)
            values_->output[channel] = Dimmed(values_->full[channel], level);
        // In the short mode of a bar, one red drives all beams: they can only be dimmed together.
        for (int other = 0; other < values_->beams.size(); ++other)
            if (other == beam || intensitiesOf(*fixture_, other) == channels) values_->beams[other].dimmer = level;
        return {};
    }
    const DimmerScale scale(*dimmer);
    if (!scale.isValid()) return {};
    SetValue(dimmer->GetIndex(), scale.coarseLevel(level));
    if (scale.fineChannel() >= 0) SetValue(scale.fineChannel(), scale.fineLevel(level));
    return {dimmer};
}

void CFixtureDmx::UpdateOutput()
{
    if (!IsDimmed()) return;
    std::copy(values_->full.cbegin(), values_->full.cend(), values_->output.begin());
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        if (GetBeamDimmer(beam) != kFullDimmer) SetBeamDimmer(GetBeamDimmer(beam), beam);
}

// A byte for each channel's level at full dimmer, then one for each beam's dimmer.
QByteArray CFixtureDmx::GetDimming() const
{
    QByteArray dimming;
    if (!IsDimmed()) return dimming;
    for (const uchar level : values_->full)
        dimming += static_cast<char>(level);
    for (const CFixtureBeamState& state : values_->beams)
        dimming += static_cast<char>(state.dimmer);
    return dimming;
}

void CFixtureDmx::SetDimming(const QByteArray& dimming)
{
    if (dimming.size() != GetNbChannel() + values_->beams.size()) return;
    const auto* bytes = reinterpret_cast<const uchar*>(dimming.constData());
    std::copy_n(bytes, GetNbChannel(), values_->full.begin());
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        values_->beams[beam].dimmer = bytes[GetNbChannel() + beam];
}

// --- Colours ---

CFixtureDmx::Channels CFixtureDmx::SetBeamColor(const QColor& color, int beam)
{
    values_->beams[beam].color = color;
    Channels changed;
    for (const auto& [channel, level] : levelsOfColor(fixture_->GetZFLFixture()->GetBeam(beam), color)) {
        const int index = channel->GetIndex();
        const bool isIntensity = fixture_->GetPatchChannel(index)->IsIntensity();
        values_->full[index] = level;
        values_->output[index] = isIntensity ? Dimmed(level, GetBeamDimmer(beam)) : level;
        changed.append(channel);
    }
    return changed;
}

void CFixtureDmx::OpenBeam(int beam)
{
    const CZFLBeam& libraryBeam = fixture_->GetZFLFixture()->GetBeam(beam);
    if (!libraryBeam.HasDimmer()) SetBeamDimmer(kFullDimmer, beam);
    for (const auto& [channel, level] : levelsOfOpenBeam(libraryBeam)) {
        SetValue(channel->GetIndex(), level);
        UpdateBeamColor(channel->GetIndex());
    }
    // A lamp of white, amber or UV emitters shines with those, and filters that let nothing through open.
    const bool isDark = GetOutputColor(beam) == Qt::black;
    if (libraryBeam.HasColor() && (isDark || !libraryBeam.MixesColor())) SetBeamColor(Qt::white, beam);
}

void CFixtureDmx::UpdateBeamColor(int channel)
{
    const CZFLChannel* changed = channel == kAllChannels ? nullptr : fixture_->GetZFLChannel(channel);
    if (changed && !changed->GivesColor()) return;
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        if (!changed || fixture_->GetBeam(beam)->IsUsingChannel(changed)) UpdateBeamColorOf(beam);
}

QColor CFixtureDmx::colorOf(const Levels& levels, int beam) const
{
    return colorOfLevels(fixture_->GetZFLFixture()->GetBeam(beam), levels.constData());
}
