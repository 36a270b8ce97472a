// The faders of a universe follow the output frame 25 times a second: what one frame costs the GUI thread.
#include "Core/CORVFixture.h"
#include "Core/CORVShow.h"
#include "app/QORVStyle.h"
#include "widgets/QControlChannel.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QScrollArea>
#include <QStyleFactory>
#include <benchmark/benchmark.h>

namespace {

class Faders
{
public:
    Faders()
    {
        auto* row = new QWidget;
        auto* layout = new QHBoxLayout(row);
        layout->setContentsMargins(0, 0, 0, 0);
        layout->setSpacing(1);
        for (int i = 0; i < CDmxAddr::kChannelsPerUniverse; ++i) {
            auto* fader = new QControlChannel;
            fader->setChannel(show_.GetPatchChannel(i));
            layout->addWidget(fader);
            faders_.append(fader);
        }
        area_.setWidget(row);
        area_.setWidgetResizable(true);
        // Most of a full HD screen; 58 faders can be seen.
        area_.resize(1900, 350);
        area_.show();
        QCoreApplication::processEvents();
    }

    void showFrame(uchar level)
    {
        for (QControlChannel* fader : qAsConst(faders_))
            fader->setValue(level);
        QCoreApplication::processEvents();
    }

private:
    CORVShow show_;
    QScrollArea area_;
    QList<QControlChannel*> faders_;
};

QApplication& application()
{
    static int argc = 1;
    static char name[] = "bench";
    static char* argv[] = {name, nullptr};
    qputenv("QT_QPA_PLATFORM", "offscreen");
    static QApplication* const app = [] {
        auto* made = new QApplication(argc, argv);
        QORVStyle::applyWhiteLook(QStyleFactory::create("windows"));
        return made;
    }();
    return *app;
}

// With every level changed, and with none.
void refreshUniverse(benchmark::State& state)
{
    application();
    Faders faders;
    uchar level = 0;
    for (auto _ : state) {
        level = uchar(level + state.range(0));
        faders.showFrame(level);
    }
}
BENCHMARK(refreshUniverse)->Arg(1)->Arg(0)->ArgName("change")->Unit(benchmark::kMillisecond);

// Once at the start of the program.
void buildUniverse(benchmark::State& state)
{
    application();
    for (auto _ : state)
        Faders faders;
}
BENCHMARK(buildUniverse)->Unit(benchmark::kMillisecond);

} // namespace
