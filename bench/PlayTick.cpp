// The playback tick has 40 ms, most of them for the sending: with ten full universes the show may take half a
// millisecond.
#include "Core/show/CORVShow.h"
#include "tests/Core/ShowBuilder.h"

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

constexpr int kUniverses = 10;
constexpr int kFixturesPerUniverse = 32;

// Ten full universes, a scene that is always fading, and out modes on every fixture.
void playTick(benchmark::State& state)
{
    CORVShow show;
    show.SetNbUnivers(kUniverses);
    CZFLFixture* head = show.Keep(sixteenChannels());
    CORVScene* scene = show.InsertScene();
    for (int i = 0; i < 4; ++i)
        addStep(scene, 250, 1);
    for (int i = 0; i < kUniverses * kFixturesPerUniverse; ++i) {
        CORVFixture* fixture = patchFixture(show, head, CDmxAddr(i * 16 + 1));
        fixture->SetOutModeValue(4, 200);
        setOutModeColor(*fixture->GetFirstBeam(), Qt::magenta);
        for (int step = 0; step < scene->GetNumberofStep(); ++step)
            for (int channel = 0; channel < fixture->GetNbChannel(); ++channel)
                scene->GetStep(step)->GetFixtureDmx().SetFixtureValue(fixture, channel, uchar(step * 60 + channel));
    }
    show.SetCurrentScene(scene);
    show.SetMode(CORVShow::Live);
    show.Play();
    for (auto _ : state)
        show.Process();
}
BENCHMARK(playTick)->Unit(benchmark::kMicrosecond);

} // namespace
