// The values of one fixture: the level that goes out on each channel, and each beam's colour and dimmer. A fixture has
// two sets, live and out mode; steps and undo commands hold more. A plain value that is cheap to copy; it refers to the
// fixture and doesn't own it. Those of the show are guarded by the playback mutex.
//
// A beam without a dimmer channel has a dimmer of its own, which scales its intensity channels. It only computes levels
// when it moves or a colour is chosen: a level that is set goes out as it is, whatever the dimmer says. A channel that
// several beams share goes by the brightest of them.
#pragma once

#include "Core/library/BeamLevels.h"
#include "Core/patch/CDmxAddr.h"
#include "Core/patch/MovedPart.h"
#include "Core/patch/Prefetch.h"

#include <QByteArray>
#include <QSharedData>
#include <QVarLengthArray>
#include <QVector>

class CDmxUniverses;
class CORVFixture;
class CZFLChannel;

struct CFixtureBeamState
{
    QColor color = Qt::black; // at full dimmer
    int dimmer = 255;         // its own, if it has no channel for it
};

class CFixtureDmx
{
public:
    static constexpr int kAllChannels = -1;
    static constexpr int kFullDimmer = 255;

    using Channels = QVarLengthArray<const CZFLChannel*, 4>;

    CFixtureDmx() = default;
    explicit CFixtureDmx(CORVFixture* fixture) { SetFixture(fixture); }

    CORVFixture* GetFixture() const { return fixture_; }
    // Sizes the values for the fixture and keeps the levels that are there.
    void SetFixture(CORVFixture* fixture);
    // Whether both are values of the same fixture; levels are not compared.
    bool operator==(const CFixtureDmx& other) const { return fixture_ == other.fixture_; }

    int GetNbChannel() const { return values_->output.size(); }
    // One level a channel; valid until the values change.
    const uchar* GetOutputData() const { return values_->output.constData(); }
    QVector<uchar> GetOutput() const { return {values_->output.begin(), values_->output.end()}; }
    uchar GetOutputValue(int channel) const { return values_->output.at(channel); }
    uchar GetOutputValue(const CDmxAddr& address) const { return GetOutputValue(channelAt(address)); }
    bool IsSameOutput(const CFixtureDmx& other) const;
    // Whether the levels asked for and the dimmers are the same, and so whatever comes out.
    bool HasSameValues(const CFixtureDmx& other) const;

    // A beam whose dimmer is below the level goes on from there, so that no lamp stays dark.
    void SetValue(int channel, uchar level);
    void SetValue(const CDmxAddr& address, uchar level) { SetValue(channelAt(address), level); }
    // The same and leaves the dimmers alone.
    void SetValueOnly(int channel, uchar level);
    // These set all levels, and open the beams' own dimmers.
    void SetAllLevels(uchar level);
    // Missing levels become 0, further ones are ignored.
    void SetValues(const uchar* levels, int count);
    // The levels of the fixture's channels from the address on.
    void SetValuesFrom(const CDmxUniverses& levels, const CDmxAddr& address);

    // The colour at full dimmer.
    QColor GetBeamColor(int beam) const { return values_->beams.at(beam).color; }
    // The same, but black, with its hue, while the beam's own dimmer is closed.
    QColor GetSeenColor(int beam) const;
    int GetBeamDimmer(int beam) const { return values_->beams.at(beam).dimmer; }
    // These two return the channels that were set; the fine byte of a pair goes with its coarse one.
    // Through the beam's dimmer channel, or its own dimmer.
    Channels SetBeamDimmer(int level, int beam);
    // Through the colour-mixing channels, or the preset of the colour wheels that comes nearest.
    Channels SetBeamColor(const QColor& color, int beam);
    // The same for a colour that the user chooses: it is seen, so the beam's own dimmer opens if it was closed.
    Channels ChooseBeamColor(const QColor& color, int beam);
    // The same for a part of the colour: the beam keeps the rest of its own, and its mix while only the brightness
    // moves.
    Channels MoveBeamColor(const QColor& color, ColorPart part, int beam);
    // Gives the beam the colour, and the mix, that it has in other values of the fixture.
    void CopyBeamColor(const CFixtureDmx& other, int beam);
    // Opens the beam's own dimmer and leaves the light as it is: its colour becomes the one that goes out.
    void TakeDimmerIntoColor(int beam);
    // Sets the beam's dimmer, shutter, iris and colours so that light comes out.
    void OpenBeam(int beam);
    // Takes the beams' colours from the levels. A single level that is set does so by itself.
    void UpdateBeamColor(int channel = kAllChannels);
    void UpdateBeamColorOf(int beam) { values_->beams[beam].color = colorOf(values_->full, beam).mean(); }
    // The colour that goes out, dimmed by the beam's own dimmer.
    SplitColor GetOutputColor(int beam) const { return colorOf(values_->output, beam); }

    // Whether a beam's own dimmer is below full.
    bool IsDimmed() const;
    // What the beams' own dimmers leave of a level on the channel; and the way back, as far as there is one: the lowest
    // level that comes out as this one.
    uchar Dimmed(int channel, int level) const { return static_cast<uchar>(level * dimmerOf(channel) / kFullDimmer); }
    uchar Undimmed(int channel, int level) const;
    // Computes the levels of dimmed beams anew, after a channel has become an intensity channel or ceased to be one.
    void UpdateOutput();
    // What a file has to keep besides the levels; empty while all dimmers are open.
    QByteArray GetDimming() const;
    void SetDimming(const QByteArray& dimming);

    // Asks the processor for the values ahead of their use.
    void Prefetch() const { prefetch(values_.constData()); }

private:
    // A show holds these by the million, so those of a usual fixture take a single allocation.
    using Levels = QVarLengthArray<uchar, 16>;
    struct Values : QSharedData
    {
        Levels output;
        Levels full; // with the beams' own dimmers open
        QVarLengthArray<CFixtureBeamState, 1> beams;
    };

    int channelAt(const CDmxAddr& address) const;
    void openDimmers();
    int dimmerOf(int channel) const;
    void raiseDimmer(int beam, int level);
    void setOwnDimmer(int beam, int level);
    void setFullLevel(int channel, uchar level);
    // Returns the channels.
    Channels setColorLevels(const ChannelLevels& levels, int beam);
    bool hasUsualMix(const QColor& color, int beam) const;
    Channels scaleColor(int from, int to, int beam);
    SplitColor colorOf(const Levels& levels, int beam) const;

    CORVFixture* fixture_ = nullptr;
    QSharedDataPointer<Values> values_{new Values}; // shared by copies until one of them changes
};
Q_DECLARE_TYPEINFO(CFixtureDmx, Q_MOVABLE_TYPE);
