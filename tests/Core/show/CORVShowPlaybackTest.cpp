/*
 * Plays random shows for thousands of ticks and checks that no fading channel jumps. RandomPlayer
 * owns the show and its host: act() does one random thing, and tick() plays one frame, reads from
 * the status text which step plays, and compares the output with the frame before. The two share
 * last_ and setByHand_, by which an action marks that the next frame may differ from the one
 * before; tick() sets both anew once it has checked.
 */
#include "Core/commands/steps/AddStepCommand.h"
#include "Core/commands/steps/ChangeDmxLevelCommand.h"
#include "Core/commands/steps/ChangeStepCommand.h"
#include "Core/commands/steps/DeleteStepCommand.h"
#include "Core/library/CZFLChannel.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/Core/TestHost.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <random>

using namespace ShowBuilder;

namespace {

// A full fade moves 255 / 20 = 12.75 in a tick; two such shares, cut to 25, and 2 for rounding
// allow 27.
constexpr int kFadeTicks = 20;
// A fading level moves by no more than this in a tick, also when the last tick of its step ends the fade early.
constexpr int kMostChange = 2 * 255 / kFadeTicks + 2;

// Somebody who plays, edits and replaces shows at random, between any two ticks. Each frame is compared with the one
// before it and with the step that plays now, and with nothing that the playback remembers.
class RandomPlayer
{
public:
    // random_ has to be seeded first, because replaceShow() already draws from it.
    explicit RandomPlayer(unsigned seed) : random_(seed) { replaceShow(); }

    void act()
    {
        const CORVScene& scene = *show_->GetCurrentScene();
        // Needs a scene with at least one step: upTo(-1) would have no valid range.
        CORVStep* step = scene.GetStep(upTo(scene.GetNumberofStep() - 1));
        switch (upTo(12)) {
        case 0:
            setByHand_ = show_->IsPlaying(); // Live lays its dimmers over a scene that goes on
            return show_->EnterMode(upTo(2));
        case 1:
            if (show_->GetMode() == CORVShow::Editor) show_->IsPlaying() ? show_->Stop() : show_->Play();
            return;
        case 2:
            last_.reset(); // it may be the same scene, which starts behind its first fade
            return show_->SetCurrentScene(show_->GetScene(upTo(show_->GetNumberofScene() - 1)));
        case 3:
            if (!show_->IsPlaying()) show_->SelectStep(step, upTo(1));
            return;
        case 4:
            // last() needs a list that isn't empty, so this counts on a step being selected while
            // the show records.
            if (show_->IsRecording())
                host_->stack.push(new ChangeDmxLevelCommand(show_->GetSelectedSteps().last(), randomValues()));
            return;
        case 5:
            // The place may be one behind the last step, which appends.
            return host_->stack.push(new AddStepCommand(show_->GetCurrentScene(), upTo(scene.GetNumberofStep()), 1));
        case 6: // a scene keeps a step
            if (scene.GetNumberofStep() > 1) host_->stack.push(new DeleteStepCommand(show_->GetCurrentScene(), {step}));
            return;
        case 7:
            // The wait becomes nothing or as long as a fade, so that fades are tested with and
            // without a hold behind them.
            return host_->stack.push(
                new ChangeStepCommand({step}, {step->GetFadeTime(), ORVTime(upTo(1) * kFadeTicks), 100}));
        case 8:
            return host_->stack.undo();
        case 9:
            return host_->stack.redo();
        case 10:
            return setSomethingByHand();
        case 11:
            // One action in 78; with an action in one of eight rounds, that is about one round in
            // 624.
            if (upTo(5) == 0) replaceShow();
            return;
        default:
            show_->SetPlayCycle(upTo(1));
        }
    }

