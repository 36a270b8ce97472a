/*
 * Pushes edit commands onto a QUndoStack that works on a real show and checks that undo and redo
 * bring back its state, down to the same objects in memory. The first test lets RandomUser choose
 * the edits and compares the text of describe() with the one noted for the same stack index. The
 * second runs such edits to find objects that stay in memory too long. The tests after them pin
 * down single commands with exact addresses, names, step orders and output levels.
 */
#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/AddUniversCommand.h"
#include "Core/commands/fixtures/ChangeFixtureAddressCommand.h"
#include "Core/commands/fixtures/ChangeFixtureCommand.h"
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "Core/commands/fixtures/DeleteUniversCommand.h"
#include "Core/commands/scenes/AddSceneCommand.h"
#include "Core/commands/scenes/ChangePositionSceneCommand.h"
#include "Core/commands/scenes/ChangeSceneCommand.h"
#include "Core/commands/scenes/DeleteSceneCommand.h"
#include "Core/commands/steps/AddStepCommand.h"
#include "Core/commands/steps/ChangeDimmerCommand.h"
#include "Core/commands/steps/ChangeDmxLevelCommand.h"
#include "Core/commands/steps/ChangeStepCommand.h"
#include "Core/commands/steps/DeleteStepCommand.h"
#include "Core/commands/steps/GenerateEffectCommand.h"
#include "Core/commands/steps/PasteStepCommand.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/Core/ShowRules.h"
#include "tests/Core/TestHost.h"

#include <QLocale>
#include <QThreadPool>
#include <QUndoStack>

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace ShowBuilder;

namespace {

// The order of the members counts. The library fixtures and host need show to exist before them,
// and the stack, declared last, is destroyed first, so its commands go while the show they refer
// to is still there.
class ShowCommandTest : public testing::Test
{
protected:
    // The stack takes ownership and calls redo() at once. The pointer may be invalid afterwards,
    // since the stack deletes a command that merges into the one before it or declares itself
    // obsolete.
    void push(QUndoCommand* command) { stack.push(command); }

    // A scene of so many steps that can be told apart by their dimmers.
    CORVScene* sceneWithSteps(int count)
    {
        CORVScene* scene = show.InsertScene();
        for (int i = 0; i < count; ++i)
            addStep(scene, 0, 1)->SetDimmer(i);
        show.SetCurrentScene(scene);
        return scene;
    }
    // Turns the order of the steps into plain numbers: sceneWithSteps(5) gives 0, 1, 2, 3, 4, and
    // once steps 1, 3 and 4 are deleted, 0, 2 remain.
    static QVector<int> dimmers(const CORVScene* scene)
    {
        QVector<int> dimmers;
        for (const CORVStep* step : scene->GetSteps())
            dimmers.append(step->GetDimmer());
        return dimmers;
    }

