// The way into the hardware library: lists the Art-Net nodes on the local networks, and sends one frame to the first
// output of each. The arguments are the levels of the first channels; without any, nothing is sent.
#include "ArtNet/VAK_ArtNetBus.h"
#include "ArtNet/VAK_ArtNetInterface.h"
#include "devices/VAK_Device.h"
#include "devices/VAK_VakLibrary.h"
#include "devices/dmx/VAK_DmxIoInterface.h"

#include <cstdlib>
#include <iostream>

namespace {

// Every host program names itself with a number.
constexpr auto kSoftwareCode = static_cast<VAK_SoftwareCode>(0);

class ArtNetProfile : public VAK_StandardSoftwareProfile
{
public:
    bool isBusEnabled(int busType) override { return busType == VAK_ArtNetBusType; }
};

bool sendToFirstOutput(VAK_Device& device, const VAK_DmxSecurisedBuffer& frame)
{
    auto* dmx = device.findInterface<VAK_DmxIoInterface>();
    for (unsigned port = 0; port < dmx->getUniverseCount(); ++port) {
        VAK_DmxUniverse* universe = dmx->getUniverse(port);
        if (universe && universe->setMode(VAK_DmxUniverse::Output)) return universe->sendDmx(frame);
    }
    return false;
}

} // namespace

int main(int argc, char** argv)
{
    VAK_DmxSecurisedBuffer frame(VAK_DmxSecurisedBuffer::UniverseSize);
    for (unsigned i = 0; i + 1 < unsigned(argc) && i < frame.size(); ++i)
        frame[i] = static_cast<std::uint8_t>(std::atoi(argv[i + 1]));

    registerArtNetBus();
    VAK_VakLibrary& library = *VAK_VakLibrary::instance();
    library.setSoftware(kSoftwareCode, std::make_unique<ArtNetProfile>());
    if (!library.enumerate(VAK_KeptFirmware::none())) {
        std::cerr << VAK_Object::getLastErrorText() << '\n';
        return 1;
    }

    std::cout << library.getDeviceCount() << " node(s)\n";
    for (unsigned i = 0; VAK_Device* device = library.getDevice(i); ++i) {
        if (!device->open(true)) continue;
        auto* node = device->findInterface<VAK_ArtNetInterface>();
        std::cout << device->getUniqueId() << "  " << node->getShortName() << "  " << node->getPortCount()
                  << " port(s)";
        if (argc > 1) std::cout << (sendToFirstOutput(*device, frame) ? ", frame sent" : ", no frame sent");
        std::cout << '\n';
        device->close();
    }
    return 0;
}
