/*
 * Gives the interface its id and name, and a setMac that fails with VAK_NotSupported unless a
 * device overrides it.
 */
#include "devices/interfaces/VAK_EthernetInterface.h"

#include "runtime/VAK_Error.h"

VAK_EthernetInterface::VAK_EthernetInterface() : VAK_Interface(VAK_EthernetInterfaceId) {}

std::string VAK_EthernetInterface::getInterfaceName() const
{
    return "Ethernet";
}

bool VAK_EthernetInterface::setMac(const std::vector<unsigned char>&)
{
    createError(VAK_NotSupported);
    return false;
}