    CORVShow show;
    CZFLFixture* wash = show.Keep(dimmedRgb());
    CZFLFixture* bar = show.Keep(twoPixels());
    CZFLFixture* head = show.Keep(library({channel(CZFLChannel::Pan), channel(CZFLChannel::Tilt)}, 1, "Maker/Head"));
    TestHost host{&show};
    QUndoStack stack;
};

// Everything that undo has to bring back. Objects are named by their addresses in memory: they must be the same ones.
QStringList describe(const CORVShow& show)
{
    const auto pointer = [](const void* object) { return QString::number(reinterpret_cast<quintptr>(object), 16); };
    QStringList state;
    for (const CORVFixture* fixture : show.GetFixtures()) {
        state << QStringList{pointer(fixture), fixture->GetName(), fixture->GetAddress().ToString(),
                             fixture->GetShortcut(), QString::number(fixture->GetPosition().x())}
                     .join('|');
        for (int i = 0; i < fixture->GetNbChannel(); ++i) {
            // Checked on the side whenever a state is described: each channel of a fixture must
            // lead back to it through the address lookup, and its patch channels must count up
            // from its start address.
            EXPECT_EQ(show.GetFixtureByAddress(fixture->GetAddress() + i), fixture);
            EXPECT_EQ(fixture->GetPatchChannel(i)->address, fixture->GetAddress() + i);
        }
    }
    // One letter for each patch channel, 'a' for colour 0 and 'h' for colour 7, one universe after
    // the other. A universe that comes or goes changes the length of the text, so it is noticed
    // too.
    QString colors;
    for (int universe = 0; universe < show.GetNbUnivers(); ++universe)
        for (const CPatchChannel* channel : show.GetUniverseChannels(universe))
            colors += QChar('a' + channel->color);
    state << colors;
    for (const CORVScene* scene : show.GetScenes()) {
        state << QStringList{pointer(scene), scene->GetName(), scene->GetNextScene(),
                             QString::number(scene->GetNbLoop()), QString::number(scene->IsEnable())}
                     .join('|');
        for (const CORVStep* step : scene->GetSteps()) {
            EXPECT_EQ(step->GetScene(), scene);
            QStringList values;
            // Values of fixtures that are not patched stay out of the text, so two states that
            // differ just in them count as equal.
            for (const CFixtureDmx& entry : step->GetFixtureDmx())
                if (entry.GetFixture()->IsPatched()) {
                    values << pointer(entry.GetFixture());
                    for (const uchar level : entry.GetOutput())
                        values.last() += ',' + QString::number(level);
                }
            // Sorting takes out the order in which the step lists its fixtures. The hashes of the
            // universes are appended afterwards, because their order does carry meaning.
            values.sort();
            for (int universe = 0; universe < CDmxUniverses::kInitialCount; ++universe)
                values << QString::number(qHashBits(step->GetLevels().GetUniverse(universe), 512));
            state << QStringList{pointer(step), QString::number(step->GetDimmer()),
                                 QString::number(step->GetTotalTicks()), values.join(' ')}
                         .join('|');
        }
    }
    return state;
}

// Edits a show as a restless user would.
class RandomUser
{
public:
    // The same seed gives the same run of edits on the same show, which makes a failure
    // repeatable. This holds within one standard library: the numbers of mt19937 are fixed by the
    // standard, but what std::shuffle and uniform_int_distribution make of them is not.
    RandomUser(CORVShow& show, const QList<CZFLFixture*>& library, unsigned seed)
        : show_(show), library_(library), random_(seed)
    {
    }

    // Both ends are included, so upTo(3) == 0 holds one time in four on average. The distribution
    // does not allow a negative last.
    int upTo(int last) { return std::uniform_int_distribution<int>(0, last)(random_); }

    // Null when the edit makes no sense at the moment.
    QUndoCommand* edit()
    {
        // The scene is picked before the kind of edit is known, so the show must hold at least one
        // scene whenever this is called.
        CORVScene* scene = oneOf(show_.GetScenes());
        const int place = show_.GetScenes().indexOf(scene);
        // Eighteen numbers choose the edit: 7 and 8 both change levels, which makes that edit
        // twice as likely as the others, and 17 falls to the default.
        switch (upTo(17)) {
        case 0:
            return new AddFixtureCommand(oneOf(library_), address(), 1, 1 + upTo(4));
        case 1:
            return new AddFixtureCommand(someFixtures(), address(), 1);
        case 2:
            return new DeleteFixtureCommand(someFixtures());
        case 3:
            return moveFixture();
        case 4:
            return changeFixture();
        case 5:
            return show_.GetNbUnivers() < 4 ? new AddUniversCommand(show_.GetNbUnivers()) : nullptr;
        case 6:
            return new DeleteUniversCommand(upTo(show_.GetNbUnivers() - 1));
        case 7:
        case 8:
            // Steps and values belong together by position, so both are drawn from the same
            // selection: one list of values for each selected step, in the same order.
            return new ChangeDmxLevelCommand(show_.GetSelectedSteps(), newValues(show_.GetSelectedSteps()),
                                             freeLevels());
        case 9:
            return new ChangeDimmerCommand(show_.GetSelectedSteps(), newValues(show_.GetSelectedSteps()));
        case 10: {
            auto added = std::make_unique<CORVScene>();
            added->Copy(*scene);
            return new AddSceneCommand(std::move(added), upTo(show_.GetNumberofScene()));
        }
        case 11:
            return new DeleteSceneCommand(scene, place);
        case 12:
            return new ChangePositionSceneCommand(place, upTo(show_.GetNumberofScene() - 1));
        case 13: {
            CORVSceneParam parameters;
            scene->GetParameters(parameters);
            // With 26 possible names, two scenes soon ask for the same one. The test then checks
            // that each name still leads to a single scene.
            parameters.name = QString(QChar('A' + upTo(25)));
            parameters.nextScene = oneOf(show_.GetScenes())->GetName();
            // With fewer than two playable scenes the random choice is overruled and the scene is
            // enabled, since switching off the last one would leave nothing to play.
            parameters.enabled = upTo(1) || show_.GetNumberofScene(true) < 2;
            return new ChangeSceneCommand(place, parameters);
        }
        case 14:
            return new AddStepCommand(scene, upTo(scene->GetNumberofStep()), 1 + upTo(2));
        case 15:
            return new DeleteStepCommand(scene, someSteps(*scene));
        case 16:
            // Pasted steps go behind the given index, hence a range from -1 to the last index
            // instead of 0 to the count. The cast is needed because the two command types have no
            // common type that the conditional operator could find by itself.
            return upTo(1)
                       ? static_cast<QUndoCommand*>(
                             new PasteStepCommand(scene, someSteps(*scene), upTo(scene->GetNumberofStep()) - 1))
                       : new GenerateEffectCommand(scene, copies(*scene), scene->GetStepIndex(scene->GetCurrentStep()));
        default:
            return new ChangeStepCommand(someSteps(*scene),
                                         CORVStepParam{ORVTime(upTo(3)), ORVTime(upTo(3)), upTo(100)});
        }
    }

