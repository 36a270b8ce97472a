// The values of one fixture: the level asked for on each channel, the level put out after the beam dimmers, and each
// beam's colour and dimmer. A fixture has two sets, live and out mode; steps and undo commands hold more. A plain value
// that is cheap to copy; it refers to the fixture and doesn't own it. Those of the show are guarded by the playback
// mutex.
#pragma once

#include "Core/patch/CDmxAddr.h"
#include "Core/patch/Prefetch.h"

#include <QColor>
#include <QSharedData>
#include <QVarLengthArray>
#include <QVector>

class CDmxUniverses;
class CORVFixture;
class CZFLChannel;

struct CFixtureBeamState
{
    QColor color = Qt::black; // what the beam looks like on the screen
    int dimmer = 255;
};

class CFixtureDmx
{
public:
    static constexpr int kAllBeams = 255;
    static constexpr int kAllChannels = -1;

    using Channels = QVarLengthArray<const CZFLChannel*, 4>;

    CFixtureDmx() = default;
    explicit CFixtureDmx(CORVFixture* fixture) { SetFixture(fixture); }

    CORVFixture* GetFixture() const { return fixture_; }
    // Sizes the values for the fixture and keeps the levels that are there.
    void SetFixture(CORVFixture* fixture);
    // Whether both are values of the same fixture; levels are not compared.
    bool operator==(const CFixtureDmx& other) const { return fixture_ == other.fixture_; }

    int GetNbChannel() const { return values_->requested.size(); }
    // One level a channel; valid until the values change.
    const uchar* GetOutputData() const { return values_->output.constData(); }
    QVector<uchar> GetOutput() const { return {values_->output.begin(), values_->output.end()}; }
    uchar GetOutputValue(int channel) const { return values_->output.at(channel); }
    uchar GetOutputValue(const CDmxAddr& address) const { return GetOutputValue(channelAt(address)); }
    uchar GetRequestedValue(int channel) const { return values_->requested.at(channel); }
    bool IsSameOutput(const CFixtureDmx& other) const;

    void SetValue(int channel, uchar level);
    void SetValue(const CDmxAddr& address, uchar level) { SetValue(channelAt(address), level); }
    void SetAllLevels(uchar level);
    // Missing levels become 0, further ones are ignored.
    void SetValues(const uchar* levels, int count);
    // The levels of the fixture's channels from the address on.
    void SetValuesFrom(const CDmxUniverses& levels, const CDmxAddr& address);

    QColor GetBeamColor(int beam) const { return values_->beams.at(beam).color; }
    int GetBeamDimmer(int beam) const { return values_->beams.at(beam).dimmer; }
    // These two return the channels that were set; the fine byte of a pair goes with its coarse one.
    // Through the beam's dimmer channel; a beam without one gets a dimmer of its own that scales its intensity
    // channels.
    Channels SetBeamDimmer(int level, int beam);
    // Through the colour-mixing channels, or the preset of the colour wheels that comes nearest in hue.
    Channels SetBeamColor(const QColor& color, int beam);
    // Only what is shown; no level changes.
    void SetBeamColorOnly(const QColor& color, int beam) { values_->beams[beam].color = color; }

    // Compute the output levels from those asked for, and the beams' colours from the output levels.
    void UpdateOutput(int channel = kAllChannels);
    void UpdateBeamColor(int channel = kAllChannels);
    // The colour that the output levels give the beam.
    QColor ComputeBeamColor(int beam) const;

    // Asks the processor for the values ahead of their use.
    void Prefetch() const { prefetch(values_.constData()); }

private:
    int channelAt(const CDmxAddr& address) const;
    uchar scaled(int channel, int beam) const;
    Channels setColorWheels(const QColor& color);

    // A show holds these by the million, so those of a usual fixture take a single allocation.
    using Levels = QVarLengthArray<uchar, 16>;
    struct Values : QSharedData
    {
        Levels requested;
        Levels output;
        QVarLengthArray<CFixtureBeamState, 1> beams;
    };

    CORVFixture* fixture_ = nullptr;
    QSharedDataPointer<Values> values_{new Values}; // shared by copies until one of them changes
};
Q_DECLARE_TYPEINFO(CFixtureDmx, Q_MOVABLE_TYPE);
