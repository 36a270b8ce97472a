// Linked into the main program, this lets it find an interface in a USB socket where there is none. The environment
// variable CORVANE_SIMULATED_MODEL names the model; without it, it is a Kavel7A.
#include "devices/kor/VAK_MakerData.h"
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
    std::fprintf(stderr, "\n");
    std::_Exit(EXIT_FAILURE);
}

struct PluggedInterface
{
    PluggedInterface()
    {
        const char* name = std::getenv("CORVANE_SIMULATED_MODEL");
        const auto interface = makeSimulatedInterface(name ? name : "Kavel7A");
        if (!interface) refuse(name);
        VAK_MakerData::acceptStandIns(true); // the program sees no real USB
        usb.plug(interface);
    }

    SimulatedUsb usb;
};

const PluggedInterface pluggedInterface;

} // namespace