    // Sets a level directly in the show, without a command, so the stack knows nothing of it.
    void tryFader() { show_.SetDmxValue(address(), static_cast<uchar>(upTo(255))); }

private:
    template <typename T>
    T oneOf(const QList<T>& list)
    {
        // The list must not be empty, as upTo(-1) has no valid range. moveFixture() and
        // changeFixture() check this before they call.
        return list.at(upTo(list.size() - 1));
    }

    template <typename T>
    QList<T> someOf(QList<T> list)
    {
        // Works on a copy, so the caller's list keeps its order. The result has up to three
        // different entries in random order and may be empty, which the commands must be able to
        // take.
        std::shuffle(list.begin(), list.end(), random_);
        return list.mid(0, upTo(3));
    }
    QList<CORVFixture*> someFixtures() { return someOf(show_.GetFixtures()); }
    QList<CORVStep*> someSteps(const CORVScene& scene) { return someOf(scene.GetSteps()); }

    // Channel and universe both count from 1. The place may be taken, or too close to 512 for a
    // whole fixture; edits that add fixtures get it unchecked.
    CDmxAddr address() { return CDmxAddr(1 + upTo(511), static_cast<uchar>(1 + upTo(show_.GetNbUnivers() - 1))); }

    CORVStepList copies(const CORVScene& scene)
    {
        CORVStepList steps;
        for (const CORVStep* step : someSteps(scene))
            steps.push_back(std::make_unique<CORVStep>(*step));
        return steps;
    }

    QUndoCommand* moveFixture()
    {
        if (show_.GetFixtures().isEmpty()) return nullptr;
        CORVFixture* fixture = oneOf(show_.GetFixtures());
        const CDmxAddr to = address();
        const int offset = to.GetAddress() - fixture->GetAddress().GetAddress();
        // A fixture has to end within its universe here: four channels fit at 509 (508 + 4 = 512)
        // but not at 510 (513).
        if (to.GetAddress() - 1 + fixture->GetNbChannel() > 512 || !show_.IsAddressFree(to, fixture->GetNbChannel()))
            return nullptr;
        // A step down in universes wraps around in the uchar: from 3 to 1 the difference -2
        // becomes 254, and 3 + 254 = 257 is 1 again once it is cut to eight bits.
        return new ChangeFixtureAddressCommand(
            {fixture}, offset, static_cast<uchar>(to.GetUniverse() - fixture->GetAddress().GetUniverse()));
    }

    QUndoCommand* changeFixture()
    {
        if (show_.GetFixtures().isEmpty()) return nullptr;
        CORVFixture* fixture = oneOf(show_.GetFixtures());
        CORVFixtureParam parameters;
        fixture->GetParameters(parameters);
        // The name grows with each call, so the command has a real change to make even if shortcut
        // and position happen to stay the same.
        parameters.name += 'x';
        parameters.shortcut = QString::number(upTo(9));
        parameters.position = {upTo(100), 0};
        return new ChangeFixtureCommand(fixture, parameters);
    }

