// The scene builder with 320 fixtures under a curve, a movement and a colour effect. The preview may cost the tick 1
// ms, no tick of any generator 10 ms, the plan's refresh 10 ms and 3,000 generated steps 2 s; and while all that runs,
// frames leave 40 ms apart, give or take 2.
#include "Core/show/QORVTimerLocker.h"
#include "app/playback/QORVTimer.h"
#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/scenebuilder/BuilderUser.h"
#include "tests/widgets/StandInWindow.h"

#include <QElapsedTimer>
#include <QMessageBox>
#include <QTimer>

#include <benchmark/benchmark.h>

namespace {

using namespace ShowBuilder;

constexpr int kFixtures = 320;
constexpr int kLongestPeriod = 3000;

class SceneBuilder : public benchmark::Fixture, protected BuilderUser
{
public:
    void SetUp(benchmark::State&) override
    {
        window_ = std::make_unique<StandInWindow>();
        theApp()->replaceShow(std::make_unique<CORVShow>());
        show().SetNbUnivers(10);
        CZFLFixture* head = show().Keep(sixteenChannels());
        CORVStep* step = show().InsertScene()->InsertStep(false);
        for (int i = 0; i < kFixtures; ++i) {
            CORVFixture* patched = patchFixture(show(), head, CDmxAddr(i * 16 + 1));
            patched->SetPosition({100 + i % 20 * 60, 100 + i / 20 * 60});
            step->SetFixtureDmx(patched->GetDmx());
        }
        show().SelectStep(step, false);

        builder = new QView2D;
        builder->show();
        builder->resize(1400, 850);
        settle();
        addMatrix("Plasma", plan().usedRect());
        addCurve("All - Brightness");
        addEffect("Position effect");
        settle();
    }
    void TearDown(benchmark::State&) override
    {
        delete builder;
        theApp()->replaceShow(nullptr);
        window_.reset();
    }

private:
    std::unique_ptr<StandInWindow> window_;
};

BENCHMARK_DEFINE_F(SceneBuilder, previewTick)(benchmark::State& state)
{
    for (auto _ : state)
        builder->processTask();
}
BENCHMARK_REGISTER_F(SceneBuilder, previewTick)->Unit(benchmark::kMillisecond);

// With every beam selected and numbered.
BENCHMARK_DEFINE_F(SceneBuilder, refreshPlan)(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        builder->processTask();
        state.ResumeTiming();
        builder->updateView();
        // The scene collects what has changed, then the view paints it.
        QCoreApplication::processEvents();
        QCoreApplication::processEvents();
    }
}
BENCHMARK_REGISTER_F(SceneBuilder, refreshPlan)->Unit(benchmark::kMillisecond);

// With the first settings, and with the most work: every beam at a tick of its own, and every step kept.
BENCHMARK_DEFINE_F(SceneBuilder, generate)(benchmark::State& state)
{
    if (state.range(0)) {
        state.SetLabel("phased, uncompressed");
        for (const QWidgetEffect* panel : builder->findChildren<QWidgetEffect*>().mid(1))
            setSlider(*panel, "Phasing", 100);
        setSlider(*builder, "Compression", 0);
    }
    setDuration(kLongestPeriod);
    QTimer::singleShot(0, [] { static_cast<QMessageBox*>(QApplication::activeModalWidget())->done(QMessageBox::Yes); });
    for (auto _ : state)
        trigger("Generate");
}
BENCHMARK_REGISTER_F(SceneBuilder, generate)->DenseRange(0, 1)->Unit(benchmark::kMillisecond)->Iterations(1);

BENCHMARK_DEFINE_F(SceneBuilder, frameIntervals)(benchmark::State& state)
{
    std::vector<double> errors;
    QElapsedTimer sinceLast;
    for (auto _ : state) {
        const QORVTimer clock([&] {
            show().Process();
            if (sinceLast.isValid()) errors.push_back(std::abs(sinceLast.nsecsElapsed() / 1e6 - ORVTime::kTickMSecs));
            sinceLast.start();
            builder->processTask();
            QMetaObject::invokeMethod(builder, &QView2D::updateView, Qt::QueuedConnection);
        });
        QEventLoop loop;
        QTimer::singleShot(4000, &loop, &QEventLoop::quit);
        loop.exec();
    }
    std::sort(errors.begin(), errors.end());
    state.counters["median ms off"] = errors[errors.size() / 2];
    state.counters["worst ms off"] = errors.back();
}
BENCHMARK_REGISTER_F(SceneBuilder, frameIntervals)->Unit(benchmark::kMillisecond)->Iterations(1);

// The worst tick of a generator: the last frame of the longest period, then the first, both right after a change.
void slowestTick(benchmark::State& state)
{
    const EffectEntry& entry = matrixEffects().at(state.range(0));
    state.SetLabel(entry.name);
    const std::unique_ptr<QEffect> effect = entry.factory();
    for (auto _ : state) {
        effect->setPeriod(ORVTime(kLongestPeriod));
        static_cast<QEffectMatrixColor&>(*effect).frame(kLongestPeriod - 1);
        static_cast<QEffectMatrixColor&>(*effect).frame(0);
    }
}
// All but the movie, which only picks a picture.
BENCHMARK(slowestTick)->DenseRange(0, 6)->Unit(benchmark::kMillisecond);

} // namespace
