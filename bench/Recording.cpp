// Editing a large show by hand. Each of these may keep the user, and with the playback mutex the lights, 100 ms.
#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/ChangeFixtureAddressCommand.h"
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "Core/commands/steps/DeleteStepCommand.h"
#include "Core/commands/steps/GenerateEffectCommand.h"
#include "Core/commands/steps/LevelGesture.h"
#include "Core/show/QORVTimerLocker.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/scenebuilder/BuilderUser.h"
#include "tests/widgets/StandInWindow.h"
#include "views/editor/QViewEditor.h"

#include <QTreeView>
#include <QUndoStack>

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

// So many fixtures of one kind, and a scene of so many steps that set them all.
std::unique_ptr<CORVShow> largeShow(std::unique_ptr<CZFLFixture> kind, int fixtures, int steps)
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(10);
    CZFLFixture* type = show->Keep(std::move(kind));
    CORVScene* scene = show->InsertScene();
    CORVStep* first = scene->InsertStep(false);
    for (int i = 0; i < fixtures; ++i) {
        // The fixtures lie end to end from address 1, so fixtures times channels must fit into the
        // ten universes set above.
        CORVFixture* fixture = patchFixture(*show, type, CDmxAddr(i * type->GetNbChannel() + 1));
        // A grid of 80 per row, 60 apart: fixture 81 is the second of the second row, at (160,
        // 160).
        fixture->SetPosition({100 + i % 80 * 60, 100 + i / 80 * 60});
        // The level wraps at 256, so fixture 256 starts at 0 again like fixture 0.
        setLevels(first, fixture, {uchar(i)});
    }
    // The first step exists already, so the count starts at 1 and a show of one step gets no copy.
    for (int i = 1; i < steps; ++i)
        scene->InsertStep(i > 1)->Copy(*first);
    show->SetCurrentScene(scene);
    return show;
}

// Google Benchmark calls SetUp and TearDown around each run and outside the timed loop, so every
// run starts with a new show of 1,000 fixtures and 3,000 steps. Within a run the iterations share
// that show, which is why the benchmarks that edit it undo their edits.
class Recording : public benchmark::Fixture
{
public:
    // The object itself is made before the application.
    void SetUp(benchmark::State&) override
    {
        window_ = std::make_unique<StandInWindow>();
        theApp()->replaceShow(largeShow(dimmedRgb(), 1000, 3000));
        editor_ = std::make_unique<QViewEditor>();
        editor_->show();
        editor_->updateSceneList();
        // Takes the last tree view among the editor's children as the step list. Another one added
        // behind it would be measured in its place.
        steps_ = editor_->findChildren<QTreeView*>().last();
    }
    void TearDown(benchmark::State&) override
    {
        // The editor goes before the show that it displays, and the window, made first, goes last.
        editor_.reset();
        theApp()->replaceShow(nullptr);
        window_.reset();
    }

protected:
    std::unique_ptr<StandInWindow> window_;
    std::unique_ptr<QViewEditor> editor_;
    // Owned by the editor, so it is valid only between SetUp and TearDown.
    QTreeView* steps_ = nullptr;
};

BENCHMARK_DEFINE_F(Recording, selectAllSteps)(benchmark::State& state)
{
    for (auto _ : state) {
        steps_->selectAll();
        state.PauseTiming();
        // Off the clock, the current row goes back to the first, so that the next selectAll() has
        // a selection to change.
        steps_->setCurrentIndex(steps_->model()->index(0, 0));
        state.ResumeTiming();
    }
}
BENCHMARK_REGISTER_F(Recording, selectAllSteps)->Unit(benchmark::kMillisecond);

// One fader, or one of every fixture, in all steps; and taking it back.
BENCHMARK_DEFINE_F(Recording, changeAllSteps)(benchmark::State& state)
{
    // Selected once for all iterations: the gesture is to reach every step, not just the current
    // one.
    steps_->selectAll();
    CORVShow& show = *theApp()->currentShow();
    uchar level = 0;
    for (auto _ : state) {
        const QORVTimerLocker locker("changeAllSteps");
        LevelGesture gesture;
        // Counted up before use, so the first gesture sets 1, which differs from the 0 that
        // fixture 0 has. After 255 it wraps to 0.
        ++level;
        for (int i = 0; i < state.range(0); ++i)
            gesture.setFader(show.GetFixtureByIndex(i)->GetAddress(), level);
        gesture.record();
        // Counted in the time, and needed by the next iteration, which expects the old levels.
        theApp()->undoStack()->undo();
    }
}
BENCHMARK_REGISTER_F(Recording, changeAllSteps)->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond);