    std::map<CDmxAddr, uchar> freeLevels()
    {
        std::map<CDmxAddr, uchar> levels;
        // At most 20 levels come out: addresses under a fixture are skipped, and an address drawn
        // twice keeps its later level.
        for (int i = 0; i < 20; ++i)
            if (const CDmxAddr lit = address(); !show_.GetFixtureByAddress(lit)) levels[lit] = uchar(upTo(255));
        return levels;
    }

    QList<CFixtureDmxList> newValues(const QList<CORVStep*>& steps)
    {
        QList<CFixtureDmxList> values;
        for (const CORVStep* step : steps) {
            // Starts from what the step holds now, so fixtures that are not picked below keep
            // their values.
            values.append(step->GetFixtureDmx());
            for (CORVFixture* fixture : someFixtures()) {
                // Channel 0 or 1, which even head has with nothing but Pan and Tilt.
                values.last().SetFixtureValue(fixture, upTo(1), static_cast<uchar>(upTo(255)));
                const int beam = upTo(fixture->GetNbBeam() - 1);
                if (upTo(1)) values.last().SetFixtureDimmer(fixture, upTo(255), beam);
                if (upTo(1)) values.last().SetFixtureColor(fixture, QColor::fromHsv(upTo(359), upTo(255), 255), beam);
            }
        }
        return values;
    }

    CORVShow& show_;
    QList<CZFLFixture*> library_;
    std::mt19937 random_;
};

} // namespace

TEST_F(ShowCommandTest, anyEditsCanBeTakenBackAndDoneAgain)
{
    sceneWithSteps(3);
    // Eight colours in turn mark the channels, so colours that are off by one channel after an
    // undo show up in describe().
    for (int i = 0; i < 512; ++i)
        show.GetPatchChannel(i)->color = static_cast<uchar>(i % 8);
    const QStringList start = describe(show);

    for (unsigned seed = 1; seed <= 6; ++seed) {
        SCOPED_TRACE(seed);
        RandomUser user(show, {wash, head, bar}, seed);
        // states.at(i) is what the show looked like with the stack at index i. The loops below
        // rely on this match, with the untouched show at index 0.
        QList<QStringList> states{start};
        while (states.size() < 120) {
            // Now and then the user goes back and takes another way; the commands left behind are freed.
            if (user.upTo(9) == 0) stack.setIndex(stack.index() - user.upTo(std::min(stack.index(), 8)));
            show.EnterMode(user.upTo(CORVShow::StandAlone));
            ShowRules::expectSelectedStepHeld(show);
            // A fader moved in this mode goes round the undo stack. It must leave no trace in
            // describe(), or undo could not get back to the state noted before.
            if (show.GetMode() == CORVShow::StandAlone) user.tryFader();
            if (QUndoCommand* command = user.edit()) push(command);
            ShowRules::expectAll(show);
            // Fits whatever the push did. A new command moves the index from 5 to 6: states 0 to 5
            // stay and state 6 is added. If the command merged, dropped out or was null, the index
            // stays 5 and state 5 is replaced.
            states = states.mid(0, stack.index());
            states.append(describe(show));
            ASSERT_GT(show.GetNumberofScene(true), 0) << "nothing can be played after " << qPrintable(stack.undoText());
            for (int i = 0; i < show.GetNumberofScene(); ++i)
                ASSERT_EQ(show.GetSceneIndex(show.GetScene(i)->GetName()), i) << "two scenes have one name";
            const CORVScene* scene = show.GetCurrentScene();
            // The index may lie one behind the last step, hence the check for null. The selection
            // changes after the state was noted, as it is no part of it.
            if (CORVStep* step = scene->GetStep(user.upTo(scene->GetNumberofStep())); step && user.upTo(3) == 0)
                show.SelectStep(step, user.upTo(1));
            show.Process();
        }
        // The second round runs commands that have already been undone and redone once, which
        // finds those that use up what they hold on the first pass.
        for (int round = 0; round < 2; ++round) {
            while (stack.canUndo()) {
                // Read before the undo, since afterwards undoText() names the command before this
                // one.
                const QString text = stack.undoText();
                stack.undo();
                ASSERT_EQ(describe(show), states.at(stack.index())) << "undo of " << qPrintable(text);
                ShowRules::expectSelectedStepHeld(show);
                show.Process();
            }
            while (stack.canRedo()) {
                const QString text = stack.redoText();
                stack.redo();
                ASSERT_EQ(describe(show), states.at(stack.index())) << "redo of " << qPrintable(text);
                show.Process();
            }
        }
        // clear() deletes the commands without undoing them. Going back to index 0 first gives the
        // next seed the start state that its list of states begins with.
        stack.setIndex(0);
        stack.clear();
        ASSERT_EQ(describe(show), start);
    }
}

