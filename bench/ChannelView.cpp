// The faders with ten full universes: what the refresh after each tick costs the GUI thread, which may take 5 ms, and
// how long the user waits for another universe, which may be 100 ms.
#include "app/ORV.h"
#include "tests/Core/ShowBuilder.h"
#include "views/channels/QViewChannel.h"

#include <QTabBar>

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

constexpr int kUniverses = 10;
constexpr int kChannelsPerFixture = 4;

std::unique_ptr<CORVShow> fullShow()
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(kUniverses);
    CZFLFixture* lamp = show->Keep(dimmedRgb());
    for (int i = 0; i < kUniverses * CDmxAddr::kChannelsPerUniverse; i += kChannelsPerFixture)
        patchFixture(*show, lamp, CDmxAddr(i + 1));
    return show;
}

class ChannelView : public benchmark::Fixture
{
public:
    void SetUp(benchmark::State&) override
    {
        theApp()->replaceShow(fullShow());
        view_ = std::make_unique<QViewChannel>();
        // Most of a full HD screen.
        view_->resize(1900, 450);
        view_->show();
        view_->OnUpdate();
        QCoreApplication::processEvents();
    }
    void TearDown(benchmark::State&) override
    {
        view_.reset();
        theApp()->replaceShow(nullptr);
    }

protected:
    std::unique_ptr<QViewChannel> view_;
};

BENCHMARK_DEFINE_F(ChannelView, showFrame)(benchmark::State& state)
{
    CORVShow& show = *theApp()->currentShow();
    uchar level = 0;
    for (auto _ : state) {
        state.PauseTiming();
        ++level;
        for (CORVFixture* fixture : show.GetFixtures())
            fixture->SetAllLevels(level);
        show.Process();
        state.ResumeTiming();
        view_->updateView();
        QCoreApplication::processEvents();
    }
}
BENCHMARK_REGISTER_F(ChannelView, showFrame)->Unit(benchmark::kMillisecond);

BENCHMARK_DEFINE_F(ChannelView, showUniverse)(benchmark::State& state)
{
    auto* universes = view_->findChild<QTabBar*>();
    for (auto _ : state) {
        universes->setCurrentIndex((universes->currentIndex() + 1) % kUniverses);
        QCoreApplication::processEvents();
    }
}
BENCHMARK_REGISTER_F(ChannelView, showUniverse)->Unit(benchmark::kMillisecond);

} // namespace
