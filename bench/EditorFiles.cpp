// The library editor's files. A fixture type of 8 modes with 100 channels of 50 presets is read, and written, in under
// half a second; one such mode is checked in under 10 ms; 1,000 ordinary files are converted in under 5 s.
#include "editor/check/CZFLScanner.h"
#include "editor/check/CheckRules.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/support/ApplicationFolder.h"
#include "tests/editor/model/SampleFixtures.h"

#include <QDir>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace zephora {
namespace {

// Makes 8 * 100 * 50 = 40,000 presets. Those of a channel take five values each without gap or
// overlap, from 0-4 for the first to 245-249 for the last, which stays within a DMX byte.
CLibZFL largeFixture()
{
    CLibZFL fixture;
    while (fixture.modeCount() < 8) {
        CZFLMode& mode = addMode(fixture);
        while (mode.channelCount() < 100) {
            CZFLChannel& channel = addChannel(mode, ChannelType::Gobo);
            for (int i = 0; i < 50; ++i)
                addPreset(channel, PresetFunction::Gobo, QString("Gobo %1").arg(i), 5 * i, 5 * i + 4).icon =
                    QString(R"(Zephora\icon\GShape%1)").arg(i);
        }
    }
    return fixture;
}

void EditorWriteLargeFixture(benchmark::State& state)
{
    const QTemporaryDir folder;
    CLibZFL fixture = largeFixture();
    // Each pass writes to the same name, so passes after the first meet a file that is already
    // there.
    for (auto _ : state)
        if (!saveZfl2File(fixture, folder.filePath("Large.zfl2"))) state.SkipWithError("not saved");
}
BENCHMARK(EditorWriteLargeFixture)->Unit(benchmark::kMillisecond);

void EditorReadLargeFixture(benchmark::State& state)
{
    const QTemporaryDir folder;
    CLibZFL fixture = largeFixture();
    // Done before the timing. If this write fails, the loop reports it as "not read".
    saveZfl2File(fixture, folder.filePath("Large.zfl2"));
    // Loads into the fixture that was just written, so the first read meets a full object, not an
    // empty one.
    for (auto _ : state)
        if (!loadZfl2File(fixture, folder.filePath("Large.zfl2"))) state.SkipWithError("not read");
}
BENCHMARK(EditorReadLargeFixture)->Unit(benchmark::kMillisecond);

void EditorCheckLargeMode(benchmark::State& state)
{
    const CLibZFL fixture = largeFixture();
    // Looked up once, outside the timed loop.
    const QString folder = applicationFolder();
    for (auto _ : state) {
        // The result is used for nothing else, and the compiler could otherwise drop the work.
        benchmark::DoNotOptimize(CZFLScanner().checkMode(*fixture.modes[0]));
        for (const auto& channel : fixture.modes[0]->channels) {
            // New for each channel, so that findings don't pile up over the 100 channels and slow
            // the later ones.
            PresetList missing;
            QString message;
            checkPresetIcons(*channel, missing, folder, message);
            checkUndefPresets(*channel, message);
            checkLinearPresets(*channel, message);
        }
    }
}
BENCHMARK(EditorCheckLargeMode)->Unit(benchmark::kMillisecond);

void EditorConvertFiles(benchmark::State& state)
{
    const QFileInfoList shipped = QDir(applicationFolder() + "/Zephora/Generic").entryInfoList({"*.zfl2"});
    // Besides leaving nothing to convert, an empty list would make the remainder below a division
    // by zero.
    if (shipped.isEmpty()) qFatal("the folder Zephora is missing");
    const QTemporaryDir folder;
    // One iteration is all 1,000 files, so the reported time is to be held against the 5 s as it
    // stands.
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i) {
            CLibZFL fixture;
            // Goes round the shipped files: if there were 30, number 30 would be the first again.
            // The export runs only after a successful read, and each result has its own name,
            // 0.zfl to 999.zfl, which the next iteration writes again.
            if (!loadZfl2File(fixture, shipped[i % shipped.size()].filePath()) ||
                !exportZfl2002(fixture, 0, ColorExport::RgbValues, folder.filePath(QString("%1.zfl").arg(i))))
                qFatal("not converted");
        }
}
BENCHMARK(EditorConvertFiles)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace zephora
