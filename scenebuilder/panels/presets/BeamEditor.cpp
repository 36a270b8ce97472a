#include "scenebuilder/panels/presets/BeamEditor.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"

#include <array>

namespace {

using Components = std::array<int, 3>;

Components componentsOf(const QColor& color, bool isRgb)
{
    if (isRgb) return {color.red(), color.green(), color.blue()};
    return {color.hue(), color.saturation(), color.value()};
}

// A hue always turns upwards. Grey has none, and takes that of the other end.
void prepareHues(int& start, int& end)
{
    if (start < 0) start = qMax(end, 0);
    if (end < 0) end = start;
    if (end < start) end += 360;
}

bool hasChannel(const CORVFixtureBeam& beam, const CZFLChannel& channel)
{
    return beam.GetFixture()->GetZFLFixture()->ModeHasChannel(&channel);
}

const CZFLChannel* fineChannelOf(const CZFLChannel& channel)
{
    return channel.IsCoarse() ? channel.GetPairChannel() : nullptr;
}

void setOutModePosition(CORVFixture& fixture, const CZFLChannel* channel, int position)
{
    if (!channel) return;
    fixture.SetOutModeValue(channel->GetIndex(), static_cast<short>(position >> 8));
    if (const CZFLChannel* fine = fineChannelOf(*channel))
        fixture.SetOutModeValue(fine->GetIndex(), static_cast<short>(position & 0xFF));
}

} // namespace

BeamEditor::BeamEditor(QList<CORVFixtureBeam*> beams, RampShape fan, bool outMode, LevelGesture& gesture)
    : beams_(std::move(beams)), shape_(fan), outMode_(outMode), gesture_(gesture)
{
}

QVector<int> BeamEditor::fan(int start, int end) const
{
    QVector<int> values;
    for (const short value : generateRamp(ushort(start), ushort(end), beams_.size(), shape_))
        values.append(ushort(value));
    return values;
}

void BeamEditor::setColor(const RangeColor& color, uchar kindOfChange) const
{
    const bool isRgb = kindOfChange >= QControlColorWheel::Red;
    Components start = componentsOf(color.start.isValid() ? color.start : color.end, isRgb);
    Components end = componentsOf(color.end, isRgb);
    if (!isRgb) prepareHues(start[0], end[0]);
    const QVector<int> fans[] = {fan(start[0], end[0]), fan(start[1], end[1]), fan(start[2], end[2])};

    for (int i = 0; i < beams_.size(); ++i) {
        CORVFixtureBeam& beam = *beams_[i];
        Components parts = componentsOf(outMode_ ? beam.GetOutModeColor() : beam.GetColor(), isRgb);
        if (!isRgb && parts[0] < 0) parts[0] = fans[0][i]; // white has no hue, and would stay white
        for (int part = 0; part < 3; ++part)
            if (kindOfChange == QControlColorWheel::Everything || (kindOfChange - 1) % 3 == part)
                parts[part] = fans[part][i];
        const QColor changed =
            isRgb ? QColor(parts[0], parts[1], parts[2]) : QColor::fromHsv(parts[0] % 360, parts[1], parts[2]);
        outMode_ ? beam.SetOutModeColor(changed) : gesture_.setColor(beam, changed);
    }
}

void BeamEditor::setDimmer(const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    for (int i = 0; i < beams_.size(); ++i)
        outMode_ ? beams_[i]->SetOutModeDimmer(levels[i]) : gesture_.setDimmer(*beams_[i], levels[i]);
}

void BeamEditor::setPanTilt(const RangePoint& position, uchar kindOfChange) const
{
    const bool setsPan = kindOfChange != QControlPanTilt::TiltOnly;
    const bool setsTilt = kindOfChange != QControlPanTilt::PanOnly;
    const auto axes =
        static_cast<LevelGesture::Axes>((setsPan ? LevelGesture::Pan : 0) | (setsTilt ? LevelGesture::Tilt : 0));
    const QVector<int> pans = fan(position.start.x(), position.end.x());
    const QVector<int> tilts = fan(position.start.y(), position.end.y());
    for (int i = 0; i < beams_.size(); ++i) {
        CORVFixtureBeam& beam = *beams_[i];
        if (outMode_) {
            // The same place as in the Editor, however the lamp hangs.
            CORVFixture& fixture = *beam.GetFixture();
            const CZFLChannel* panChannel = beam.GetPanTiltChannels().pan;
            const CZFLChannel* tiltChannel = beam.GetPanTiltChannels().tilt;
            if (fixture.IsSwapPanTilt()) std::swap(panChannel, tiltChannel);
            if (setsPan) setOutModePosition(fixture, panChannel, fixture.IsInvertPan() ? 0xFFFF - pans[i] : pans[i]);
            if (setsTilt)
                setOutModePosition(fixture, tiltChannel, fixture.IsInvertTilt() ? 0xFFFF - tilts[i] : tilts[i]);
        } else {
            gesture_.setPanTilt(beam, {pans[i], tilts[i]}, axes);
        }
    }
}

void BeamEditor::setPreset(const CZFLChannel& channel, const CZFLPreset* preset, const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    for (int i = 0; i < beams_.size(); ++i) {
        if (!hasChannel(*beams_[i], channel)) continue;
        CORVFixture& fixture = *beams_[i]->GetFixture();
        if (preset) {
            outMode_ ? fixture.SetOutModePreset(channel, *preset, static_cast<uchar>(value.end))
                     : gesture_.setPreset(fixture, channel, *preset, static_cast<uchar>(levels[i]));
            continue;
        }
        for (const CZFLChannel* half : {&channel, fineChannelOf(channel)}) {
            if (!half) continue;
            outMode_ ? fixture.SetOutModeValue(half->GetIndex(), -1)
                     : gesture_.setLevel(fixture, half->GetIndex(), static_cast<uchar>(levels[i]));
        }
    }
}

void BeamEditor::beamOn() const
{
    for (const CORVFixtureBeam* beam : beams_)
        gesture_.openBeam(*beam);
}

void BeamEditor::reset() const
{
    for (const CORVFixtureBeam* beam : beams_) {
        // In the other tabs, the fixture goes on holding the selected step.
        if (!theApp()->currentShow()->IsRecording()) beam->GetFixture()->OpenBeam(beam->GetIndex());
        beam->GetFixture()->ClearOutMode();
    }
}
