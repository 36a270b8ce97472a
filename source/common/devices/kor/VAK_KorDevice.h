#pragma once

#include "devices/VAK_Device.h"
#include "devices/interfaces/VAK_FirmwareManagementInterface.h"
#include "devices/kor/PendingChanges.h"
#include "devices/kor/VAK_KorSettingsInterface.h"

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <ostream>
#include <string>

// Base of the maker's own interfaces, on USB and on Ethernet: their identity, name and password, the check that their
// firmware suits the program, and their parameter block. Transports add how a block travels, models what it holds.
// Everything here relies on the device lock that the caller or the open sequence holds.
//
// The parameter block counts as read when the model's copy and the fields here came from the device. Loading it never
// overwrites edits; which there are, and what else the next commit has to do, is in PendingChanges.
class VAK_KorDevice : public virtual VAK_Device,
                      public virtual VAK_KorSettingsInterface,
                      public virtual VAK_FirmwareManagementInterface
{
public:
    // How the running firmware compares with the versions that the program supports.
    enum class FirmwareComparison {
        Unknown = -1,
        Embedded = 0,      // exactly the stable image that the program carries
        Supported = 1,     // between the oldest and the newest version of the model
        NewerAccepted = 2, // newer, but the device speaks the library's protocol version
        TooRecent = 3,
        TooOld = 4
    };

    // "KOR:KAVEL9D:100123". Buses name a device by it before it is opened.
    static std::string makeUniqueId(int productType, std::uint32_t serialNumber);
    std::uint32_t getSerialNumber() const { return serialNumber; }

    // Requests to the device, implemented by transport or model.
    virtual bool canQueryProtocolSupport() = 0;
    virtual bool queryProtocolSupport(bool& accepted) = 0;
    virtual int getMode() { return mode; }
    virtual bool setMode(int mode);
    // Whether the device is open and the calling thread may transfer now (VAK_DeviceNotOpen, VAK_InvalidUsbTransfer,
    // VAK_InvalidSocket, VAK_WrongThread).
    virtual bool checkTransferReady(bool allowListenerThread) = 0;
    // Reads the device's parameter block unless it is read already; see loadParameterBlock.
    virtual bool updateParameters(bool full) = 0;

    // The firmware that the program carries for the model, and the versions it works with.
    virtual const std::uint8_t* getFirmwareImage(VAK_FirmwareChannel channel) = 0;
    virtual const std::uint8_t* getFirmwareHeader(VAK_FirmwareChannel channel) = 0;
    virtual std::uint32_t getFirmwareHeaderSize() { return kFirmwareHeaderSize; }
    virtual std::uint32_t getFirmwareImageSize(VAK_FirmwareChannel channel) = 0;
    virtual std::uint16_t getMinFirmwareVersion() = 0;
    virtual std::uint16_t getMaxFirmwareVersion() = 0;
    // False when the model carries no such image or the stream fails.
    virtual bool writeFirmwareFile(VAK_FirmwareChannel channel, std::ostream& stream);
    static constexpr std::uint32_t kFirmwareHeaderSize = 128;

    // The serial numbers that the model was made with; others are refused with VAK_InvalidSerialNumber.
    virtual std::uint32_t getSerialNumberMin() { return 0; }
    virtual std::uint32_t getSerialNumberMax() { return UINT32_MAX; }

    // The next updateParameters reads the device again; edits stay.
    void clearParametersRead() { parametersRead = false; }
    bool areParametersRead() const { return parametersRead; }
    // The next commit writes the block. Models call it when an item of the block was edited.
    void setParametersChanged() { pendingChanges.parameterBlock = true; }
    bool areParametersChanged() const { return pendingChanges.parameterBlock; }
    PendingChanges& getPendingChanges() { return pendingChanges; }

    // Compares once; with `force` anew, as after an update of the firmware.
    FirmwareComparison compareFirmwareVersion(bool force);
    void clearFirmwareComparison() { firmwareComparison = FirmwareComparison::Unknown; }

    // VAK_Device
    std::string getUniqueId() override;
    VAK_WString getDeviceName() override;

    // VAK_KorSettingsInterface
    std::string getNameParameter() override;
    void setNameParameter(const std::string& name) override;
    std::string getPasswordParameter() override;
    void setPasswordParameter(const std::string& password) override;
    bool reloadSettings() override;

    // VAK_FirmwareManagementInterface
    std::uint16_t getFirmwareVersion() override { return firmwareVersion; }
    bool checkFirmware() override;

protected:
    VAK_KorDevice();

    bool initialize(bool full) override;
    void onStateChanged(int oldState, int newState) override;

    // What models do in updateParameters: unless read already, reads `size` bytes from the device and takes them over.
    // The block begins alike on every model: three identity words, name and password, 32 bytes in all.
    bool loadParameterBlock(void* block, std::size_t size);
    // For transports on which an answer may be wrong without an error.
    virtual bool readCertainBlock(void* buffer, std::size_t size) { return readParameterBlock(buffer, size); }
    // False with VAK_CommunicationError when the device was opened before under another serial number: then this is
    // other hardware.
    bool isSameHardware(std::uint32_t number) const;
    // Takes over a block that came from the device: identity always; name, password and the model's copy unless they
    // hold edits.
    void takeParameterBlock(const void* received, void* block, std::size_t size);
    // For families whose memory reads 0xFF where nothing was ever written: empties such a name, password or word.
    void clearErasedParameters();
    // What models do in commitSettings when areParametersChanged: writes their block with the identity, name and
    // password kept here. Refused with VAK_OperationNotPermitted when the block belongs to another device.
    virtual bool writeParameters(const void* block, std::size_t size);

    // What a transport knows before the block is read, from the USB descriptor or the network search.
    void setFirmwareVersion(std::uint16_t version) { firmwareVersion = version; }
    void setSerialNumber(std::uint32_t number) { serialNumber = number; }
    // The same for the rest of the block's common part; an edited name or password stays.
    void takeIdentity(std::uint32_t hardware, const std::string& deviceName, const std::string& devicePassword);
    // For transports that read and write the block in a way of their own.
    void setParametersRead() { parametersRead = true; }
    void clearParametersChanged() { pendingChanges.parameterBlock = false; }

private:
    using ShortText = std::array<char, 10>; // ends at the first zero byte, or fills the field

    static std::string textOf(const ShortText& field);
    void setText(ShortText& field, const std::string& text);

    std::atomic<std::uint16_t> firmwareVersion{0};
    std::atomic<std::uint32_t> serialNumber{0}; // first identity word of the block; read on any thread
    std::uint32_t hardwareWord = 0;             // second
    std::uint32_t deviceWord = 0;               // third
    ShortText name{};
    ShortText password{};
    std::atomic<int> mode{-1};
    std::atomic<bool> parametersRead{false};
    PendingChanges pendingChanges;
    std::size_t takenSize = 0;      // how many bytes of the model's copy came from the device; edits in them are kept
    std::uint32_t identifiedAs = 0; // the serial number of the first opening; 0 before
    FirmwareComparison firmwareComparison = FirmwareComparison::Unknown;
};
