#include "scenebuilder/panels/presets/BeamEditor.h"

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CFixtureDmxList.h"
#include "Core/patch/CORVFixture.h"
#include "scenebuilder/panels/presets/Recording.h"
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

// Takes the levels that were set last, whether a tick has put them out or not.
void recordBothBytes(CORVFixture* fixture, const CZFLChannel* channel, CFixtureDmxList& values)
{
    if (!channel) return;
    for (const CZFLChannel* half : {channel, fineChannelOf(*channel)})
        if (half) values.SetFixtureValue(fixture, half->GetIndex(), fixture->GetDmxValue(half));
}

} // namespace

BeamEditor::BeamEditor(QList<CORVFixtureBeam*> beams, RampShape fan, bool outMode)
    : beams_(std::move(beams)), shape_(fan), outMode_(outMode)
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
        for (int part = 0; part < 3; ++part)
            if (kindOfChange == QControlColorWheel::Everything || (kindOfChange - 1) % 3 == part)
                parts[part] = fans[part][i];
        const QColor changed =
            isRgb ? QColor(parts[0], parts[1], parts[2]) : QColor::fromHsv(parts[0] % 360, parts[1], parts[2]);
        outMode_ ? beam.SetOutModeColor(changed) : beam.SetColor(changed);
    }
}

void BeamEditor::setDimmer(const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    for (int i = 0; i < beams_.size(); ++i)
        outMode_ ? beams_[i]->SetOutModeDimmer(levels[i]) : beams_[i]->SetDimmer(levels[i]);
}

void BeamEditor::setPanTilt(const RangePoint& position, uchar kindOfChange) const
{
    const bool setsPan = kindOfChange != QControlPanTilt::TiltOnly;
    const bool setsTilt = kindOfChange != QControlPanTilt::PanOnly;
    const QVector<int> pans = fan(position.start.x(), position.end.x());
    const QVector<int> tilts = fan(position.start.y(), position.end.y());
    for (int i = 0; i < beams_.size(); ++i) {
        CORVFixtureBeam& beam = *beams_[i];
        if (outMode_) {
            if (setsPan) setOutModePosition(*beam.GetFixture(), beam.GetPanTiltChannels().pan, pans[i]);
            if (setsTilt) setOutModePosition(*beam.GetFixture(), beam.GetPanTiltChannels().tilt, tilts[i]);
        } else {
            const QPoint now = beam.GetPanTilt();
            beam.SetPanTilt(setsPan ? pans[i] : now.x(), setsTilt ? tilts[i] : now.y());
        }
    }
}

void BeamEditor::setChannel(const CZFLChannel& channel, bool hasPreset, const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    for (int i = 0; i < beams_.size(); ++i) {
        if (!hasChannel(*beams_[i], channel)) continue;
        CORVFixture& fixture = *beams_[i]->GetFixture();
        if (outMode_) {
            fixture.SetOutModeValue(channel.GetIndex(), static_cast<short>(hasPreset ? value.end : -1));
            continue;
        }
        // Stretched to 16 bits, a level has the same value in both bytes.
        for (const CZFLChannel* half : {&channel, fineChannelOf(channel)})
            if (half) fixture.SetDmxValue(half->GetIndex(), static_cast<uchar>(levels[i]));
    }
}

void BeamEditor::recordColor() const
{
    recordIntoSteps(beams_, [](const CORVFixtureBeam& beam, CFixtureDmxList& values) {
        values.SetFixtureColor(beam.GetFixture(), beam.GetColor(), beam.GetIndex());
    });
}

void BeamEditor::recordDimmer() const
{
    recordIntoSteps(beams_, [](const CORVFixtureBeam& beam, CFixtureDmxList& values) {
        // The levels themselves: converted to a dimmer and back they could be one lower.
        if (beam.GetDimmerChannel())
            recordBothBytes(beam.GetFixture(), beam.GetDimmerChannel(), values);
        else
            values.SetFixtureDimmer(beam.GetFixture(), beam.GetDimmer(), beam.GetIndex());
    });
}

void BeamEditor::recordPanTilt() const
{
    recordIntoSteps(beams_, [](const CORVFixtureBeam& beam, CFixtureDmxList& values) {
        recordBothBytes(beam.GetFixture(), beam.GetPanTiltChannels().pan, values);
        recordBothBytes(beam.GetFixture(), beam.GetPanTiltChannels().tilt, values);
    });
}

void BeamEditor::recordChannel(const CZFLChannel& channel) const
{
    recordIntoSteps(beams_, [&channel](const CORVFixtureBeam& beam, CFixtureDmxList& values) {
        if (hasChannel(beam, channel)) recordBothBytes(beam.GetFixture(), &channel, values);
    });
}

void BeamEditor::beamOn() const
{
    for (const CORVFixtureBeam* beam : beams_)
        beam->GetFixture()->OpenBeam(beam->GetIndex());
    recordLiveValues(beams_);
}

void BeamEditor::reset() const
{
    for (const CORVFixtureBeam* beam : beams_) {
        beam->GetFixture()->OpenBeam(beam->GetIndex());
        beam->GetFixture()->ClearOutMode();
    }
}
