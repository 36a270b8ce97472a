// A large fixture library is listed with the modes and channel counts of every fixture: 5,000 files in under a second.
#include "Core/library/CZFLFixture.h"

#include <QDirIterator>
#include <QFile>
#include <QTemporaryDir>

#include <benchmark/benchmark.h>

namespace {

constexpr int kFiles = 5000;

// The library that ships with the program, over and over.
void fillLibrary(const QString& folder)
{
    QStringList shipped;
    for (QDirIterator files("Zephora/Generic", {"*.zfl2"}, QDir::Files); files.hasNext();)
        shipped += files.next();
    if (shipped.isEmpty()) qFatal("run this beside the folder Zephora");
    for (int i = 0; i < kFiles; ++i)
        QFile::copy(shipped[i % shipped.size()], QStringLiteral("%1/%2.zfl2").arg(folder).arg(i));
}

void ScanLibrary(benchmark::State& state)
{
    const QTemporaryDir folder;
    fillLibrary(folder.path());
    for (auto _ : state) {
        int channels = 0;
        for (QDirIterator files(folder.path(), {"*.zfl2"}, QDir::Files); files.hasNext();)
            channels += CZFLFixture(files.next(), true).GetNbChannel();
        benchmark::DoNotOptimize(channels);
    }
}
BENCHMARK(ScanLibrary)->Unit(benchmark::kMillisecond);

} // namespace
