// Enciphering a frame and handing it to the USB may cost the tick 50 microseconds for each universe.
#include "KorDevices/KorUsb/UsbRegistration.h"
#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"
#include "KorDevices/KorUsb/transport/VAK_WinUsbBus.h"
#include "devices/kor/VAK_MakerData.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {

constexpr std::uint8_t kEndpoint = 0x02;
constexpr std::uint32_t kPatience = 1000; // milliseconds

// The frame before has always arrived, as it has after 40 ms. Where the model writes synchronously, the figure includes
// the simulator's deciphering.
void cipheredFrame(benchmark::State& state, const char* model)
{
    registerUsbModels();
    VAK_MakerData::acceptStandIns(true);
    SimulatedUsb usb;
    const auto hardware = makeSimulatedInterface(model);
    usb.plug(hardware);
    VAK_WinUsbBus bus(usb);
    bus.enumerate(VAK_KeptFirmware::all());
    auto* device = dynamic_cast<VAK_KorUsbDevice*>(bus.getDevice(0));
    if (!device || !device->open(true) || !device->getUniverse(0)->setMode(VAK_DmxUniverse::Output))
        state.SkipWithError("the interface doesn't open");

    const VAK_DmxSecurisedBuffer frame(VAK_DmxSecurisedBuffer::UniverseSize);
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        if (!device->getUniverse(0)->sendDmx(frame)) {
            state.SkipWithError("a frame was refused");
            break;
        }
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        device->getUsbTransfert()->waitAsyncTransfert(kEndpoint, kPatience);
        hardware->takeTransfers();
    }
    VAK_MakerData::acceptStandIns(false);
}
BENCHMARK_CAPTURE(cipheredFrame, Kavel8A, "Kavel8A")->UseManualTime()->Iterations(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(cipheredFrame, Mokki1A, "Mokki1A")->UseManualTime()->Iterations(2000)->Unit(benchmark::kMicrosecond);

} // namespace
