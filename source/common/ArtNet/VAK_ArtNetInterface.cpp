#include "ArtNet/VAK_ArtNetInterface.h"

#include "ArtNet/VAK_ArtNetBusConfiguration.h"
#include "runtime/VAK_Tables.h"

std::string VAK_ArtNetInterface::getOemName()
{
    return VAK_ArtNetBusConfiguration::getOemName(getOemCode());
}

std::string VAK_ArtNetInterface::getStyleName()
{
    return VAK_Tables::artNetNodeKind(getStyle());
}

unsigned VAK_ArtNetInterface::getPortCount()
{
    VAK_MutexLocker locker(infoMutex);
    return static_cast<unsigned>(info.ports.size());
}

ArtNet::Port VAK_ArtNetInterface::portAt(unsigned port)
{
    VAK_MutexLocker locker(infoMutex);
    return port < info.ports.size() ? info.ports[port] : ArtNet::Port();
}

std::vector<unsigned> VAK_ArtNetInterface::findInputPorts(std::uint16_t portAddress)
{
    VAK_MutexLocker locker(infoMutex);
    std::vector<unsigned> found;
    for (unsigned i = 0; i < info.ports.size(); ++i)
        if (info.ports[i].inputAddress == portAddress) found.push_back(i);
    return found;
}

void VAK_ArtNetInterface::notifyChanged()
{
    listeners.notify(&ConfigurationChangedListener::onConfigurationChanged, this);
}
