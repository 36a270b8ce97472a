// Sets what the pickers report on a selection of beams, spreading a range over them as a fan. Made for one change, with
// the playback mutex held.
#pragma once

#include "Core/commands/steps/LevelGesture.h"
#include "Core/patch/DmxLevels.h"
#include "widgets/pickers/PickerRanges.h"

#include <QList>

class CORVFixtureBeam;
class CZFLChannel;
class CZFLPreset;

class BeamEditor
{
public:
    BeamEditor(QList<CORVFixtureBeam*> beams, RampShape fan, LevelGesture& gesture);

    // What hasn't moved stays as each beam has it.
    void setColor(const RangeColor& color, ColorPart part) const;
    void setDimmer(const RangeValue& value) const;
    void setPanTilt(const RangePoint& position, PositionPart part) const;
    // Without a preset, the channel's out mode ends.
    void setPreset(const CZFLChannel& channel, const CZFLPreset* preset, const RangeValue& value) const;

    // Lets the light out.
    void beamOn() const;
    // Ends the out modes, and lets the light out where the fixtures don't hold a step; records nothing.
    void reset() const;

private:
    QVector<int> fan(int start, int end) const;
    // An invalid start means no range.
    QVector<QColor> fan(const QColor& start, const QColor& end, ColorPart part) const;

    QList<CORVFixtureBeam*> beams_;
    RampShape shape_;
    LevelGesture& gesture_;
};