// Runs the command, takes it back, does it again and takes it back for good.
void editAndUndo(QUndoCommand* command)
{
    const QORVTimerLocker locker("editAndUndo");
    QUndoStack& stack = *theApp()->undoStack();
    // push() runs the command and takes ownership of it. It also deletes what was undone before,
    // so the stack does not grow, but freeing the last iteration's command falls into the time of
    // this one.
    stack.push(command);
    stack.undo();
    stack.redo();
    stack.undo();
}

// The steps of the run before are freed with it.
BENCHMARK_DEFINE_F(Recording, generateSteps)(benchmark::State& state)
{
    CORVScene* scene = theApp()->currentShow()->GetCurrentScene();
    for (auto _ : state) {
        state.PauseTiming();
        CORVStepList steps;
        // The loop reads the entries of the original step and writes to those of the copy. The
        // size is taken after the push: the first copy gets level 1, the 256th gets 0.
        for (const CORVStep* step : scene->GetSteps()) {
            steps.push_back(std::make_shared<CORVStep>(*step));
            for (const CFixtureDmx& values : step->GetFixtureDmx())
                steps.back()->GetFixtureDmx().EntryOf(values.GetFixture()).SetAllLevels(uchar(steps.size()));
        }
        state.ResumeTiming();
        editAndUndo(new GenerateEffectCommand(scene, std::move(steps), 0));
    }
}
// The number is fixed because each iteration first copies 3,000 steps of 1,000 fixtures off the
// clock. Left to choose, the library could repeat that many times to collect enough measured time.
BENCHMARK_REGISTER_F(Recording, generateSteps)->Unit(benchmark::kMillisecond)->Iterations(2);

BENCHMARK_DEFINE_F(Recording, deleteSteps)(benchmark::State& state)
{
    CORVScene* scene = theApp()->currentShow()->GetCurrentScene();
    // All steps but the first, 2,999 of them. The list is read anew each time, after the undo has
    // brought the steps back.
    for (auto _ : state)
        editAndUndo(new DeleteStepCommand(scene, scene->GetSteps().mid(1)));
}
BENCHMARK_REGISTER_F(Recording, deleteSteps)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(Recording, patchFixtures)(benchmark::State& state)
{
    CZFLFixture* type = theApp()->currentShow()->GetFixtureByIndex(0)->GetZFLFixture();
    for (auto _ : state)
        editAndUndo(new AddFixtureCommand(type, {1, 9}, 1, 250));
}
BENCHMARK_REGISTER_F(Recording, patchFixtures)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(Recording, moveFixtures)(benchmark::State& state)
{
    for (auto _ : state)
        editAndUndo(new ChangeFixtureAddressCommand(theApp()->currentShow()->GetFixtures(), 0, 2));
}
BENCHMARK_REGISTER_F(Recording, moveFixtures)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(Recording, deleteFixtures)(benchmark::State& state)
{
    // With the argument 1,000 this is every fixture of the show.
    const int count = static_cast<int>(state.range(0));
    for (auto _ : state)
        editAndUndo(new DeleteFixtureCommand(theApp()->currentShow()->GetFixtures().mid(0, count)));
}
BENCHMARK_REGISTER_F(Recording, deleteFixtures)->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(Recording, fillLists)(benchmark::State& state)
{
    for (auto _ : state)
        editor_->updateSceneList();
}
BENCHMARK_REGISTER_F(Recording, fillLists)->Unit(benchmark::kMillisecond);

class LargePlan : public benchmark::Fixture, protected BuilderUser
{
};

BENCHMARK_DEFINE_F(LargePlan, selectAllUnderACurve)(benchmark::State& state)
{
    // As the first local it is destroyed last, after the builder and the show are gone.
    const StandInWindow window;
    theApp()->replaceShow(
        largeShow(library({channel(CZFLChannel::Dimmer, {}, preset(CZFLPreset::Dimmer, 0, 255))}), 4000, 1));
    builder = new QView2D;
    builder->show();
    settle();
    addEffect("Curve effect");
    for (auto _ : state) {
        // Clearing the selection is part of the measured time. Without it the second iteration
        // would find everything selected already.
        plan().changeSelection([this] { plan().selectBeams({}); });
        trigger("Select all fixtures");
    }
    delete builder;
    theApp()->replaceShow(nullptr);
}
BENCHMARK_REGISTER_F(LargePlan, selectAllUnderACurve)->Unit(benchmark::kMillisecond);

} // namespace
