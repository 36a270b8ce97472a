// A show of 100 scenes with 50 steps each over ten full universes saves and loads in under two seconds.
#include "Core/file/ShowFile.h"
#include "tests/Core/ShowBuilder.h"

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

constexpr int kScenes = 100;
constexpr int kSteps = 50;
// 320 fixtures of 16 channels fill 5,120 channels, ten universes of 512.
constexpr int kFixtures = 320;
constexpr int kChannels = 16;

// Every step sets every fixture: more than a hundred megabytes of file.
std::unique_ptr<CORVShow> largeShow()
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(10);
    CZFLFixture* head = show->Keep(sixteenChannels());
    for (int i = 0; i < kFixtures; ++i)
        patchFixture(*show, head, CDmxAddr(i * kChannels + 1));
    for (int i = 0; i < kScenes * kSteps; ++i) {
        // Every 50th step opens a new scene. The 49 after it go to the current scene, so
        // InsertScene() has to make the new one current.
        CORVStep* step = addStep(i % kSteps == 0 ? show->InsertScene() : show->GetCurrentScene(), 10, 10);
        for (CORVFixture* fixture : show->GetFixtures()) {
            // Only the first eight channels get a level below; the initialiser leaves the other
            // eight at 0.
            uchar levels[kChannels]{};
            // The sum wraps at 256. For step 40, address index 16 and channel 1 it is 280 + 16 +
            // 31 = 327, stored as 71.
            for (int channel = 0; channel < kChannels / 2; ++channel)
                levels[channel] = static_cast<uchar>(i * 7 + fixture->GetAddress().GetIndex() + channel * 31);
            step->SetFixtureValues(fixture, levels, kChannels);
        }
    }
    return show;
}

QByteArray save(const CORVShow& show)
{
    QByteArray text;
    show.SaveFile(text);
    return ShowFile::scramble(std::move(text));
}

void saveShow(benchmark::State& state)
{
    const auto show = largeShow();
    for (auto _ : state)
        benchmark::DoNotOptimize(save(*show));
}
// The CPU time is that of all threads of the process, while the wall clock decides how many
// iterations are run.
BENCHMARK(saveShow)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void loadShow(benchmark::State& state)
{
    const QByteArray file = save(*largeShow());
    for (auto _ : state) {
        ShowFile::Loaded loaded = ShowFile::load(file);
        state.PauseTiming();
        // Frees the show off the clock, so that only the loading is measured.
        loaded.show.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(loadShow)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

} // namespace
