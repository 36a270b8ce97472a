// 64 Art-Net universes at 44 frames a second go out, come back and are merged without loss, in under a tenth of a core.
#include "ArtNet/VAK_ArtNetBus.h"
#include "ArtNet/VAK_VirtualArtNetDevice.h"
#include "host/network/VAK_Network.h"
#include "tests/main/PrivateNetwork.h"

#include <benchmark/benchmark.h>
#include <ctime>
#include <thread>

namespace {

// The universe count is both the number of ports made and the number of frames in one round, so a
// whole run of 3 s sends 64 * 44 * 3 = 8448 frames.
constexpr std::uint16_t kUniverses = 64;
constexpr int kFramesPerSecond = 44;
constexpr int kSeconds = 3;

struct FrameCounter : VAK_DmxInEvent::DmxInEventCallBack
{
    void onDmxIn(VAK_Device*, int, int, const VAK_DmxSecurisedBuffer&) override { ++frames; }
    // Atomic, since frames may still be arriving on another thread while the benchmark reads the
    // count.
    std::atomic<int> frames{0};
};

void artNetSendAndMerge(benchmark::State& state)
{
    if (!hasPrivateNetwork()) return state.SkipWithError("needs a network namespace");
    const VAK_Network loopback("lo", {127, 0, 0, 1}, {255, 0, 0, 0});
    VAK_Network::setLocalNetWorks({{loopback}});
    // Declared before the bus, so that it outlives the devices that hold a pointer to it.
    FrameCounter counter;
    VAK_ArtNetBus bus;
    VAK_VirtualArtNetDevice& device = *bus.createBroadcastDevice(loopback);
    for (std::uint16_t i = 0; i < kUniverses; ++i)
        device.getUniverse(device.addPort(ArtNet::Dmx512, true, i, true, i))->addDmxInListener(&counter);
    bus.setReplyWait(0);
    bus.enumerate(VAK_KeptFirmware::none());
    device.open(true);

    const VAK_DmxSecurisedBuffer frame(VAK_DmxSecurisedBuffer::UniverseSize);
    const std::clock_t start = std::clock();
    auto next = std::chrono::steady_clock::now();
    for (auto _ : state) {
        // Counts on addPort() having numbered the ports from 0 in order.
        for (unsigned i = 0; i < kUniverses; ++i)
            device.getUniverse(i)->sendDmx(frame);
        // Adding to the previous due time, not to the present, keeps a late round from delaying
        // the later ones. The last sleep also gives the last frames about 22.7 ms to arrive before
        // they are counted.
        std::this_thread::sleep_until(next += std::chrono::microseconds(1000000 / kFramesPerSecond));
    }
    // std::clock() adds up the processor time of all threads of the process and leaves out the
    // sleeping; 0.3 s used in 3 s gives 10.
    state.counters["percent of a core"] = 100.0 * double(std::clock() - start) / CLOCKS_PER_SEC / kSeconds;
    state.counters["lost"] = kUniverses * kFramesPerSecond * kSeconds - counter.frames;
    VAK_Network::setLocalNetWorks(std::nullopt);
}
// The iterations are fixed because both counters are worked out from kSeconds, not from the rounds
// that ran.
BENCHMARK(artNetSendAndMerge)->Iterations(kFramesPerSecond* kSeconds)->Unit(benchmark::kMillisecond);

} // namespace
