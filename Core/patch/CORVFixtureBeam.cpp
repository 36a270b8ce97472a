#include "Core/patch/CORVFixtureBeam.h"

#include "Core/library/CZFLChannel.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/DimmerScale.h"

#include <algorithm>

namespace {

constexpr int kMaxPosition = 0xFFFF;

// The low byte's channel of a 16-bit pair, null when the channel stands alone.
const CZFLChannel* fineChannel(const CZFLChannel& channel)
{
    return channel.IsCoarse() ? channel.GetPairChannel() : nullptr;
}

int readPosition(const CORVFixture& fixture, const CZFLChannel* channel, bool invert)
{
    int position = 0;
    if (channel) {
        const CZFLChannel* fine = fineChannel(*channel);
        position = fixture.GetDmxValue(channel) * 256 + (fine ? fixture.GetDmxValue(fine) : 0);
    }
    return invert ? kMaxPosition - position : position;
}

// Hands a position to its channel and, where there is one, to that of the low byte.
template <class SetLevel>
void writePosition(const CZFLChannel* channel, int position, SetLevel setLevel)
{
    if (!channel) return;
    setLevel(channel->GetIndex(), static_cast<uchar>(position >> 8));
    if (const CZFLChannel* fine = fineChannel(*channel)) setLevel(fine->GetIndex(), static_cast<uchar>(position));
}

} // namespace

CORVFixtureBeam::CORVFixtureBeam(CORVFixture* fixture, const CZFLBeam* libraryBeam, int index)
    : fixture_(fixture), libraryBeam_(libraryBeam), index_(index)
{
    SetPosition(libraryBeam->GetPosition());
}

QString CORVFixtureBeam::GetName() const
{
    if (fixture_->GetNbBeam() < 2) return fixture_->GetName();
    return QStringLiteral("%0 Beam %1").arg(fixture_->GetName(), QString::number(index_));
}

void CORVFixtureBeam::SetPosition(const QPointF& position)
{
    position_ = QPointF(static_cast<int>(position.x()), static_cast<int>(position.y()));
}

bool CORVFixtureBeam::IsUsingChannel(const CZFLChannel* channel) const
{
    return std::find(GetChannels().begin(), GetChannels().end(), channel) != GetChannels().end();
}

CZFLChannel* CORVFixtureBeam::GetChannelByType(int type) const
{
    const auto isOfType = [type](const CZFLChannel* channel) { return channel->GetType() == type; };
    const auto found = std::find_if(GetChannels().begin(), GetChannels().end(), isOfType);
    return found == GetChannels().end() ? nullptr : *found;
}

CZFLChannel* CORVFixtureBeam::GetChannelOfType(const CZFLChannel* channel) const
{
    return GetChannelByType(channel->GetType());
}

int CORVFixtureBeam::GetPan() const
{
    return HasPanTilt() ? readPosition(*fixture_, GetPanTiltChannels().pan, fixture_->IsInvertPan()) : 0;
}

int CORVFixtureBeam::GetTilt() const
{
    return HasPanTilt() ? readPosition(*fixture_, GetPanTiltChannels().tilt, fixture_->IsInvertTilt()) : 0;
}

QPoint CORVFixtureBeam::GetPanTilt() const
{
    if (!HasPanTilt() || !fixture_->IsSwapPanTilt()) return {GetPan(), GetTilt()};
    return {readPosition(*fixture_, GetPanTiltChannels().tilt, fixture_->IsInvertPan()),
            readPosition(*fixture_, GetPanTiltChannels().pan, fixture_->IsInvertTilt())};
}

template <class SetLevel>
void CORVFixtureBeam::writePanTilt(int pan, int tilt, SetLevel setLevel) const
{
    int panLevel = fixture_->IsInvertPan() ? kMaxPosition - (pan & kMaxPosition) : pan;
    int tiltLevel = fixture_->IsInvertTilt() ? kMaxPosition - (tilt & kMaxPosition) : tilt;
    if (fixture_->IsSwapPanTilt()) std::swap(panLevel, tiltLevel);
    writePosition(GetPanTiltChannels().pan, panLevel, setLevel);
    writePosition(GetPanTiltChannels().tilt, tiltLevel, setLevel);
}

void CORVFixtureBeam::SetPanTilt(int pan, int tilt)
{
    writePanTilt(pan, tilt, [this](int channel, uchar level) { fixture_->SetDmxValue(channel, level); });
}

void CORVFixtureBeam::SetOutModePanTilt(const QPoint& panTilt)
{
    writePanTilt(panTilt.x(), panTilt.y(),
                 [this](int channel, uchar level) { fixture_->SetOutModeValue(channel, level); });
}

int CORVFixtureBeam::GetDimmer() const
{
    const CZFLChannel* dimmer = GetDimmerChannel();
    if (!dimmer) return fixture_->GetDmx().GetBeamDimmer(index_);
    const DimmerScale scale(*dimmer);
    if (!scale.isValid()) return 0;
    return scale.dimmer(fixture_->GetDmxValue(dimmer),
                        scale.fineChannel() >= 0 ? fixture_->GetDmxValue(scale.fineChannel()) : 0);
}

int CORVFixtureBeam::GetOutModeDimmer() const
{
    return fixture_->GetOutModeDmx().GetBeamDimmer(index_);
}

void CORVFixtureBeam::SetDimmer(int level)
{
    fixture_->GetDmx().SetBeamDimmer(level, index_);
}

void CORVFixtureBeam::SetOutModeDimmer(int level)
{
    addToOutMode(fixture_->GetOutModeDmx().SetBeamDimmer(level, index_));
}

QColor CORVFixtureBeam::GetColor() const
{
    return fixture_->GetDmx().GetBeamColor(index_);
}

QColor CORVFixtureBeam::GetOutModeColor() const
{
    return fixture_->GetOutModeDmx().GetBeamColor(index_);
}

void CORVFixtureBeam::SetColor(const QColor& color)
{
    fixture_->GetDmx().SetBeamColor(color, index_);
}

void CORVFixtureBeam::SetOutModeColor(const QColor& color)
{
    addToOutMode(fixture_->GetOutModeDmx().ChooseBeamColor(color, index_));
}

void CORVFixtureBeam::addToOutMode(const CFixtureDmx::Channels& channels)
{
    for (const CZFLChannel* channel : channels) {
        fixture_->AddOutModeChannel(fixture_->GetPatchChannel(channel->GetIndex()));
        if (const CZFLChannel* fine = fineChannel(*channel))
            fixture_->AddOutModeChannel(fixture_->GetPatchChannel(fine->GetIndex()));
    }
    fixture_->UpdateHasOutMode();
}

void CORVFixtureBeam::UpdateColor()
{
    if (HasColor() || !libraryBeam_->GetColorWheels().isEmpty()) fixture_->GetDmx().UpdateBeamColorOf(index_);
}
