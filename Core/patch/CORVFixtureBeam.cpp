/*
 * Translates between what a user means by a beam's position, dimmer and colour and the levels of
 * single channels. The beam stores only its place on the plan; everything else is read from and
 * written to the live values of its fixture. On the way out, a position is limited to 16 bits,
 * inverted, given to the pan or tilt channel and split into bytes, and GetPanTilt undoes this.
 * GetLevelsOfPanTilt only works the levels out, while SetPanTilt also applies them.
 */
#include "Core/patch/CORVFixtureBeam.h"

#include "Core/library/CZFLChannel.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/DimmerScale.h"

#include <algorithm>

namespace {

// Serves both as the mask for 16 bits and as the end from which inverted positions are counted.
constexpr int kMaxPosition = 0xFFFF;

// The low byte's channel of a 16-bit pair, null when the channel stands alone.
const CZFLChannel* fineChannel(const CZFLChannel& channel)
{
    return channel.IsCoarse() ? channel.GetPairChannel() : nullptr;
}

// Coarse 128 and fine 64 give 128 * 256 + 64 = 32832, inverted 32703. Without a fine channel,
// coarse 255 reaches only 65280. A missing channel counts as 0, so inverted it reads 65535.
int readPosition(const CORVFixture& fixture, const CZFLChannel* channel, bool invert)
{
    int position = 0;
    if (channel) {
        const CZFLChannel* fine = fineChannel(*channel);
        position = fixture.GetDmxValue(channel) * 256 + (fine ? fixture.GetDmxValue(fine) : 0);
    }
    return invert ? kMaxPosition - position : position;
}

// In 16 bits where the channel has a fine one.
void appendPosition(ChannelLevels& levels, const CZFLChannel* channel, int position)
{
    if (!channel) return;
    // 32832 is split into 128 here and 64 below, where the cast keeps the low byte.
    levels.append({channel, static_cast<uchar>(position >> 8)});
    if (const CZFLChannel* fine = fineChannel(*channel)) levels.append({fine, static_cast<uchar>(position)});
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
    // Both texts go into one arg call, so a "%1" within the fixture's name isn't taken for a
    // placeholder.
    return QStringLiteral("%0 Beam %1").arg(fixture_->GetName(), QString::number(index_));
}

void CORVFixtureBeam::SetPosition(const QPointF& position)
{
    // Cuts towards zero: 3.7 becomes 3 and -3.7 becomes -3.
    position_ = QPointF(static_cast<int>(position.x()), static_cast<int>(position.y()));
}

bool CORVFixtureBeam::IsUsingChannel(const CZFLChannel* channel) const
{
    // Compares pointers, so a channel of the same type from another library fixture isn't found;
    // GetChannelOfType is for that.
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
    // Only the channels change places. The invert flags stay with the axis that the user sees,
    // just as GetLevelsOfPanTilt applied them.
    return {readPosition(*fixture_, GetPanTiltChannels().tilt, fixture_->IsInvertPan()),
            readPosition(*fixture_, GetPanTiltChannels().pan, fixture_->IsInvertTilt())};
}

ChannelLevels CORVFixtureBeam::GetLevelsOfPanTilt(const QPoint& panTilt, PositionPart part) const
{
    const CZFLBeam::PanTilt& channels = GetPanTiltChannels();
    const bool isSwapped = fixture_->IsSwapPanTilt();
    // Values outside the range wrap: 65536 becomes 0 and -1 becomes 65535.
    const int pan = panTilt.x() & kMaxPosition;
    const int tilt = panTilt.y() & kMaxPosition;
    ChannelLevels levels;
    if (part != PositionPart::Tilt)
        appendPosition(levels, isSwapped ? channels.tilt : channels.pan,
                       fixture_->IsInvertPan() ? kMaxPosition - pan : pan);
    if (part != PositionPart::Pan)
        appendPosition(levels, isSwapped ? channels.pan : channels.tilt,
                       fixture_->IsInvertTilt() ? kMaxPosition - tilt : tilt);
    return levels;
}

void CORVFixtureBeam::SetPanTilt(const QPoint& panTilt)
{
    for (const auto& [channel, level] : GetLevelsOfPanTilt(panTilt, PositionPart::Both))
        fixture_->SetDmxValue(channel->GetIndex(), level);
}

int CORVFixtureBeam::GetDimmer() const
{
    const CZFLChannel* dimmer = GetDimmerChannel();
    // Without a dimmer channel, the dimmer is a number kept with the live values.
    if (!dimmer) return fixture_->GetDmx().GetBeamDimmer(index_);
    const DimmerScale scale(*dimmer);
    if (!scale.isValid()) return 0;
    // A negative fine channel means that there is none, and the low byte counts as 0.
    return scale.dimmer(fixture_->GetDmxValue(dimmer),
                        scale.fineChannel() >= 0 ? fixture_->GetDmxValue(scale.fineChannel()) : 0);
}

void CORVFixtureBeam::SetDimmer(int level)
{
    fixture_->GetDmx().SetBeamDimmer(level, index_);
}

QColor CORVFixtureBeam::GetColor() const
{
    return fixture_->GetDmx().GetBeamColor(index_);
}

QColor CORVFixtureBeam::GetSeenColor() const
{
    return fixture_->GetDmx().GetSeenColor(index_);
}

void CORVFixtureBeam::SetColor(const QColor& color)
{
    fixture_->GetDmx().SetBeamColor(color, index_);
}

void CORVFixtureBeam::UpdateColor()
{
    // The fixture calls this for each beam after many levels were replaced at once.
    if (HasColorOrWheel()) fixture_->GetDmx().UpdateBeamColorOf(index_);
}
