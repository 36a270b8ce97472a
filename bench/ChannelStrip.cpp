// The library editor with a mode of 200 channels, and a channel of 128 presets open: an edit with its check and
// repaint, and one step of a drag or a scroll, may each take 16 ms.
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/presets/CChannelPresets.h"
#include "editor/controls/presets/PendingPresets.h"
#include "editor/dialogs/checker/CheckLibDlg.h"
#include "tests/editor/EditorTest.h"

#include <benchmark/benchmark.h>

namespace zephora {
namespace {

// Builds the large mode, shows it and opens its first channel before any timing starts. Each
// benchmark makes its own, then passes measure() the one action to be timed.
struct LargeMode
{
    LargeMode()
    {
        // Must come before the presets are read below: an empty catalogue would make the remainder
        // by gobos.size() a division by zero.
        context.catalogues.buildPresetCatalogues();
        context.setActiveView(&view);
        view.resize(1900, 1000);
        view.show();
        const QVector<CPresetParam>& gobos = context.catalogues.presets(PresetFamily::Gobo);
        for (int i = 0; i < 200; ++i) {
            CChannel& channel = insertChannel(strip.currentMode(), i, ChannelType::Gobo, "Gobo", document.library);
            QVector<CCurPreset> presets;
            // Only channel 0, the one opened below, gets 128 presets. The remainder starts the
            // catalogue again when it is shorter than that.
            while (presets.size() < (i == 0 ? 128 : 16))
                presets += CCurPreset(gobos[presets.size() % gobos.size()], PresetFamily::Gobo);
            insertPendingPresets(strip.presetSite(channel), presets, -1, false);
        }
        strip.refreshLibrary();
        strip.openPresetEditor(0);
        // Handles the events left by the set-up now, so that the first measured step doesn't pay
        // for them.
        QCoreApplication::processEvents();
    }

    // `step` gets 1 and -1 in turn.
    template <typename Step>
    void measure(benchmark::State& state, Step step)
    {
        // Flipped before use, so the first step gets -1 and the second 1. The steps cancel out,
        // and a long run stays near where it began.
        int direction = 1;
        for (auto _ : state) {
            step(direction = -direction);
            // Inside the timed loop, so that the repaints a step has queued are part of its time.
            QCoreApplication::processEvents();
        }
    }

    // The order matters: the checker and the view are built from the context, the strip comes from
    // the view and the editor from the strip.
    EditorContext context;
    CheckLibDlg checker{context};
    DocumentBase document;
    CZephoraView view{context, document};
    CDrawChannels& strip = *view.channelStrip();
    CChannelPresets& editor = strip.presetEditor();
    TestMouse mouse;
};

void stripEditAndCheck(benchmark::State& state)
{
    LargeMode large;
    large.checker.show();
    const QPoint box = large.editor.zones(1).flagBox(PresetFlag::Rotary).center();
    // Clicks the same point each time, so the direction isn't needed.
    large.measure(state, [&](int) { large.mouse.click(large.editor, box); });
}
BENCHMARK(stripEditAndCheck)->Unit(benchmark::kMillisecond);

void stripDragBoundary(benchmark::State& state)
{
    LargeMode large;
    // The top edge of zone 2, taken 50 pixels in from its left corner.
    const QPoint boundary = large.editor.zones(2).tile.topLeft() + QPoint(50, 0);
    large.mouse.moveTo(large.editor, boundary);
    large.mouse.press();
    // Measured from the starting point, not from the last position: the mouse goes to 2 pixels
    // above, then 2 below, so each move after the first spans 4 pixels.
    large.measure(state, [&](int direction) { large.mouse.moveTo(large.editor, boundary + QPoint(0, 2 * direction)); });
    large.mouse.release();
}
BENCHMARK(stripDragBoundary)->Unit(benchmark::kMillisecond);

void stripScrollPresets(benchmark::State& state)
{
    LargeMode large;
    large.measure(state, [&](int direction) { large.mouse.turnWheel(large.editor, {50, 200}, direction); });
}
BENCHMARK(stripScrollPresets)->Unit(benchmark::kMillisecond);

void stripScrollChannels(benchmark::State& state)
{
    LargeMode large;
    large.measure(state, [&](int direction) { large.mouse.turnWheel(large.strip, {300, 100}, direction); });
}
BENCHMARK(stripScrollChannels)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace zephora
