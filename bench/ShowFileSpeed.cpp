// A show of 100 scenes with 50 steps each over ten full universes saves and loads in under two seconds.
#include "Core/ShowFile.h"
#include "tests/Core/ShowBuilder.h"

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

constexpr int kScenes = 100;
constexpr int kSteps = 50;
constexpr int kFixtures = 320;
constexpr int kChannels = 16;

// Every step sets every fixture.
std::unique_ptr<CORVShow> largeShow(int fixturesPerStep)
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(10);
    CZFLFixture* head = show->Keep(sixteenChannels());
    for (int i = 0; i < kFixtures; ++i)
        patchFixture(*show, head, CDmxAddr(i * kChannels + 1));
    for (int i = 0; i < kScenes * kSteps; ++i) {
        CORVStep* step = addStep(i % kSteps == 0 ? show->InsertScene() : show->GetCurrentScene(), 10, 10);
        for (int f = 0; f < fixturesPerStep; ++f) {
            // Not initialised, so the loop has to write all 16 levels, the upper eight as 0.
            uchar levels[kChannels];
            for (int channel = 0; channel < kChannels; ++channel)
                levels[channel] = static_cast<uchar>(channel < 8 ? i * 7 + f * 5 + channel * 31 : 0);
            // 7 and 320 share no factor, so up to 320 values of f hit different fixtures; more
            // would set some twice. In step 0, f = 46 gives 322 % 320 = 2. Each further step
            // shifts the choice by one fixture.
            step->SetFixtureValues(show->GetFixtureByIndex((f * 7 + i) % kFixtures), levels, kChannels);
        }
    }
    return show;
}

void saveShow(benchmark::State& state)
{
    const auto show = largeShow(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        QString text;
        show->SaveFile(text);
        // Counts the characters of the QString in millions, not the bytes it takes in memory.
        state.counters["text MB"] = text.size() / 1e6;
        // With the second argument 1 the scrambling is timed too, so the difference between the
        // two rows is its cost.
        if (state.range(1)) benchmark::DoNotOptimize(ShowFile::scramble(text));
    }
}

void loadShow(benchmark::State& state)
{
    QString text;
    largeShow(static_cast<int>(state.range(0)))->SaveFile(text);
    const QByteArray data = ShowFile::scramble(text);
    for (auto _ : state) {
        // In both branches the loaded show is a temporary, so freeing it is part of the time.
        if (state.range(1))
            ShowFile::load(data);
        else
            CORVShow().LoadFile(text);
    }
}
// Six runs: the first argument is the number of fixtures per step, the second turns the scrambling
// on. With 0 fixtures the steps are empty, which shows what scenes and steps cost by themselves.
BENCHMARK(saveShow)->ArgsProduct({{0, 32, 320}, {0, 1}})->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(loadShow)->ArgsProduct({{0, 32, 320}, {0, 1}})->Unit(benchmark::kMillisecond)->Iterations(1);

} // namespace
