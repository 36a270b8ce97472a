#pragma once

#include "KorDevices/KorUsb/VAK_KorTobrinNxpDevice.h"
#include "KorDevices/KorUsb/VAK_UsbIoPortDevice.h"
#include "KorDevices/KorUsb/kavel7/VAK_Kavel7Model.h"
#include "KorDevices/firmware/VAK_ModelFirmware.h"

// The Kavel7A on USB: three DMX lines that send or receive, a clock, eight input ports and three buttons.
class VAK_Kavel7A : public VAK_KorTobrinNxpDevice,
                    public VAK_Kavel7Model,
                    public VAK_ModelFirmware,
                    public VAK_UsbIoPortDevice<2>
{
public:
    static constexpr std::int32_t kProductId = 0x0411;

    VAK_Kavel7A(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    // VAK_Device
    int getProductType() override;
    bool hasInterface(int id) override;
    VAK_Interface* getInterface(int id) override;

    // VAK_KorUsbDevice
    std::int32_t getProductId() override { return kProductId; }
    std::int32_t getBootloaderProductId() override { return kProductId - 1; }

    // VAK_KorSettingsInterface
    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;

    // VAK_DmxIoInterface
    unsigned getUniverseCount() override { return 3; }

    // VAK_IoPortInterface
    int getButtonCount() override;
    std::string getButtonName(int index) override;

protected:
    bool initialize(bool full) override;
    bool hasStandAloneMemory() override { return true; }
    std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned index) override;
};
