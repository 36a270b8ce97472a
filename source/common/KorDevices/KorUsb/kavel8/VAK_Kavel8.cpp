#include "KorDevices/KorUsb/kavel8/VAK_Kavel8.h"

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDmxUniverse.h"

namespace {

constexpr std::uint16_t kFirstVersionWithInputEvents = 0x0109;

} // namespace

class VAK_Kavel8::VAK_Kavel8DmxUniverse : public VAK_KorVarnakNxpDmxUniverse
{
public:
    VAK_Kavel8DmxUniverse(unsigned index, VAK_Kavel8* device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object("VAK_Kavel8"), VAK_KorVarnakNxpDmxUniverse(index, device, capabilities)
    {
    }

    bool hasCapability(unsigned wantedMode) override
    {
        return (wantedMode != InputEvents || device->getFirmwareVersion() >= kFirstVersionWithInputEvents) &&
               VAK_KorVarnakNxpDmxUniverse::hasCapability(wantedMode);
    }
    int getKindCode() override { return index == 0 ? 1 : 0; }
};

// Both models have the same key.
VAK_Kavel8::VAK_Kavel8(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Kavel8"), VAK_KorVarnakNxpDevice(std::move(transfert), bus, KeyAgreement::BeforeLiveDmx),
      VAK_UsbKorDhRsaCryptography<1024>(*this, VAK_Tables::Kavel8A), VAK_UsbIoPortDevice<2>(this)
{
}

VAK_Kavel8::~VAK_Kavel8() = default;

void VAK_Kavel8::buildSettings()
{
    addNameItem();
    addClockItems();
    addStartingSceneSettings();
    getModel().parameters.settings.addItems(*this, this);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Kavel8::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Kavel8DmxUniverse>(index, this, capabilities);
}
