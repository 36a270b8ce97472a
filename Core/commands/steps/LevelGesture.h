// A change of levels by hand, from the first movement of a fader, picker or pad to its end. What it sets goes into the
// live values at once. The end records exactly that into all selected steps, and nothing else that the fixtures hold.
// Over a playing scene, in the Live tab, it sets out modes instead, and nothing is recorded.
// Faders, keys and the scene builder all change the show through this class. It refers to the show's fixtures: end it
// before the show goes. GUI thread, with the playback mutex held.
#pragma once

#include "Core/commands/steps/FixtureGesture.h"
#include "Core/patch/CDmxAddr.h"
#include "Core/patch/CFixtureDmxList.h"

#include <QList>
#include <QPoint>
#include <QPointer>

#include <map>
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

    // Whether a change by hand takes the place of a playing scene: in the Live tab, if LTP is allowed. Where it isn't,
    // only channels that have an out mode already follow.
    static bool overridesScene();

    // A fader: of the fixture that covers the address, with the fine byte as it is, or of the free channel.
    void setFader(const CDmxAddr& address, uchar level);
    void setLevel(CORVFixture& fixture, int channel, uchar level);
    // A level of one of the channel's presets, which it puts in force.
    void setPreset(CORVFixture& fixture, const CZFLChannel& channel, const CZFLPreset& preset, uchar level);
    // Through whatever channels the beam has for it. The other parts stay what the beam has of its own in each step.
    void setColor(const CORVFixtureBeam& beam, const QColor& color, ColorPart part = ColorPart::Whole);
    // The same from the picker of a fader: no dimmer is shown there, so none may keep the colour dark.
    void setFaderColor(const CORVFixtureBeam& beam, const QColor& color, ColorPart part = ColorPart::Whole);
    void setDimmer(const CORVFixtureBeam& beam, int level);
    void setPanTilt(const CORVFixtureBeam& beam, const QPoint& position, PositionPart part = PositionPart::Both);
    // Lets the light out.
    void openBeam(const CORVFixtureBeam& beam);

    // Records with one undo command; consecutive ones on the same steps merge. Nothing happens in the tabs that don't
    // record, while a scene plays, or if all steps have these levels.
    void record();

    // For colours that are tried in a dialog: until the trial ends, or the dialog is gone, nothing is recorded, whoever
    // ends a change meanwhile. Dropped, they leave every level as it was.
    void beginTrial(QObject* dialog);
    void endTrial() { trial_.clear(); }
    void dropColors();

private:
    void set(CORVFixture& fixture, FixtureGesture::Change change);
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

    std::vector<FixtureGesture> fixtures_;
    CFixtureDmxList::Places places_; // in that list
    std::map<CDmxAddr, uchar> freeLevels_;
    QPointer<QObject> trial_;
};
