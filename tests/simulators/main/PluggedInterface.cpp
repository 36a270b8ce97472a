// Linked into the main program, this lets it find an interface in a USB socket where there is none.
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedUsb.h"

#include <algorithm>
#include <string>

namespace {

struct PluggedInterface
{
    PluggedInterface()
    {
        const std::string name = "STAGE";
        const auto interface = std::make_shared<SimulatedInterface>();
        std::copy(name.begin(), name.end(), interface->parameters.begin() + SimulatedInterface::kNameOffset);
        usb.plug(interface);
    }

    SimulatedUsb usb;
};

const PluggedInterface pluggedInterface;

} // namespace