TEST_F(ShowCommandTest, whatUndoCannotBringBackIsFreed)
{
    sceneWithSteps(3);
    constexpr int kUndoLimit = 5;
    // Qt accepts a new limit only while the stack is empty, so this comes before the first push.
    stack.setUndoLimit(kUndoLimit);
    // Weak pointers watch the objects without keeping them alive. If a new object gets the address
    // of a freed one, its entry replaces the expired one.
    std::map<const void*, std::weak_ptr<const void>> seen;
    // Notes the present objects in seen and returns how many there are: one for each fixture,
    // scene and step. The scene of three steps at the start counts as 4.
    const auto partsOfShow = [&] {
        size_t count = static_cast<size_t>(show.GetNumberofFixture());
        for (const CORVFixture* fixture : show.GetFixtures())
            seen[fixture] = fixture->shared_from_this();
        for (const CORVScene* scene : show.GetScenes()) {
            seen[scene] = scene->shared_from_this();
            for (const CORVStep* step : scene->GetSteps())
                seen[step] = step->shared_from_this();
            for (const CORVStep* step : scene->GetSteps())
                for (const CFixtureDmx& values : step->GetFixtureDmx())
                    EXPECT_TRUE(values.GetFixture()->IsPatched()) << "it may be freed at any time";
            count += 1 + static_cast<size_t>(scene->GetNumberofStep());
        }
        return count;
    };
    RandomUser user(show, {wash, head}, 1);
    std::shared_ptr<CORVScene> clipboard;
    for (int round = 1; round <= 1000; ++round) {
        // Jumps to any index, forward as well as back, so objects move between the show and the
        // commands in both directions.
        if (user.upTo(3) == 0) stack.setIndex(user.upTo(stack.count()));
        if (QUndoCommand* command = user.edit()) push(command);
        if (user.upTo(9) == 0) {
            // The clipboard scene is not in the show's list, so partsOfShow() neither notes nor
            // counts it or its steps.
            clipboard = show.Follow(std::make_shared<CORVScene>());
            clipboard->Copy(*show.GetCurrentScene());
        } else if (clipboard && user.upTo(9) == 0) {
            push(new PasteStepCommand(show.GetCurrentScene(), clipboard->GetSteps().mid(0, 2), -1));
        }
        show.Process();
        // Called in each round although the number is used in every twentieth: an object that
        // comes and goes in between would otherwise be missing from seen.
        size_t parts = partsOfShow();
        if (round % 20 != 0) continue;
        // As many further edits as can be taken back push the earlier ones out.
        for (int i = 0; i < kUndoLimit; ++i)
            push(new ChangeStepCommand({}, CORVStepParam()));
        parts = partsOfShow();
        // A task that still runs in the pool could hold an object a little longer and spoil the
        // count.
        QThreadPool::globalInstance()->waitForDone();
        const auto isAlive = [](const auto& object) { return !object.second.expired(); };
        // Just what the show holds may be alive. A higher count means that something keeps an
        // object which neither the show nor the commands left on the stack need.
        ASSERT_EQ(std::count_if(seen.begin(), seen.end(), isAlive), parts) << "in round " << round;
    }
}

TEST_F(ShowCommandTest, newFixturesStandOneBehindTheOther)
{
    QLocale::setDefault(QLocale::c());
    CZFLFixture* large = show.Keep(library({channel(CZFLChannel::Pan), channel(CZFLChannel::Tilt), channel(0),
                                            channel(0), channel(0), channel(0), channel(0), channel(0)}));
    show.SetNbUnivers(2);
    // Eight channels from 506 would end at 513, so the first fixture moves on to channel 1 of
    // universe 2 and the others follow at 9 and 17. The free channels before 506 are not used.
    push(new AddFixtureCommand(large, {506, 1}, 1, 3));
    EXPECT_EQ(stack.undoText(), "Add wash");
    const CDmxAddr addresses[] = {{1, 2}, {9, 2}, {17, 2}};
    for (int i = 0; i < 3; ++i) {
        const CORVFixture* fixture = show.GetFixtureByIndex(i);
        EXPECT_EQ(fixture->GetAddress(), addresses[i]);
        EXPECT_EQ(fixture->GetName(), QString("wash.%1").arg(i + 1));
        EXPECT_EQ(fixture->GetShortcut(), QString("qwe").at(i));
        EXPECT_EQ(fixture->GetColor(), i + 1);
    }

    // Copies look for the first free places: one fits exactly behind 497, the others start the next universe.
    push(new AddFixtureCommand(show.GetFixtures(), {497, 1}, 4));
    EXPECT_EQ(show.GetFixtureByIndex(0)->GetAddress(), CDmxAddr(497, 1));
    EXPECT_EQ(show.GetFixtureByIndex(1)->GetAddress(), CDmxAddr(505, 1));
    // The fixtures are in the order of their addresses. Two copies take 497 to 504 and 505 to 512,
    // the old three become indexes 2 to 4, and the third copy finds 1 to 24 of universe 2 taken
    // and lands on 25.
    EXPECT_EQ(show.GetFixtureByIndex(5)->GetAddress(), CDmxAddr(25, 2));
    EXPECT_TRUE(host.warnings.isEmpty());
}

