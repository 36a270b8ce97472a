// The file set of 50 scenes of a minute each over 1,536 channels that always fade is made in under two seconds, an
// image of 256 kB in under 20 milliseconds.
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "tests/StandAlone/SampleShows.h"

#include <benchmark/benchmark.h>

namespace {

using namespace SampleShows;

// Takes the files in chunks, as a transport does, and keeps nothing.
struct CountingWriter : VAK_Writer
{
    void setProgress(std::uint32_t, std::uint32_t, const VAK_WString&) override {}
    bool writeFile(const std::string&, std::istream& data, std::uint64_t) override
    {
        for (char chunk[512]; data; size += data.gcount())
            data.read(chunk, sizeof chunk);
        return true;
    }

    std::int64_t size = 0;
};

void sampledFileSet(benchmark::State& state)
{
    constexpr unsigned kChannels = 1536;
    VAK_CsaShow show(kChannels, 1);
    for (unsigned channel = 0; channel < kChannels; ++channel) {
        show.channelSetting(channel).setFlag7(true);
        // Pan and tilt of moving heads with sixteen channels.
        if (channel % 16 == 0 || channel % 16 == 2) show.setChannelPatch(channel, channel + 1);
    }
    for (unsigned number = 1; number <= 50; ++number) {
        VAK_CsaScene& scene = addScene(show, number);
        for (unsigned step = 0; step < 30; ++step) {
            VAK_ByteArray levels(kChannels);
            for (unsigned channel = 0; channel < kChannels; ++channel)
                levels[channel] = number + step * 101 + channel * 7;
            addStep(scene, 50, 0, levels);
        }
    }
    CountingWriter writer;
    for (auto _ : state)
        if (!VAK_SsaShow(show, VAK_PageSceneIndex(500, 50, 50), 25).exportFiles(writer, 3))
            state.SkipWithError("the export failed");
    state.SetBytesProcessed(writer.size);
}
BENCHMARK(sampledFileSet)->Unit(benchmark::kMillisecond);

void computedImage(benchmark::State& state)
{
    const auto show = plain(512, 1, 500);
    for (auto _ : state) {
        VAK_ByteArray image;
        if (!show->exportToByteArray(image, HighByteFirst)) state.SkipWithError("the export failed");
        benchmark::DoNotOptimize(image);
    }
}
BENCHMARK(computedImage)->Unit(benchmark::kMillisecond);

} // namespace
