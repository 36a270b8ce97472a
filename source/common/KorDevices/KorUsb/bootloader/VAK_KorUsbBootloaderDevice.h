#pragma once

#include "KorDevices/KorUsb/VAK_UsbDevice.h"
#include "KorDevices/KorUsb/VAK_UsbInterface.h"
#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"

#include <memory>

struct ModelDescription;
struct VAK_UsbControlRequest;

// One of the maker's USB interfaces while it runs its boot loader; the model's description says which. This class
// writes plain images. It belongs to the bus that found it, or to the device that restarted its hardware into the boot
// loader. One thread drives it at a time.
class VAK_KorUsbBootloaderDevice : public VAK_UsbDevice, public VAK_UsbInterface, public VAK_BootloaderInterface
{
public:
    // The device of the class that speaks the model's flash protocol.
    static std::unique_ptr<VAK_UsbDevice> create(const ModelDescription& model,
                                                 std::shared_ptr<VAK_UsbTransfert> transfert);

    VAK_KorUsbBootloaderDevice(const ModelDescription& model, std::shared_ptr<VAK_UsbTransfert> transfert);

    // VAK_Device
    void close(int newState = Closed) override;
    int getProductType() override;
    std::string getUniqueId() override;
    int getBusType() override;
    std::string getSvgPicture() override;

    // VAK_UsbDevice, VAK_UsbInterface
    void setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> transfert) override;
    std::int32_t getVendorId() override;
    std::int32_t getProductId() override;
    std::string getSerialNumberText() override { return {}; }
    std::string getPath() override;
    std::string getUsbDescriptorProductName() override;

    // VAK_BootloaderInterface
    std::uint16_t getImageVersion(VAK_FirmwareChannel channel) override;
    std::int64_t getImageBuildTime(VAK_FirmwareChannel channel) override;
    std::string getFirmwareChannelName(VAK_FirmwareChannel channel) override;
    bool updateFirmware(VAK_FirmwareChannel channel) override;
    bool restartDevice(bool hotPlugExpected) override;
    bool restartIntoApplication(bool hotPlugExpected, VAK_Device* application) override;
    std::uint32_t getSerialNumber() override;
    bool readChipId(ChipId& id) override;
    std::int32_t getCipherIndex() override;
    bool writeProduction(const std::uint8_t* header, std::vector<std::uint8_t> data) override;

protected:
    static constexpr std::uint8_t kFirmwarePageRequest = 16;
    static constexpr std::uint32_t kPageSize = 256;
    static constexpr char kUpdateText[] = "Updating firmware";

    bool connect(bool full) override;

    // Writes an image that was checked, with the device's lock held.
    virtual bool writeImage(VAK_FirmwareChannel channel);
    // Writes the data page by page from address 0; `text` goes to the progress listeners.
    virtual bool writeFlashBuffer(std::uint8_t request, std::uint32_t size, const std::uint8_t* data,
                                  const std::string& text);
    // Sends the page at that address once; zeros stand for what lies beyond `size`.
    bool writePage(std::uint8_t request, std::uint32_t address, std::uint32_t size, const std::uint8_t* data);

    // False with VAK_DeviceNotOpen while the communication is closed, VAK_InvalidUsbTransfer without a channel.
    bool checkReady();
    bool readControl(const VAK_UsbControlRequest& request);
    bool writeControl(const VAK_UsbControlRequest& request);
    // Closes the device when the thread's last error says that the hardware is gone. The error stays.
    void handleUsbError();

    const ModelDescription& model;

private:
    bool writePageWithRetries(std::uint8_t request, std::uint32_t address, std::uint32_t size,
                              const std::uint8_t* data);
    bool checkTransfert(const char* operation);

    std::shared_ptr<VAK_UsbTransfert> transfert; // guarded by the device's lock
};
