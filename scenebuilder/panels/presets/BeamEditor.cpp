/*
 * Spreads one setting over a list of beams: a range becomes a fan with one value for each beam, in
 * the order of the list, and the values go out through the gesture. Colours are fanned part by
 * part, pan and tilt each on their own. Where levels override the scene, setPreset writes to the
 * fixture's out mode or uses one level for all beams instead.
 */
#include "scenebuilder/panels/presets/BeamEditor.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "app/ORV.h"

namespace {

// The ends of a part's fan. A hue always turns upwards; grey has none, and takes that of the other end.
std::pair<int, int> endsOf(const QColor& start, const QColor& end, ColorPart part)
{
    int from = partOf(start, part);
    int to = partOf(end, part);
    if (part != ColorPart::Hue) return {from, to};
    // QColor reports a hue of -1 for grey. If both ends are grey, they end up with the same value
    // and the hue does not turn.
    if (start.hsvHue() < 0) from = to;
    if (end.hsvHue() < 0) to = from;
    // From 350 to 10 becomes 350 to 370, and the caller takes the values modulo 360: a value of
    // 365 turns into 5. From 200 to 100 runs up to 460, through red.
    return {from, to < from ? to + 360 : to};
}

bool hasChannel(const CORVFixtureBeam& beam, const CZFLChannel& channel)
{
    return beam.GetFixture()->GetZFLFixture()->ModeHasChannel(&channel);
}

// Null if the channel is not the coarse half of a pair.
const CZFLChannel* fineChannelOf(const CZFLChannel& channel)
{
    return channel.IsCoarse() ? channel.GetPairChannel() : nullptr;
}

} // namespace

BeamEditor::BeamEditor(QList<CORVFixtureBeam*> beams, RampShape fan, LevelGesture& gesture)
    : beams_(std::move(beams)), shape_(fan), gesture_(gesture)
{
}

QVector<int> BeamEditor::fan(int start, int end) const
{
    QVector<int> values;
    // The ramp has 16 bits and comes back signed. The cast undoes that: 40000 arrives as -25536
    // and is 40000 again. Both ends therefore have to lie between 0 and 65535.
    for (const short value : generateRamp(ushort(start), ushort(end), beams_.size(), shape_))
        values.append(ushort(value));
    return values;
}

QVector<QColor> BeamEditor::fan(const QColor& start, const QColor& end, ColorPart part) const
{
    QVector<QColor> colors(beams_.size(), end);
    // Without a valid start there is no range, and all beams get the end colour.
    if (!start.isValid() || start == end) return colors;
    const bool isRgb = part == ColorPart::Red || part == ColorPart::Green || part == ColorPart::Blue;
    constexpr ColorPart kRgb[] = {ColorPart::Red, ColorPart::Green, ColorPart::Blue};
    constexpr ColorPart kHsv[] = {ColorPart::Hue, ColorPart::Saturation, ColorPart::Brightness};
    // All three parts of the colour model are fanned, not only the one being edited. That one just
    // decides the model: red, green and blue mix in RGB, everything else in HSV.
    for (const ColorPart each : isRgb ? kRgb : kHsv) {
        const auto [from, to] = endsOf(start, end, each);
        const QVector<int> values = fan(from, to);
        for (int i = 0; i < colors.size(); ++i)
            setPart(colors[i], each, each == ColorPart::Hue ? values[i] % 360 : values[i]);
    }
    return colors;
}

void BeamEditor::setColor(const RangeColor& color, ColorPart part) const
{
    const QVector<QColor> colors = fan(color.start, color.end, part);
    // A fan of brightness has a place for dark lamps, too.
    const bool lightsAll = part == ColorPart::Brightness && color.start.isValid() && color.start != color.end;
    for (int i = 0; i < beams_.size(); ++i) {
        if (lightsAll) gesture_.setColor(*beams_[i], colors[i], ColorPart::Light);
        gesture_.setColor(*beams_[i], colors[i], part);
    }
}

void BeamEditor::setDimmer(const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    for (int i = 0; i < beams_.size(); ++i)
        gesture_.setDimmer(*beams_[i], levels[i]);
}

void BeamEditor::setPanTilt(const RangePoint& position, PositionPart part) const
{
    const QVector<int> pans = fan(position.start.x(), position.end.x());
    const QVector<int> tilts = fan(position.start.y(), position.end.y());
    for (int i = 0; i < beams_.size(); ++i)
        gesture_.setPanTilt(*beams_[i], {pans[i], tilts[i]}, part);
}

void BeamEditor::setPreset(const CZFLChannel& channel, const CZFLPreset* preset, const RangeValue& value) const
{
    const QVector<int> levels = fan(value.start, value.end);
    const bool isOverScene = LevelGesture::overridesScene();
    for (int i = 0; i < beams_.size(); ++i) {
        // A beam without the channel is skipped but keeps its place in the fan: if the second of
        // three lacks it, the third still gets levels[2].
        if (!hasChannel(*beams_[i], channel)) continue;
        CORVFixture& fixture = *beams_[i]->GetFixture();
        if (preset) {
            // Over the scene there is no fan: each beam gets the end value.
            const int level = isOverScene ? value.end : levels[i];
            gesture_.setPreset(fixture, channel, *preset, static_cast<uchar>(level));
            continue;
        }
        // Without a preset, the coarse and the fine half get the same level, so that 255 reaches
        // the very top of the pair, 65535.
        for (const CZFLChannel* half : {&channel, fineChannelOf(channel)}) {
            if (!half) continue;
            if (isOverScene)
                fixture.SetOutModeValue(half->GetIndex(), -1);
            else
                gesture_.setLevel(fixture, half->GetIndex(), static_cast<uchar>(levels[i]));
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
        // This acts on the whole fixture, while OpenBeam is given a single beam of it.
        beam->GetFixture()->ClearOutMode();
    }
}
