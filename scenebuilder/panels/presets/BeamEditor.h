// Sets what the pickers report on a selection of beams, spreading a range over them as a fan, and records it. Made for
// one change, with the playback mutex held.
#pragma once

#include "Core/patch/DmxLevels.h"
#include "widgets/pickers/PickerRanges.h"

#include <QList>

class CORVFixtureBeam;
class CZFLChannel;

class BeamEditor
{
public:
    // With `outMode`, levels are laid over the playing scene; otherwise they become live values.
    BeamEditor(QList<CORVFixtureBeam*> beams, RampShape fan, bool outMode);

    // The kinds are the pickers' own: what isn't changed stays as each beam has it.
    void setColor(const RangeColor& color, uchar kindOfChange) const;
    void setDimmer(const RangeValue& value) const;
    void setPanTilt(const RangePoint& position, uchar kindOfChange) const;
    // Without a preset, the channel's out mode ends.
    void setChannel(const CZFLChannel& channel, bool hasPreset, const RangeValue& value) const;

    void recordColor() const;
    void recordDimmer() const;
    void recordPanTilt() const;
    void recordChannel(const CZFLChannel& channel) const;

    // Lets the light out, and records that.
    void beamOn() const;
    // Lets the light out and ends the out modes; records nothing.
    void reset() const;

private:
    QVector<int> fan(int start, int end) const;

    QList<CORVFixtureBeam*> beams_;
    RampShape shape_;
    bool outMode_;
};
