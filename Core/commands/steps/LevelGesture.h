// A change of levels by hand, from the first movement of a fader, picker or pad to its end. What it sets goes into the
// live values at once. The end records exactly that into all selected steps, and nothing else that the fixtures hold.
// Faders, keys and the scene builder all change the show through this class. It refers to the show's fixtures: end it
// before the show goes. GUI thread, with the playback mutex held.
#pragma once

#include "Core/patch/CDmxAddr.h"
#include "Core/patch/CFixtureDmxList.h"

#include <QColor>
#include <QList>
#include <QPoint>

#include <map>
#include <memory>
#include <vector>

class CORVFixture;
class CORVFixtureBeam;
class CORVStep;
class CZFLChannel;
class CZFLPreset;

class LevelGesture
{
public:
    // The one that everybody in the program shares. Whoever ends first records what all have changed: otherwise the
    // lights that another hand is moving would fall back to the step.
    static LevelGesture& current();

    // A fader: of the fixture that covers the address, with the fine byte as it is, or of the free channel.
    void setFader(const CDmxAddr& address, uchar level);
    void setLevel(CORVFixture& fixture, int channel, uchar level);
    // A level of one of the channel's presets, which it puts in force.
    void setPreset(CORVFixture& fixture, const CZFLChannel& channel, const CZFLPreset& preset, uchar level);
    // Through whatever channels the beam has for it.
    void setColor(const CORVFixtureBeam& beam, const QColor& color);
    void setDimmer(const CORVFixtureBeam& beam, int level);
    // Both axes or one; the other stays what each step has.
    enum Axes { Pan = 1, Tilt = 2, PanAndTilt = 3 };
    void setPanTilt(CORVFixtureBeam& beam, const QPoint& position, Axes axes = PanAndTilt);
    // Lets the light out.
    void openBeam(const CORVFixtureBeam& beam);

    // Records with one undo command; consecutive ones on the same steps merge. Nothing happens in the tabs that don't
    // record, while a scene plays, or if all steps have these levels.
    void record();

private:
    // Steps get the change as the live values got it, so that each keeps what the beam has besides.
    struct Change
    {
        enum Kind { Level, Preset, Color, Dimmer, Opening };
        Kind kind;
        int index; // of the channel or the beam
        QColor color;
        int level;
        // Those that a colour has set. Where a wheel has nothing like it, that is none.
        CFixtureDmx::Channels colored = {};
        const CZFLPreset* preset = nullptr;

        CFixtureDmx::Channels applyTo(CFixtureDmx& values) const;
        bool replaces(const Change& earlier) const;
    };
    struct ChangedFixture
    {
        std::shared_ptr<CORVFixture> fixture; // undo may take it out of the show meanwhile
        std::vector<Change> changes;
    };

    void set(CORVFixture& fixture, Change change);
    // For a channel that has its level already.
    void keepLevel(CORVFixture& fixture, const CZFLChannel* channel);
    // Steps that were made from each other share their values. So do the changed ones: of each fixture, those that were
    // changed last are kept with what they were before.
    struct Changed
    {
        CFixtureDmx before;
        CFixtureDmx after;
    };
    CFixtureDmxList changedValues(const CORVStep& step, std::vector<Changed>& last) const;

    std::vector<ChangedFixture> fixtures_;
    CFixtureDmxList::Places places_; // in that list
    std::map<CDmxAddr, uchar> freeLevels_;
};
