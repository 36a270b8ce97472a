#include "KorDevices/KorUsb/kavel9/VAK_Kavel9.h"

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDmxUniverse.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr std::int64_t kFirstBuildWithInputEvents = 1377036000; // 2013-08-20

} // namespace

class VAK_Kavel9::VAK_Kavel9DmxUniverse : public VAK_KorVarnakNxpDmxUniverse
{
public:
    VAK_Kavel9DmxUniverse(VAK_Kavel9* device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object(device->getClassName() + "_DmxUniverse"), VAK_KorVarnakNxpDmxUniverse(0, device, capabilities)
    {
    }

    bool hasCapability(unsigned wantedMode) override
    {
        return (wantedMode != InputEvents || device->getFirmwareBuildTime() >= kFirstBuildWithInputEvents) &&
               VAK_KorVarnakNxpDmxUniverse::hasCapability(wantedMode);
    }
};

VAK_Kavel9::VAK_Kavel9(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel9"), VAK_KorVarnakNxpDevice(std::move(transfert), bus, KeyAgreement::BeforeChecks)
{
}

bool VAK_Kavel9::writeParameterBlock(const void* data, std::size_t length)
{
    if (hasSettings()) return VAK_KorVarnakNxpDevice::writeParameterBlock(data, length);
    createError(VAK_NotSupported);
    return false;
}

void VAK_Kavel9::buildSettings()
{
    addNameItem();
    addStartingSceneSettings();
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel9::makeUniverse(unsigned, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Kavel9DmxUniverse>(this, capabilities);
}
