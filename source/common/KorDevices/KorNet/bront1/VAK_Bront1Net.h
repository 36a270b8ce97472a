#pragma once

#include "KorDevices/KorNet/session/VAK_KorNetSSaDevice.h"
#include "KorDevices/models/bront1/VAK_Bront1.h"

// What the Bront1A and the Bront1B have in common on Ethernet: two outputs, and no restart.
class VAK_Bront1Net : public VAK_KorNetSSaDevice
{
public:
    bool restart(bool, bool) override { return notSupported(); }

protected:
    VAK_Bront1Net(VAK_KorNetBus& bus, const KorNetRecord& record);
};

class VAK_Bront1ANet : public VAK_Bront1Net, public VAK_Bront1A
{
public:
    VAK_Bront1ANet(VAK_KorNetBus& bus, const KorNetRecord& record);
};

class VAK_Bront1BNet : public VAK_Bront1Net, public VAK_Bront1B
{
public:
    VAK_Bront1BNet(VAK_KorNetBus& bus, const KorNetRecord& record);
};
