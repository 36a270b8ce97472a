#pragma once

#include "KorDevices/KorUsb/VAK_UsbDevice.h"
#include "KorDevices/KorUsb/VAK_UsbInterface.h"
#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "KorDevices/models/KorModel.h"
#include "devices/kor/VAK_UsbRequests.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

class VAK_BootloaderInterface;
class VAK_KorUsbBus;

// Base of the maker's USB interfaces while they run their firmware; in the boot loader they are other devices. Turns
// what every interface can do into vendor requests, follows USB errors with the device's state, and finds the hardware
// again when it restarted. Made by the bus, which owns it; the models derive from it through their family.
//
// Every operation that uses the channel holds the device's lock, so that frames, settings and files of one device never
// interleave. Operations that wait for the hardware to come back let go of it: in state Restarting nobody else uses the
// device. Call those without the lock.
class VAK_KorUsbDevice : public VAK_UsbInterface,
                         public VAK_UsbDevice,
                         public virtual VAK_UsbRequests,
                         public virtual KorModel,
                         protected VAK_UsbTransfert::AsynchonousTransfertCallBack
{
public:
    using DmxWriteMode = ModelDescription::DmxWriteMode;

    ~VAK_KorUsbDevice() override;

    // Null while the hardware is gone. Hold the device's lock as long as you use it.
    VAK_UsbTransfert* getUsbTransfert() const { return transfert.get(); }

    DmxWriteMode getDmxWriteMode() const { return getModel().usb.dmxWriteMode; }
    std::int32_t getBootloaderProductId() const { return getModel().bootloader.productId; }

    // The device object of this device's boot loader, closed; waits for it. Null when it doesn't come,
    // VAK_InternalError when another device's came. 0 accepts any serial number.
    virtual std::unique_ptr<VAK_Device> findBootloaderDevice(std::uint32_t expectedSerialNumber);

    // After a restart of the hardware, also out of its boot loader: waits until it is back and opens the device, unless
    // its host closes the device meanwhile (VAK_DeviceNotOpen).
    bool reloadUsbTransfert();
    // For hardware that somebody else restarts, while the device is in any state.
    void expectHardware();

    // VAK_Device
    void close(int newState = Closed) override;
    bool restart(bool hotPlugExpected, bool waitForDevice) override;
    int getBusType() override;

    // VAK_UsbDevice, VAK_UsbInterface
    void setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> transfert) override;
    std::int32_t getVendorId() override;
    std::int32_t getProductId() override { return getModel().usb.productId; }
    std::string getSerialNumberText() override;
    bool isKnownByDescriptor() override;
    std::string getPath() override;
    std::string getUsbDescriptorProductName() override;

    // VAK_UsbRequests
    bool checkTransferReady(bool allowListenerThread) override;
    // See VAK_UsbTransfert::readWholeAnswer.
    bool readControlTransfert(const VAK_UsbControlRequest& request) override;
    bool writeControlTransfert(const VAK_UsbControlRequest& request) override;
    void handleUsbError(std::int32_t error) override;
    bool readControlData(std::uint8_t request, std::uint16_t index, std::uint32_t length, void* buffer) override;
    bool writeControlData(std::uint8_t request, std::uint16_t index, const void* data, std::uint32_t length,
                          std::uint32_t timeout) override;
    bool onKeyExchanged() override { return waitDeviceReady(); }
    // A request that carries nothing but its value, and the one byte that this hardware wants with it.
    bool sendCommand(std::uint8_t request, std::uint16_t value, std::uint32_t timeout = 1000);

    // VAK_KorDevice
    bool canQueryProtocolSupport() override { return false; }
    bool queryProtocolSupport(bool& accepted) override;
    bool setMode(int mode) override;

    // VAK_KorSettingsInterface
    bool writeParameterBlock(const void* data, std::size_t length) override;
    bool readParameterBlock(void* buffer, std::size_t length) override;

    // VAK_FirmwareManagementInterface
    std::int64_t getFirmwareBuildTime() override;
    bool isFirmwareUpdateSupported() override;
    bool updateFirmware(VAK_FirmwareChannel channel) override;
    bool sendBootloaderRequest(bool hotPlugExpected) override;
    VAK_Device* enterBootloader(bool hotPlugExpected) override;

    // VAK_DmxIoInterface. Brings the device into live DMX.
    bool isDmxReady() override { return setMode(LiveDmx); }

protected:
    // Reads and writes the parameter block.
    static constexpr std::uint8_t kParametersRequest = 2;
    // Long data travels in pieces of so many bytes.
    static constexpr std::uint32_t kPieceSize = 64;

    VAK_KorUsbDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);

    bool readCertainBlock(void* buffer, std::size_t length) override;

    bool connect(bool full) override;
    bool initialize(bool full) override;
    // Reads the parameters. If that fails, the device closes: the next opening looks for the hardware anew, since this
    // may be another device's.
    bool identify(bool full);
    void onStateChanged(int oldState, int newState) override;
    // The last step of a full opening. Ciphering models also agree their session key here.
    virtual bool startOutput() { return setMode(LiveDmx); }

    // Called after each command; for models that report when they are done with it.
    virtual bool waitDeviceReady() { return true; }
    // Whether the device plays a show of its own when the computer lets it go.
    bool hasStandAloneMemory();

    // False with VAK_DeviceNotOpen while the communication is closed, VAK_InvalidUsbTransfer without a channel.
    bool checkCommunication();
    // Reads in pieces; the value of each request is that of the one before plus `valueStep`.
    bool readInPieces(std::uint8_t request, std::uint16_t index, std::uint32_t length, void* buffer,
                      std::uint16_t valueStep);

    // Restarts the hardware into its boot loader and opens that; null when it can't.
    struct Bootloader
    {
        std::unique_ptr<VAK_Device> device;
        VAK_BootloaderInterface* firmware = nullptr; // of the device
    };
    Bootloader openBootloader(bool hotPlugExpected);
    // After a restart that went wrong: leaves the device to its host, which opens it again. False, with that error.
    bool leaveToHost(std::int32_t error);

    bool onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count) override;

private:
    bool hasHardware();
    bool isGivenUp();
    std::string getLastSocket();
    bool isOfAnother(VAK_UsbTransfert& found);
    std::shared_ptr<VAK_UsbTransfert> findBootloaderTransfert();
    bool isBootloaderOf(std::uint32_t serialNumber, VAK_BootloaderInterface& bootloader);
    void leaveBootloader();
    void compareSerialNumbers();
    // Forgets what a restart or another firmware can change.
    void forgetHardware();

    std::shared_ptr<VAK_UsbTransfert> transfert;
    std::string socket; // of the last channel
    VAK_KorUsbBus* const bus;
    bool bootloaderLeft = false;       // by this object, since it had hardware
    bool serialNumberMismatch = false; // the descriptor's is missing or not the device's
};
