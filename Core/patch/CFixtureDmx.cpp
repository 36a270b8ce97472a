#include "Core/patch/CFixtureDmx.h"

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/ColorTools.h"
#include "Core/patch/DimmerScale.h"

#include <algorithm>

namespace {

// Further from a wheel's colour than this, a hue has no counterpart on the wheel.
constexpr int kMaxHueDistance = 30;

// How much of a colour is white, 0 to 255: full for white, nothing for a saturated colour.
int whiteLevel(const QColor& color)
{
    const float share = (255 - color.saturation()) * color.value() / (255 * 255.0f);
    return std::clamp(static_cast<int>(share * 255), 0, 255);
}

// The preset whose colour is nearest in hue. The distance doesn't go round the circle: 350 and 10 are far apart.
const CZFLPreset* nearestColor(const CZFLChannel& wheel, int hue)
{
    const CZFLPreset* nearest = nullptr;
    int smallest = kMaxHueDistance;
    for (int i = 0; const CZFLPreset* preset = wheel.GetPreset(i); ++i) {
        const int distance = std::abs(hue - preset->color.hue());
        if (preset->color.saturation() == 0 || distance >= smallest) continue;
        nearest = preset;
        smallest = distance;
    }
    return nearest;
}

// The beams that a channel acts on; the first one represents them all.
const QVector<quint8>& beamsOf(const CZFLChannel& channel)
{
    static const QVector<quint8> firstBeam{0};
    return channel.GetBeamIndexes().isEmpty() ? firstBeam : channel.GetBeamIndexes();
}

} // namespace

