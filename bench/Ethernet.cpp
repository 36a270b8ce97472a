// A file of 10 MB goes to an interface on the loopback network in under five seconds, and meanwhile the frames of the
// playback reach another one 40 ms apart, give or take one.
#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorNet/session/VAK_KorNetSSaDevice.h"
#include "app/playback/QORVTimer.h"
#include "simulators/SimulatedEthernet.h"
#include "tests/main/PrivateNetwork.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>

namespace {

// The shift makes binary megabytes: 10 × 1,048,576 = 10,485,760 bytes.
constexpr std::size_t kFileSize = 10 << 20;
constexpr double kTickMilliseconds = 40;

// Gives null if the bus has no device of this class at the index, if it does not open, or if its
// first universe refuses the output mode. The tests run in that order, so a failed cast is never
// dereferenced.
VAK_KorNetSSaDevice* openDevice(VAK_KorNetBus& bus, unsigned index)
{
    auto* device = dynamic_cast<VAK_KorNetSSaDevice*>(bus.getDevice(index));
    return device && device->open(true) && device->getUniverse(0)->setMode(VAK_DmxUniverse::Output) ? device : nullptr;
}

void fileWhilePlaying(benchmark::State& state)
{
    if (!hasPrivateNetwork()) return state.SkipWithError("it would poll the real network");
    const LoopbackAdapter adapter;
    SimulatedEthernet stage("Kavel7BNet", 2), panel("Bront3ANet", 3);
    VAK_KorNetBus bus;
    bus.enumerate({});
    // The jitter is later read from stage, so the device at index 0 has to be the one that stage
    // simulates.
    VAK_KorNetSSaDevice* playing = openDevice(bus, 0);
    VAK_KorNetSSaDevice* storing = openDevice(bus, 1);
    if (!playing || !storing) return state.SkipWithError("the interfaces did not open");

    const std::vector<unsigned char> file(kFileSize, 0x42);
    const VAK_DmxSecurisedBuffer frame(512);
    // The callback holds playing and frame by reference. As the last of these locals the timer is
    // destroyed first, before the frame and the bus go.
    const QORVTimer playback([&] { playing->getUniverse(0)->sendDmx(frame); });
    for (auto _ : state)
        if (!storing->writeFile("large", file)) state.SkipWithError("the file was not written");

    const std::vector<std::uint64_t> times = stage.snapshot().frameTimes;
    std::vector<double> jitter;
    // Two frames make one interval, hence the start at 1. The times are in microseconds: 41,500
    // between two frames is 41.5 ms and counts as 1.5 ms of jitter.
    for (std::size_t index = 1; index < times.size(); ++index)
        jitter.push_back(std::abs((times[index] - times[index - 1]) / 1000.0 - kTickMilliseconds));
    // With fewer than two frames there is no interval, and back() on an empty vector would be
    // undefined.
    if (jitter.empty()) return;
    std::sort(jitter.begin(), jitter.end());
    state.counters["median_jitter_ms"] = jitter[jitter.size() / 2];
    state.counters["worst_jitter_ms"] = jitter.back();
}
BENCHMARK(fileWhilePlaying)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

} // namespace
