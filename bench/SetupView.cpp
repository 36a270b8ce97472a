// How long the user waits for the patch of another universe, which may be 100 ms.
#include "app/ORV.h"
#include "tests/Core/ShowBuilder.h"
#include "views/setup/QViewSetup.h"
#include "widgets/patch/QControlFixtureList.h"
#include "widgets/patch/QTabBarPatch.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kUniverses = 10;

std::unique_ptr<CORVShow> patched(int channels)
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(kUniverses);
    CZFLFixture* lamp = show->Keep(ShowBuilder::dimmedRgb());
    for (int i = 0; i < channels; i += lamp->GetNbChannel())
        ShowBuilder::patchFixture(*show, lamp, CDmxAddr(i + 1));
    return show;
}

// The argument is the number of patched channels. A dimmer is chosen in the library: no other type has so many places.
void showPatchOfUniverse(benchmark::State& state)
{
    QViewSetup view;
    view.resize(1900, 600);
    view.show();
    auto* library = view.findChild<QControlFixtureList*>();
    library->setCurrentIndex(
        library->model()
            ->match(library->model()->index(0, 0), Qt::DisplayRole, "dimmer", 1, Qt::MatchExactly | Qt::MatchRecursive)
            .value(0));
    if (library->currentFixturePath().isNull()) qFatal("run this beside the folder Zephora");
    theApp()->replaceShow(patched(static_cast<int>(state.range(0))));
    view.OnUpdate();
    auto* universes = view.findChild<QTabBarPatch*>();
    for (auto _ : state) {
        universes->setCurrentIndex((universes->currentIndex() + 1) % kUniverses);
        QCoreApplication::processEvents();
    }
    theApp()->replaceShow(nullptr);
}
BENCHMARK(showPatchOfUniverse)->Arg(0)->Arg(kUniverses* CDmxAddr::kChannelsPerUniverse)->Unit(benchmark::kMillisecond);

} // namespace
