#include "devices/VAK_SoftwareProfile.h"

#include "devices/VAK_Bus.h"

bool VAK_StandardSoftwareProfile::isBusEnabled(int busType)
{
    return busType == VAK_UsbBus || busType == VAK_EthernetBus;
}
