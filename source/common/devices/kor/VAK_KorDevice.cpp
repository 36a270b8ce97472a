#include "devices/kor/VAK_KorDevice.h"

#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

// Where the common part of a parameter block has its fields.
constexpr std::size_t kSerialNumberOffset = 0;
constexpr std::size_t kHardwareWordOffset = 4;
constexpr std::size_t kDeviceWordOffset = 8;
constexpr std::size_t kNameOffset = 12;
constexpr std::size_t kPasswordOffset = 22;

constexpr std::size_t kWordSize = 4;

std::uint32_t wordAt(const std::uint8_t* block, std::size_t offset)
{
    return static_cast<std::uint32_t>(readLowByteFirst(block + offset, kWordSize));
}

} // namespace

VAK_KorDevice::VAK_KorDevice() : VAK_Object("VAK_KorDevice")
{
    offerInterface(VAK_FirmwareManagementInterfaceId, static_cast<VAK_FirmwareManagementInterface*>(this),
                   Availability::Always);
    offerInterface(VAK_KorSettingsInterfaceId, static_cast<VAK_KorSettingsInterface*>(this),
                   Availability::WhileCommunicating);
}

std::string VAK_KorDevice::makeUniqueId(int productType, std::uint32_t serialNumber)
{
    return "KOR:" + VAK_Tables::productTypeName(productType) + ":" + std::to_string(serialNumber);
}

bool VAK_KorDevice::setMode(int newMode)
{
    mode = newMode;
    clearParametersRead();
    return true;
}

bool VAK_KorDevice::writeFirmwareFile(VAK_FirmwareChannel channel, std::ostream& stream)
{
    const std::uint8_t* header = getFirmwareHeader(channel);
    const std::uint8_t* image = getFirmwareImage(channel);
    if (!header || !image) {
        createError(VAK_NotSupported);
        return false;
    }
    const auto writePart = [&stream](const std::uint8_t* data, std::uint32_t size) {
        std::uint8_t length[kWordSize];
        writeLowByteFirst(length, kWordSize, size);
        stream.write(reinterpret_cast<const char*>(length), sizeof length);
        stream.write(reinterpret_cast<const char*>(data), size);
    };
    writePart(header, getFirmwareHeaderSize());
    writePart(image, getFirmwareImageSize(channel));
    return static_cast<bool>(stream.flush());
}

VAK_KorDevice::FirmwareComparison VAK_KorDevice::compareFirmwareVersion(bool force)
{
    if (firmwareComparison != FirmwareComparison::Unknown && !force) return firmwareComparison;

    const std::uint16_t version = getFirmwareVersion();
    const bool embedded = version == getEmbeddedFirmwareVersion(VAK_FirmwareChannel::Stable);
    if (!embedded && version < getMinFirmwareVersion()) return firmwareComparison = FirmwareComparison::TooOld;

    // Asked in every case: the question also tells the device which protocol version the library speaks.
    bool accepted = false;
    const bool speaksProtocol = canQueryProtocolSupport() && queryProtocolSupport(accepted) && accepted;
    if (embedded) return firmwareComparison = FirmwareComparison::Embedded;
    if (version <= getMaxFirmwareVersion()) return firmwareComparison = FirmwareComparison::Supported;
    return firmwareComparison = speaksProtocol ? FirmwareComparison::NewerAccepted : FirmwareComparison::TooRecent;
}

std::string VAK_KorDevice::getUniqueId()
{
    return makeUniqueId(getProductType(), serialNumber);
}

VAK_WString VAK_KorDevice::getDeviceName()
{
    return getNameParameter();
}

std::string VAK_KorDevice::getNameParameter()
{
    return textOf(name);
}

void VAK_KorDevice::setNameParameter(const std::string& text)
{
    setText(name, text);
}

std::string VAK_KorDevice::getPasswordParameter()
{
    return textOf(password);
}

void VAK_KorDevice::setPasswordParameter(const std::string& text)
{
    setText(password, text);
}

bool VAK_KorDevice::reloadSettings()
{
    pendingChanges.parameterBlock = false;
    clearParametersRead();
    return updateParameters(true);
}

bool VAK_KorDevice::checkFirmware()
{
    if (!isCommunicationOpen()) return false;

    const auto refuse = [this](int error, int state) {
        createError(error);
        if (isCommunicationOpen()) setState(state);
        return false;
    };
    switch (compareFirmwareVersion(false)) {
    case FirmwareComparison::TooRecent:
        return refuse(VAK_FirmwareTooRecent, NeedsDowngrade);
    case FirmwareComparison::TooOld:
        return refuse(VAK_FirmwareTooOld, NeedsUpgrade);
    default:
        return true;
    }
}