TEST_F(ShowCommandTest, theUserLearnsOfFixturesWithoutRoom)
{
    patchFixture(show, wash, {5, 1});
    patchFixture(show, wash, {13, 1});
    // The places tried are 1, 5, 9, 13 and 17. Those at 5 and 13 are taken, so three fixtures join
    // the two that are there.
    push(new AddFixtureCommand(wash, {1, 1}, 1, 5));
    EXPECT_EQ(show.GetNumberofFixture(), 5);
    EXPECT_EQ(host.warnings.size(), 1) << "it stands for both";
    stack.undo();
    EXPECT_EQ(show.GetNumberofFixture(), 2);

    // The two copies fill 505 to 508 and 509 to 512 exactly, so there is no new warning. The next
    // command finds no room and must not stay on the stack.
    push(new AddFixtureCommand(show.GetFixtures(), {505, 1}, 1));
    EXPECT_EQ(host.warnings.size(), 1);
    push(new AddFixtureCommand(show.GetFixtures().mid(0, 1), {505, 1}, 1));
    EXPECT_EQ(host.warnings.size(), 2);
    EXPECT_EQ(stack.count(), 1) << "there is nothing to undo where nothing was added";
}

TEST_F(ShowCommandTest, aFaderMovementIsOneChangeOfTheSameSteps)
{
    CORVFixture* fixture = patchFixture(show, wash, {1, 1});
    CORVScene* scene = sceneWithSteps(2);
    CORVStep* a = scene->GetStep(0);
    CORVStep* b = scene->GetStep(1);
    const auto values = [fixture](uchar level) {
        CFixtureDmxList list;
        list.SetFixtureValue(fixture, 0, level);
        return list;
    };
    show.SelectStep(b, false);
    push(new ChangeDmxLevelCommand(b, values(10)));
    push(new ChangeDmxLevelCommand(b, values(20)));
    // Two level changes of the same step in a row merge. The next two pushes stay apart: one
    // changes other steps, the other is a different kind of command.
    EXPECT_EQ(stack.count(), 1);
    EXPECT_EQ(fixture->GetDmxValue(0), 20);
    push(new ChangeDmxLevelCommand({a, b}, {values(30), values(30)}));
    push(new ChangeDimmerCommand({a, b}, {values(40), values(40)}));
    EXPECT_EQ(stack.count(), 3);

    stack.undo();
    stack.undo();
    EXPECT_TRUE(a->GetFixtureDmx().IsEmpty()) << "the first level ever given goes too";
    EXPECT_EQ(b->GetDmxValue({1, 1}), 20);
    // The merged command goes back in one piece, past level 10 to the time before the first
    // movement.
    stack.undo();
    EXPECT_TRUE(b->GetFixtureDmx().IsEmpty());
    stack.redo();
    EXPECT_EQ(b->GetDmxValue({1, 1}), 20);
}

