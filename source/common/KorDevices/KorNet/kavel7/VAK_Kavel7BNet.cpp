#include "KorDevices/KorNet/kavel7/VAK_Kavel7BNet.h"

#include "KorDevices/KorNet/session/VAK_KorNetDmxUniverse.h"
#include "KorDevices/models/kavel7/Kavel7Models.h"

class VAK_Kavel7BNet::VAK_Kavel7DmxUniverse : public VAK_KorNetDmxUniverse
{
public:
    VAK_Kavel7DmxUniverse(unsigned index, VAK_KorNetDevice& device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object("VAK_Kavel7BNet::VAK_Kavel7DmxUniverse"), VAK_KorNetDmxUniverse(index, device, capabilities)
    {
    }

    bool hasCapability(unsigned wanted) override
    {
        constexpr std::uint16_t kFirstFirmwareWithInput = 0x0122;
        if (wanted != Output && device.getFirmwareVersion() < kFirstFirmwareWithInput) return false;
        return VAK_KorNetDmxUniverse::hasCapability(wanted);
    }
};

VAK_Kavel7BNet::VAK_Kavel7BNet(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Kavel7BNet"), KorModel(Models::kKavel7B), VAK_KorNetSSaDevice(bus, record)
{
    offerInterface(VAK_KorSettingsInterfaceId, nullptr);
    takeFirstAnswer(record);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel7BNet::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Kavel7DmxUniverse>(index, *this, capabilities);
}