bool VAK_KorDevice::initialize(bool full)
{
    if (!checkFirmware()) {
        logError("[VAK_KorDevice::initialize]isDeviceFirmwareCompatible return false");
        return false;
    }
    if (!updateParameters(full)) {
        logError("[VAK_KorDevice::initialize]Unable to update parameter");
        return false;
    }
    if (serialNumber < getSerialNumberMin() || serialNumber > getSerialNumberMax()) {
        clearParametersRead(); // the next opening asks again
        createError(VAK_InvalidSerialNumber);
        return false;
    }
    identifiedAs = serialNumber;
    return true;
}

void VAK_KorDevice::onStateChanged(int, int newState)
{
    if (newState == Destroyed) removeAllSettingItems();
}

bool VAK_KorDevice::loadParameterBlock(void* block, std::size_t size)
{
    VAK_MutexLocker locker(this);
    if (parametersRead) return true;
    if (!isCommunicationOpen()) return false;
    std::vector<std::uint8_t> received(size);
    if (!readCertainBlock(received.data(), size) || !isSameHardware(wordAt(received.data(), kSerialNumberOffset)))
        return false;
    takeParameterBlock(received.data(), block, size);
    return true;
}

bool VAK_KorDevice::isSameHardware(std::uint32_t number) const
{
    if (identifiedAs == 0 || number == identifiedAs) return true;
    createError(VAK_CommunicationError);
    return false;
}

void VAK_KorDevice::takeParameterBlock(const void* received, void* block, std::size_t size)
{
    const auto* bytes = static_cast<const std::uint8_t*>(received);
    serialNumber = wordAt(bytes, kSerialNumberOffset);
    hardwareWord = wordAt(bytes, kHardwareWordOffset);
    deviceWord = wordAt(bytes, kDeviceWordOffset);
    if (!pendingChanges.parameterBlock) {
        std::copy_n(bytes + kNameOffset, name.size(), name.begin());
        std::copy_n(bytes + kPasswordOffset, password.size(), password.begin());
    }
    // After a firmware update the block may be longer than the one that was edited.
    const std::size_t kept = pendingChanges.parameterBlock ? std::min(takenSize, size) : 0;
    std::copy(bytes + kept, bytes + size, static_cast<std::uint8_t*>(block) + kept);
    takenSize = size;
    parametersRead = true;
}

void VAK_KorDevice::takeIdentity(std::uint32_t hardware, const std::string& deviceName,
                                 const std::string& devicePassword)
{
    hardwareWord = hardware;
    if (pendingChanges.parameterBlock) return;
    name = password = {};
    deviceName.copy(name.data(), name.size());
    devicePassword.copy(password.data(), password.size());
}

void VAK_KorDevice::clearErasedParameters()
{
    constexpr char erased = '\xFF';
    constexpr int looksErased = 8;
    if (deviceWord == UINT32_MAX) deviceWord = 0;
    for (ShortText* text : {&name, &password})
        if (std::all_of(text->begin(), text->begin() + looksErased, [](char byte) { return byte == erased; }))
            text->fill(0);
}

bool VAK_KorDevice::writeParameters(const void* block, std::size_t size)
{
    if (!checkTransferReady(false)) return false;

    const auto* source = static_cast<const std::uint8_t*>(block);
    std::vector<std::uint8_t> bytes(source, source + size);
    if (wordAt(bytes.data(), kSerialNumberOffset) != serialNumber ||
        wordAt(bytes.data(), kHardwareWordOffset) != hardwareWord) {
        createError(VAK_OperationNotPermitted);
        return false;
    }
    writeLowByteFirst(bytes.data() + kDeviceWordOffset, kWordSize, deviceWord);
    std::copy(name.begin(), name.end(), bytes.begin() + kNameOffset);
    std::copy(password.begin(), password.end(), bytes.begin() + kPasswordOffset);
    if (!writeParameterBlock(bytes.data(), size)) return false;
    pendingChanges.parameterBlock = false;
    parametersRead = true;
    return true;
}

std::string VAK_KorDevice::textOf(const ShortText& field)
{
    return std::string(field.begin(), std::find(field.begin(), field.end(), '\0'));
}

void VAK_KorDevice::setText(ShortText& field, const std::string& text)
{
    std::memcpy(field.data(), text.c_str(), std::min(text.size() + 1, field.size()));
    pendingChanges.parameterBlock = true;
}