TEST_F(ShowCommandTest, stepsReturnToTheirPlaces)
{
    CORVScene* scene = sceneWithSteps(5);
    const QVector<int> before{0, 1, 2, 3, 4};
    const QList<CORVStep*> steps = scene->GetSteps();
    CORVStepList copies;
    for (const int i : {4, 0})
        copies.push_back(std::make_unique<CORVStep>(*steps.at(i)));

    // Takes each edit back at once, so the checks don't depend on one another and the pointers in
    // steps still stand for the same places.
    const auto check = [&](QUndoCommand* command, const QVector<int>& after) {
        push(command);
        EXPECT_EQ(dimmers(scene), after) << qPrintable(stack.undoText());
        stack.undo();
        EXPECT_EQ(dimmers(scene), before) << qPrintable(stack.redoText());
    };
    // The steps are named out of order. Undo has to put them back by their old places, not in the
    // order given.
    check(new DeleteStepCommand(scene, {steps.at(3), steps.at(1), steps.at(4)}), {0, 2});
    // New steps take the dimmer of the step before them: at place 3 that is 2. At place 0 there is
    // none before, and the dimmer is 100.
    check(new AddStepCommand(scene, 3, 2), {0, 1, 2, 2, 2, 3, 4});
    check(new AddStepCommand(scene, 0, 1), {100, 0, 1, 2, 3, 4});
    check(new PasteStepCommand(scene, {steps.at(4), steps.at(0)}, 1), {0, 1, 4, 0, 2, 3, 4});
    scene->SetCurrentStep(steps.at(1));
    // The effect takes the place of step 1, whose dimmer is missing from the result. The copies
    // are moved into the command, so this must be their last use.
    check(new GenerateEffectCommand(scene, std::move(copies), 1), {0, 4, 0, 2, 3, 4});
}

TEST_F(ShowCommandTest, noEditGoesIntoAStepThatIsGone)
{
    CORVScene* scene = sceneWithSteps(2);
    push(new AddStepCommand(scene, 2, 1));
    // This step exists only through the command before. Once that is undone, the selection has to
    // move to a step that is still in the scene.
    show.SelectStep(scene->GetStep(2), false);
    stack.undo();
    ASSERT_EQ(show.GetSelectedSteps().size(), 1);
    EXPECT_EQ(show.GetSelectedSteps().first()->GetScene(), scene);
}

TEST_F(ShowCommandTest, scenesKeepTheirFollowersAndTheirNamesApart)
{
    CORVScene* intro = sceneWithSteps(1);
    intro->SetName("Intro");
    const auto addScene = [this](const QString& name, const QString& next) {
        auto scene = std::make_unique<CORVScene>();
        scene->SetName(name);
        scene->SetNextScene(next);
        push(new AddSceneCommand(std::move(scene), -1));
        return show.GetCurrentScene();
    };
    CORVScene* second = addScene("Intro", "Intro");
    EXPECT_EQ(second->GetName(), "Intro (2)");
    EXPECT_EQ(addScene("Intro", "Intro (2)")->GetName(), "Intro (3)");
    EXPECT_EQ(stack.undoText(), "Add Intro (3)");

    CORVSceneParam parameters;
    second->GetParameters(parameters);
    parameters.name = "Intro";
    // "Intro" belongs to the first scene, so the wish leads back to "Intro (2)", the name the
    // scene already has. Such a command leaves no entry on the stack.
    push(new ChangeSceneCommand(1, parameters));
    EXPECT_EQ(second->GetName(), "Intro (2)");
    EXPECT_EQ(stack.undoText(), "Add Intro (3)") << "nothing has changed";

    intro->GetParameters(parameters);
    parameters.name = "Start";
    // The scene names itself by the old name as its follower. The new name must reach this wish as
    // well as the other scenes that point here.
    parameters.nextScene = "Intro";
    push(new ChangeSceneCommand(0, parameters));
    EXPECT_EQ(second->GetNextScene(), "Start");
    EXPECT_EQ(intro->GetNextScene(), "Start");
    stack.undo();
    EXPECT_EQ(second->GetNextScene(), "Intro");
    EXPECT_EQ(intro->GetNextScene(), "");
}

TEST_F(ShowCommandTest, whatPlaysGoesOnPlaying)
{
    CORVScene* playing = sceneWithSteps(3);
    CORVScene* other = sceneWithSteps(1);
    push(new ChangePositionSceneCommand(1, 0));
    push(new AddSceneCommand(std::make_unique<CORVScene>(), 0));
    push(new DeleteSceneCommand(other, 1));
    show.SetCurrentScene(playing);
    show.SetMode(CORVShow::Live);
    show.Play();
    // The playing scene changes its place with these jumps: it is second at index 3, first at 0
    // and second again at 1. Neither the current scene nor its time may follow that.
    for (const int index : {0, 3, 1}) {
        show.Process();
        const qint64 played = playing->GetCurrentTicks();
        stack.setIndex(index);
        EXPECT_EQ(show.GetCurrentScene(), playing);
        EXPECT_EQ(playing->GetCurrentTicks(), played);
    }
}

