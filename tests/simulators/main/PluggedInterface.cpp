// Linked into the main program, this lets it find an interface in a USB socket, or on the loopback network, where
// there is none. The environment variable CORVANE_SIMULATED_MODEL names the model; the default is a Kavel7A.
#include "devices/kor/VAK_MakerData.h"
#include "host/network/VAK_Network.h"
#include "simulators/SimulatedEthernet.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <cstdio>
#include <cstdlib>

namespace {

[[noreturn]] void refuse(const char* name)
{
    std::fprintf(stderr, "There is no simulated model \"%s\". Choose one of:", name);
    for (const SimulatedModel& model : simulatedModels())
        std::fprintf(stderr, " %s", model.name);
    std::fprintf(stderr, " Lnk1 Bront1ANet Bront1BNet Bront3ANet Kavel7BNet Kavel7CNet\n");
    std::_Exit(EXIT_FAILURE);
}

struct PluggedInterface
{
    PluggedInterface()
    {
        const char* name = std::getenv("CORVANE_SIMULATED_MODEL");
        VAK_MakerData::acceptStandIns(true); // the program sees no real USB and no real adapter
        if (name && SimulatedEthernet::findModel(name)) {
            adapter.emplace();
            ethernet.emplace(name);
            return;
        }
        VAK_Network::setLocalNetWorks(std::vector<VAK_Network>{});
        const auto interface = makeSimulatedInterface(name ? name : "Kavel7A");
        if (!interface) refuse(name);
        usb.plug(interface);
    }

    SimulatedUsb usb;
    std::optional<LoopbackAdapter> adapter;
    std::optional<SimulatedEthernet> ethernet;
};

PluggedInterface pluggedInterface;

} // namespace