void CFixtureDmx::SetFixture(CORVFixture* fixture)
{
    fixture_ = fixture;
    values_->beams.resize(fixture->GetNbBeam());
    const int count = fixture->GetNbChannel();
    for (Levels* levels : {&values_->requested, &values_->output}) {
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

void CFixtureDmx::SetValue(int channel, uchar level)
{
    values_->requested[channel] = level;
    UpdateOutput(channel);
}

void CFixtureDmx::SetAllLevels(uchar level)
{
    std::fill_n(values_->requested.begin(), GetNbChannel(), level);
    UpdateOutput();
}

void CFixtureDmx::SetValues(const uchar* levels, int count)
{
    const int present = std::min(count, GetNbChannel());
    std::fill(std::copy_n(levels, present, values_->requested.begin()), values_->requested.end(), uchar(0));
    UpdateOutput();
}

void CFixtureDmx::SetValuesFrom(const CDmxUniverses& levels, const CDmxAddr& address)
{
    levels.GetValues(address, values_->requested.data(), GetNbChannel());
    UpdateOutput();
}

CFixtureDmx::Channels CFixtureDmx::SetBeamDimmer(int level, int beam)
{
    if (beam == kAllBeams) {
        for (CFixtureBeamState& state : values_->beams)
            state.dimmer = level;
        UpdateOutput();
        return {};
    }
    const CZFLChannel* dimmer = fixture_->GetZFLFixture()->GetBeamDimmerChannel(beam);
    if (!dimmer) {
        values_->beams[beam].dimmer = level;
        UpdateOutput();
        return {};
    }
    const DimmerScale scale(*dimmer);
    if (!scale.isValid()) return {};
    SetValue(dimmer->GetIndex(), scale.coarseLevel(level));
    if (scale.fineChannel() >= 0) SetValue(scale.fineChannel(), scale.fineLevel(level));
    return {dimmer};
}

CFixtureDmx::Channels CFixtureDmx::SetBeamColor(const QColor& color, int beam)
{
    SetBeamColorOnly(color, beam);
    if (!fixture_->GetZFLFixture()->BeamHasColor(beam)) return setColorWheels(color);

    const CZFLBeam::ColorChannels& mixing = fixture_->GetZFLFixture()->GetBeamColorChannels(beam);
    // Cyan, magenta and yellow take away what their counterparts add.
    const int additive[] = {CZFLChannel::Red, CZFLChannel::Green, CZFLChannel::Blue, CZFLChannel::MixColor};
    const QRgb rgb = color.rgb();
    const int levels[] = {qRed(rgb), qGreen(rgb), qBlue(rgb), mixing[3] ? whiteLevel(color) : 0};
    Channels changed;
    for (size_t i = 0; i < mixing.size(); ++i) {
        if (!mixing[i]) continue;
        const int level = mixing[i]->GetType() == additive[i] ? levels[i] : 255 - levels[i];
        SetValue(mixing[i]->GetIndex(), static_cast<uchar>(level));
        changed.append(mixing[i]);
    }
    return changed;
}

CFixtureDmx::Channels CFixtureDmx::setColorWheels(const QColor& color)
{
    Channels changed;
    for (int channel = 0; channel < GetNbChannel(); ++channel) {
        const CZFLChannel& wheel = *fixture_->GetZFLChannel(channel);
        if (wheel.GetType() != CZFLChannel::ColorWheel) continue;
        const CZFLPreset* preset = nearestColor(wheel, color.hue());
        // Two wheels mix their colours: without a match on this one, a colour on the next would be wrong.
        if (!preset) break;
        SetValue(channel, preset->dmxDefault);
        changed.append(&wheel);
    }
    return changed;
}

uchar CFixtureDmx::scaled(int channel, int beam) const
{
    const uchar level = values_->requested.at(channel);
    const int dimmer = values_->beams.at(beam).dimmer;
    if (dimmer == 255 || !fixture_->GetPatchChannel(channel)->IsIntensity()) return level;
    return static_cast<uchar>(level * (dimmer / 255.0));
}

void CFixtureDmx::UpdateOutput(int channel)
{
    if (channel != kAllChannels) {
        for (const int beam : beamsOf(*fixture_->GetZFLChannel(channel)))
            values_->output[channel] = scaled(channel, beam);
        return;
    }
    std::copy(values_->requested.cbegin(), values_->requested.cend(), values_->output.begin());
    const auto isOpen = [](const CFixtureBeamState& state) { return state.dimmer == 255; };
    if (std::all_of(values_->beams.cbegin(), values_->beams.cend(), isOpen)) return;
    for (int beam = 0; beam < values_->beams.size(); ++beam)
        for (const CZFLChannel* libraryChannel : fixture_->GetBeam(beam)->GetChannels())
            values_->output[libraryChannel->GetIndex()] = scaled(libraryChannel->GetIndex(), beam);
}

void CFixtureDmx::UpdateBeamColor(int channel)
{
    if (channel == kAllChannels) {
        for (int beam = 0; beam < values_->beams.size(); ++beam)
            SetBeamColorOnly(ComputeBeamColor(beam), beam);
        return;
    }
    const CZFLChannel& libraryChannel = *fixture_->GetZFLChannel(channel);
    if (!libraryChannel.IsColorMixing()) return;
    for (const int beam : beamsOf(libraryChannel))
        SetBeamColorOnly(ComputeBeamColor(beam), beam);
}

QColor CFixtureDmx::ComputeBeamColor(int beam) const
{
    const CZFLBeam::ColorChannels& mixing = fixture_->GetBeam(beam)->GetColorChannels();
    const int additive[] = {CZFLChannel::Red, CZFLChannel::Green, CZFLChannel::Blue};
    int parts[] = {0, 0, 0};
    for (int i = 0; i < 3; ++i) {
        if (!mixing[i]) continue;
        const int level = GetOutputValue(mixing[i]->GetIndex());
        parts[i] = mixing[i]->GetType() == additive[i] ? level : 255 - level;
    }
    const QColor mixed(parts[0], parts[1], parts[2]);
    const CZFLChannel* own = mixing[3];
    return own ? addColors(mixed, own->GetColorAt(GetOutputValue(own->GetIndex()))) : mixed;
}