TEST_F(ShowCommandTest, editsOfStepsLeaveWhatPlaysWhereItIs)
{
    constexpr int kFade = 50;
    CORVFixture* lamp = patchFixture(show, wash, {1, 1});
    const auto addFade = [&](CORVScene* scene, uchar level) {
        CORVStep* step = addStep(scene, kFade, 1);
        setLevels(step, lamp, {level, level, level, level});
        return step;
    };
    enum Edit { DeletePlaying, DeleteEarlier, AddEarlier, Prolong, Edits };
    for (int edit = 0; edit < Edits; ++edit) {
        CORVScene* scene = show.InsertScene();
        addFade(scene, 0);
        CORVStep* playing = addFade(scene, 255);
        addFade(scene, 0);
        // A second pass makes a wrong jump visible: if an edit pushed the position past the end,
        // the last pass would begin or end too early.
        scene->SetNbLoop(2);
        show.SetCurrentScene(scene);
        show.SetMode(CORVShow::Live);
        show.Play();
        const auto tick = [this] {
            show.Process();
            return int(show.GetOutputValue({2, 1}));
        };
        // To the middle of the second fade.
        int level = 0;
        // The level climbs by 255 / 50, about 5.1 a tick, so this stops some 26 ticks into the
        // second fade.
        while (level < 128)
            level = tick();

        if (edit == DeletePlaying) push(new DeleteStepCommand(scene, {playing}));
        if (edit == DeleteEarlier) push(new DeleteStepCommand(scene, {scene->GetStep(0)}));
        if (edit == AddEarlier) push(new AddStepCommand(scene, 1, 2));
        if (edit == Prolong) push(new ChangeStepCommand({playing}, {ORVTime(9 * kFade), ORVTime(1), 100}));
        for (const auto change : {&QUndoStack::undo, &QUndoStack::redo, &QUndoStack::undo}) {
            // Each turn compares the tick after the last change with the one before it, and then
            // makes the next change. So the push, the undo and the redo are checked here, and the
            // last undo below the loop.
            const int before = std::exchange(level, tick());
            // 255 / 50 is 5 in whole numbers; one more allows for rounding. A restarted or skipped
            // fade would jump much further.
            EXPECT_NEAR(level, before, 255 / kFade + 1) << "edit " << edit;
            (stack.*change)();
        }
        EXPECT_NEAR(tick(), level, 255 / kFade + 1) << "edit " << edit;
        EXPECT_FALSE(scene->IsLastPassDone());
        show.Stop();
    }
}

TEST_F(ShowCommandTest, undoTakesBackOnlyTheTriggersThatTheCommandChanged)
{
    CORVScene* scene = sceneWithSteps(1);
    CORVSceneParam parameters;
    scene->GetParameters(parameters);
    parameters.keyShortcut.setKeyboard("a", 0);
    push(new ChangeSceneCommand(0, parameters));

    CControlMessage learned;
    learned.setMidiBytes(0x90, 60, 127);
    // Set without a command, between the push and the undo. Undo must therefore restore just the
    // key that the command changed, not the whole set of parameters.
    scene->SetMidiShortcut(learned);
    stack.undo();
    EXPECT_TRUE(scene->GetKeyShortcut().isNull());
    EXPECT_EQ(scene->GetMidiShortcut().getKey(), learned.getKey());
    stack.redo();
    EXPECT_EQ(scene->GetKeyShortcut().getKey(), parameters.keyShortcut.getKey());
    EXPECT_EQ(scene->GetMidiShortcut().getKey(), learned.getKey());
}

TEST_F(ShowCommandTest, theOnlySceneIsNeverThereTwice)
{
    CORVScene* scene = sceneWithSteps(1);
    // The only scene stays where it is. The undo must then not insert it a second time, and the
    // redo must not take it away.
    push(new DeleteSceneCommand(scene, 0));
    push(new ChangePositionSceneCommand(0, 0));
    for (int i = 0; i < 2; ++i) {
        stack.setIndex(0);
        EXPECT_EQ(show.GetScenes(), QList<CORVScene*>{scene});
        stack.setIndex(2);
        EXPECT_EQ(show.GetScenes(), QList<CORVScene*>{scene});
    }
}