    void tick()
    {
        // Taken for all scenes, since Process() may go on to another one, whose text has to be
        // compared with its own.
        std::map<const CORVScene*, QString> statusBefore;
        for (const CORVScene* scene : show_->GetScenes())
            statusBefore[scene] = scene->GetStatusText();
        show_->Process();
        const CORVScene& scene = *show_->GetCurrentScene();
        // The status may stand still at the end of a scene, whatever happens to its steps.
        const bool isPlayed = show_->IsPlaying() && scene.GetStatusText() != statusBefore[&scene];
        const std::optional<Played> played = isPlayed ? whatPlays(scene) : std::nullopt;
        // The fine byte of a pair runs from 0 to 255 again and again during a fade, so only the
        // coarse one can be held to a limit.
        if (played)
            for (CORVFixture* fixture : show_->GetFixtures())
                for (int channel = 0; channel < fixture->GetNbChannel(); ++channel)
                    if (fixture->GetPatchChannel(channel)->IsFade() && !fixture->GetZFLChannel(channel)->IsFine())
                        check(*fixture, channel, *played);
        // Replaced after the checks, which still need the frame and the step before this one.
        frame_ = frame();
        last_ = played;
        setByHand_ = false;
    }

    // Both ends are included. How a distribution draws is left to the standard library, so a seed
    // repeats its run only with the same one.
    int upTo(int last) { return std::uniform_int_distribution<int>(0, last)(random_); }

private:
    // What the status line says, and the levels of that step.
    struct Played
    {
        // Compared with the next step but not followed later, as the step may have been deleted by
        // then.
        const CORVStep* step;
        bool fades;
        bool isFirstTick;
        // A copy, so that an edit of the step shows as a difference in the next tick.
        CDmxUniverses target;
    };

    static std::optional<Played> whatPlays(const CORVScene& scene)
    {
        const QString status = scene.GetStatusText(); // "001 / 004 -  Fade time 00m00s04 / 00m00s80"
        // The text counts from 1, so "001" is step 0; a text without a number gives index -1.
        const CORVStep* step = scene.GetStep(status.left(3).toInt() - 1);
        if (!step) return std::nullopt;
        // A tick is 0.04 s, so this time in front of the slash marks the first one. Behind the
        // slash stands the whole length.
        return Played{step, status.contains("Fade"), status.contains(" 00m00s04 /"), step->GetDmxData()};
    }

    // What is set by hand in Live counts at once, whatever was put out before.
    int withHand(CORVFixture& fixture, int channel, int level) const
    {
        if (show_->GetMode() != CORVShow::Live) return level;
        const int outMode = fixture.GetPatchChannel(channel)->outMode;
        const int set = fixture.GetOutModeValue(channel);
        // A lowest level of 40 turns 10 into 40 and leaves 200 alone; a fixed 40 replaces both.
        return outMode == CPatchChannel::FixedLevel || (outMode == CPatchChannel::AtLeastLevel && level < set) ? set
                                                                                                               : level;
    }
    int dimmerOver(const CORVFixture& fixture, int channel) const
    {
        // Dimmers set by hand count in Live, on intensity channels; elsewhere 255 leaves level *
        // dimmer / 255 unchanged.
        const bool isDimmed = show_->GetMode() == CORVShow::Live && fixture.GetPatchChannel(channel)->IsIntensity();
        return isDimmed ? fixture.GetOutModeDmx().GetBeamDimmer(0) : 255;
    }

    void check(CORVFixture& fixture, int channel, const Played& played) const
    {
        const CDmxAddr address = fixture.GetAddress() + channel;
        const int dimmer = dimmerOver(fixture, channel);
        const int level = show_->GetOutputValue(address);
        const int target = withHand(fixture, channel, played.target.GetValue(address) * dimmer / 255);
        const bool goesOn = last_ && last_->step == played.step;
        const bool isEdited = goesOn && last_->target.GetValue(address) != played.target.GetValue(address);
        if (!played.fades) {
            EXPECT_EQ(level, target) << "held";
            // A step may start at its level at once if no fade leads to it. Only the passage from
            // its own fade into the hold has to keep the limits below.
            if (!goesOn || !last_->fades) return;
        }
        if (setByHand_ || isEdited) return;
        // A level set by hand can lie above the dimmer, such as 250 over 128. Once it is let go,
        // the fade starts from what the dimmer allows.
        const int from = withHand(fixture, channel, std::min(int(frame_.GetValue(address)), dimmer));
        EXPECT_GE(level, std::min(from, target) - 1) << "channel " << channel << " from " << from << " to " << target;
        EXPECT_LE(level, std::max(from, target) + 1) << "channel " << channel << " from " << from << " to " << target;
        // A fade begins where the light is, so on its first tick only rounding may move the level.
        const int most = played.fades && played.isFirstTick ? 1 : kMostChange;
        EXPECT_LE(std::abs(level - from), most) << "channel " << channel << " from " << from << " to " << target;
    }

