// One timed state of a scene: how long its levels take to fade in and how long they hold, the levels of free channels
// and the values of the fixtures it sets. Belongs to the scene that plays it and to the undo commands that can bring it
// back; guarded with the show by the playback mutex.
#pragma once

#include "Core/patch/CDmxUniverses.h"
#include "Core/patch/CFixtureDmxList.h"
#include "Core/show/ORVTime.h"

#include <memory>
#include <vector>

class CORVScene;
class CORVShow;

// What the user edits of a step.
struct CORVStepParam
{
    ORVTime fadeTime;
    ORVTime waitTime;
    int dimmer = 100;

    bool operator==(const CORVStepParam& other) const
    {
        return fadeTime == other.fadeTime && waitTime == other.waitTime && dimmer == other.dimmer;
    }
};

class CORVStep : public std::enable_shared_from_this<CORVStep>
{
public:
    static constexpr int kDefaultWaitTicks = 25;
    static constexpr int kFullDimmer = 100;

    explicit CORVStep(CORVScene* scene);
    CORVStep(const CORVStep& other) = default;
    CORVStep& operator=(const CORVStep&) = delete;

    // Takes over the other step's times, dimmer, levels and fixture values. Values of fixtures that only this step has
    // stay.
    void Copy(const CORVStep& other);

    // The levels that the step fades to and holds: free channels, and the fixtures in the show over them, dimmed.
    void GetDmxData(CDmxUniverses& levels) const;
    CDmxUniverses GetDmxData() const;
    // The level at one address, without the step's dimmer.
    uchar GetDmxValue(const CDmxAddr& address) const;
    // The fixture is the one that covers the address, null for a free channel.
    void SetDmxValue(const CDmxAddr& address, uchar level, CORVFixture* fixture);

    const CFixtureDmxList& GetFixtureDmx() const { return fixtures_; }
    CFixtureDmxList& GetFixtureDmx() { return fixtures_; }
    // The fixture's values; dark if the step has none.
    const CFixtureDmx& GetFixtureDmx(const CORVFixture* fixture) const;
    void SetFixtureDmx(const CFixtureDmx& values) { fixtures_.SetFixtureDmx(values); }
    void SetFixtureDmxList(const CFixtureDmxList& values) { fixtures_ = values; }
    // One level a channel of the fixture, and one beam's dimmer out of other values.
    void SetFixtureValues(CORVFixture* fixture, const uchar* levels, int count);
    void SetFixtureDimmer(const CFixtureDmx& values, int beam);
    // Levels of the channels that belong to no fixture; 0 where one stands.
    const CDmxUniverses& GetLevels() const { return levels_; }
    CDmxUniverses& GetLevels() { return levels_; }

    const ORVTime& GetFadeTime() const { return fadeTime_; }
    const ORVTime& GetWaitTime() const { return waitTime_; }
    void SetFadeTime(const ORVTime& time) { fadeTime_ = time; }
    void SetWaitTime(const ORVTime& time) { waitTime_ = time; }
    // Percentage that scales intensity channels.
    int GetDimmer() const { return dimmer_; }
    void SetDimmer(int dimmer) { dimmer_ = static_cast<uchar>(dimmer); }
    // Together, fade and wait may last longer than the longest duration that can be edited.
    ORVTime GetTotalTime() const { return ORVTime(GetTotalTicks()); }
    int GetTotalTicks() const { return fadeTime_.toTicks() + waitTime_.toTicks(); }

    void GetParameters(CORVStepParam& parameters) const;
    // A step lasts at least one tick.
    void SetParameters(const CORVStepParam& parameters);

    // Null while the step is outside every scene.
    CORVScene* GetScene() const { return scene_; }
    void SetScene(CORVScene* scene) { scene_ = scene; }

    // Free levels that were left under the show's fixtures become values of these. They would when the file is read.
    void GiveLevelsToFixtures(const CORVShow& show);

private:
    ORVTime fadeTime_;
    ORVTime waitTime_;
    uchar dimmer_ = kFullDimmer;
    CDmxUniverses levels_;
    CFixtureDmxList fixtures_;
    CORVScene* scene_;
};

using CORVStepList = std::vector<std::shared_ptr<CORVStep>>;

// Merges runs of steps whose levels are equal, or differ by no more than the tolerance, into the first step of the run:
// equal ones prolong its wait, similar ones its fade. The others are freed.
CORVStepList mergeSimilarSteps(CORVStepList steps, uchar tolerance);
