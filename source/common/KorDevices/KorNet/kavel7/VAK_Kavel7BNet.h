#pragma once

#include "KorDevices/KorNet/session/VAK_KorNetSSaDevice.h"
#include "KorDevices/models/kavel7/VAK_Kavel7Model.h"

// The Kavel7B on Ethernet: three lines that send or receive. Its settings can be reached over USB only.
class VAK_Kavel7BNet : public VAK_KorNetSSaDevice, public VAK_Kavel7B
{
public:
    VAK_Kavel7BNet(VAK_KorNetBus& bus, const KorNetRecord& record);

    bool restart(bool, bool) override { return notSupported(); }

protected:
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

private:
    class VAK_Kavel7DmxUniverse;
};