    CDmxUniverses frame() const
    {
        CDmxUniverses levels;
        // The three lamps take channels 1 to 9, so the first universe is enough.
        for (int i = 1; i <= CDmxAddr::kChannelsPerUniverse; ++i)
            levels.SetValue(CDmxAddr(i), show_->GetOutputValue(CDmxAddr(i)));
        return levels;
    }

    CFixtureDmxList randomValues()
    {
        CFixtureDmxList values;
        for (CORVFixture* fixture : show_->GetFixtures())
            for (int channel = 0; channel < fixture->GetNbChannel(); ++channel)
                values.SetFixtureValue(fixture, channel, static_cast<uchar>(upTo(255)));
        return values;
    }

    void setSomethingByHand()
    {
        setByHand_ = true;
        CORVFixture* fixture = show_->GetFixtureByIndex(upTo(show_->GetNumberofFixture() - 1));
        if (upTo(1)) return setOutModeDimmer(*fixture->GetFirstBeam(), upTo(255));
        CPatchChannel* channel = fixture->GetPatchChannel(upTo(fixture->GetNbChannel() - 1));
        // Switching the mode also sets the level, so the random level has to come after it.
        show_->SetOutMode(channel, upTo(CPatchChannel::AtLeastLevel));
        if (channel->outMode != CPatchChannel::NoOutMode) show_->SetOutModeValue(channel->address, upTo(255));
    }

    // Each show has the same lamps, with other scenes and other dimmers.
    void replaceShow()
    {
        auto show = std::make_unique<CORVShow>();
        CZFLFixture* rgb =
            show->Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue)}));
        CZFLFixture* head =
            show->Keep(library({coarse(CZFLChannel::Pan, 1), fine(CZFLChannel::Pan, 0), channel(CZFLChannel::Dimmer)}));
        // Each type has three channels, so the growing count gives the addresses 1, 4 and 7.
        for (CZFLFixture* type : {rgb, rgb, head})
            patchFixture(*show, type, CDmxAddr(1 + 3 * show->GetNumberofFixture()));
        setOutModeDimmer(*show->GetFixtureByIndex(0)->GetFirstBeam(), upTo(255));
        // From here on "show" is the old one, null on the first call. It lives until the method
        // ends, because ContinueFrom() reads it and the old undo stack still refers to it.
        std::swap(show, show_);
        for (int i = 0; i < 4; ++i) {
            CORVScene* scene = show_->InsertScene();
            scene->SetName(QString::number(i));
            scene->SetNextScene(QString::number(upTo(3)));
            scene->SetNbLoop(upTo(2));
            scene->SetParamBit2(upTo(2));
            // Scene 0 is switched off and made current below, so entering Live has to look for
            // another.
            scene->SetEnable(i > 0);
            for (int steps = upTo(3); steps >= 0; --steps)
                addStep(scene, kFadeTicks, upTo(1) * kFadeTicks)->SetFixtureDmxList(randomValues());
        }
        show_->SetCurrentScene(show_->GetScene(0));
        if (show) show_->ContinueFrom(*show);
        show_->EnterMode(show ? show->GetMode() : CORVShow::Live);
        // The remembered step belongs to the old show. frame_ is kept, so the new show's fades are
        // measured from the old show's light.
        last_.reset();
        host_.reset(); // its undo stack names the old show
        host_.emplace(show_.get());
    }

    std::mt19937 random_;
    std::unique_ptr<CORVShow> show_;
    // Declared after show_ and therefore destroyed before it, while the show its commands refer to
    // is still there.
    std::optional<TestHost> host_;
    CDmxUniverses frame_; // the last one
    std::optional<Played> last_;
    bool setByHand_ = false;
};

} // namespace

TEST(CORVShowPlaybackTest, noFadeJumpsWhateverTheUserDoes)
{
    for (unsigned seed = 1; seed <= 40; ++seed) {
        RandomPlayer player(seed);
        for (int round = 0; round < 1000; ++round) {
            if (player.upTo(7) == 0) player.act();
            player.tick();
            // Leaves at the first bad frame; seed and round lead back to it.
            if (testing::Test::HasFailure()) FAIL() << "seed " << seed << ", round " << round;
        }
    }
}
