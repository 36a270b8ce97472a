#include "KorDevices/KorNet/lnk1/VAK_Lnk1.h"

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorNet/lnk1/Lnk1Parameters.h"
#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/VAK_KorNetDmxUniverse.h"
#include "runtime/VAK_Error.h"

#include <algorithm>
#include <utility>

using KorNet::Bytes;
using KorNet::Command;

namespace {

constexpr ModelDescription kLnk1 = [] {
    ModelDescription model;
    model.productType = VAK_Tables::Lnk1;
    model.serialNumbers = {3608000, 3615000};
    model.firmware = {VAK_Tables::Lnk1, 0x0130, 0x0134};
    model.universes = ModelDescription::Universes::alike(1, ModelDescription::kOutputOnly);
    model.standAlone = StandAloneLimits::image(255, 0, 512, 255, 0x8000, LowByteFirst);
    return model;
}();

constexpr std::uint32_t kHardwareWord = 10;
constexpr std::uint64_t kMemoryUnit = 264;

constexpr std::size_t kAnswerSize = 1022;
// A record of the image: the index of the chunk, a word, the data.
constexpr std::size_t kIndexOffset = 9;
constexpr std::size_t kCountOffset = 10;
constexpr std::size_t kDataOffset = 12;
constexpr std::size_t kChunkSize = 792;

constexpr int kReadAttempts = 5;

// Milliseconds.
constexpr int kOpeningPause = 100; // around each step of an opening
constexpr int kReadSpacing = 300;
constexpr int kSettlingPause = 500; // after a failed read, and around a change of address

} // namespace

// Numbers its frames.
class VAK_Lnk1::VAK_Lnk1DmxUniverse : public KorNetOutputUniverse
{
public:
    VAK_Lnk1DmxUniverse(VAK_Lnk1& device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object("VAK_Lnk1Net::VAK_Lnk1DmxUniverse"), KorNetOutputUniverse(0, device, capabilities)
    {
    }

private:
    KorNet::DmxDatagram makeDatagram(const std::uint8_t* levels, std::size_t count) override
    {
        // Only the first frame has the number 0.
        return KorNet::makeLnk1DmxOut(std::exchange(sequence, sequence % UINT16_MAX + 1), levels, count);
    }

    std::uint16_t sequence = 0;
};

VAK_Lnk1::VAK_Lnk1(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Lnk1"), KorModel(kLnk1), VAK_KorNetDevice(bus, record)
{
    offerInterface(VAK_ComputedStandAloneInterfaceId, static_cast<VAK_CsaForCsaDevices*>(this));
    offerInterface(VAK_RtcInterfaceId, static_cast<VAK_RtcInterface*>(this));
    takeFirstAnswer(record);
}

void VAK_Lnk1::setPoolAnswer(const KorNet::Answer& answer)
{
    KorNet::Answer completed = answer;
    completed.serialNumber += Lnk1Parameters::kSerialNumberBase;
    completed.hardwareWord = kHardwareWord;
    completed.protocolVersion = 0;
    VAK_KorNetDevice::setPoolAnswer(completed);
}

std::unique_ptr<VAK_DmxUniverse> VAK_Lnk1::makeUniverse(unsigned, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Lnk1DmxUniverse>(*this, capabilities);
}

bool VAK_Lnk1::connect(bool full)
{
    // It connects back to the usual port, whichever one it is told.
    if (bus.getLinkServer().getTcpPort() != KorNet::kPort) return notSupported();
    blockChecked = false;
    if (!full) return VAK_KorNetDevice::connect(false); // sends nothing, so it takes no pauses
    VAK_Thread::sleep(kOpeningPause);
    return VAK_KorNetDevice::connect(true) && VAK_Thread::sleep(kOpeningPause);
}

bool VAK_Lnk1::initialize(bool full)
{
    if (full) VAK_Thread::sleep(kOpeningPause);
    return VAK_KorNetDevice::initialize(full);
}

bool VAK_Lnk1::setMode(int mode)
{
    VAK_MutexLocker locker(*this);
    if (!isOpen()) VAK_Thread::sleep(kOpeningPause); // the last step of an opening
    blockChecked = false;
    return VAK_KorNetDevice::setMode(mode);
}

// The parameter block.

bool VAK_Lnk1::requestParameters(Bytes& answer)
{
    if (sinceBlockRead.elapsedMilliseconds() < kReadSpacing) return refuse(VAK_TryAgain);
    if (!sendCommand(Command::ReadParameters) || !awaitAnswer(answer, kAnswerSize, KorNet::kTryTime)) return false;
    const Bytes expected = KorNet::makeRecord(getFamily(), Command::Parameters);
    if (!std::equal(expected.begin(), expected.end(), answer.begin())) return refuse(VAK_CommunicationError);
    sinceBlockRead.restart();
    return true;
}

bool VAK_Lnk1::readParameterBlock(void* buffer, std::size_t length)
{
    if (length > kAnswerSize - KorNet::kHeaderSize) return refuse(VAK_InvalidArgument);
    VAK_MutexLocker locker(*this);
    Bytes answer;
    for (int attempt = 1; !requestParameters(answer); ++attempt) {
        VAK_Thread::sleep(kSettlingPause);
        if (lastError() != VAK_NetworkTimeOut || attempt == kReadAttempts || isCancelled()) return false;
    }
    std::copy_n(answer.begin() + KorNet::kHeaderSize, length, static_cast<std::uint8_t*>(buffer));
    return true;
}

bool VAK_Lnk1::writeParameterBlock(const void* data, std::size_t length)
{
    if (length > getLinkRules().commandSize - KorNet::kHeaderSize) return refuse(VAK_InvalidArgument);
    Bytes record = KorNet::makeRecord(getFamily(), Command::WriteParameters);
    record.insert(record.end(), static_cast<const std::uint8_t*>(data),
                  static_cast<const std::uint8_t*>(data) + length);
    VAK_MutexLocker locker(*this);
    return sendCommand(record);
}

bool VAK_Lnk1::readFresh(Lnk1Parameters& block)
{
    if (!checkTransferReady(false)) return false;
    for (std::uint64_t passed; (passed = sinceBlockRead.elapsedMilliseconds()) < kReadSpacing;)
        VAK_Thread::sleep(kReadSpacing - static_cast<int>(passed));
    if (!readParameterBlock(block.bytes.data(), block.bytes.size())) return false;
    return block.getSerialNumber() == getSerialNumber() || refuse(VAK_CommunicationError);
}

bool VAK_Lnk1::write(const Lnk1Parameters& block)
{
    return writeParameterBlock(block.bytes.data(), block.bytes.size());
}

// A write isn't acknowledged, but whoever answers a later question has received it.
bool VAK_Lnk1::store(const Lnk1Parameters& block)
{
    Lnk1Parameters stored;
    return write(block) && readFresh(stored);
}

bool VAK_Lnk1::updateParameters(bool full)
{
    VAK_MutexLocker locker(*this);
    if (blockChecked || !full) return true;
    Lnk1Parameters block;
    if (!readFresh(block)) return false;
    takePassword(block.getPassword());
    blockChecked = true;
    return true;
}

void VAK_Lnk1::buildSettings()
{
    addNameItem();
    addSettingItem(new VAK_SettingItem(PasswordItem, this, "Miscellaneous", "Password", "", VAK_VariantType::Text));
}

void VAK_Lnk1::readItemValue(int id, VAK_Variant* value)
{
    if (id == NameItem) *value = getNameParameter();
    if (id == PasswordItem) *value = getPasswordParameter();
}

void VAK_Lnk1::writeItemValue(int id, const VAK_Variant& value)
{
    if (id == NameItem) setNameParameter(value.toString());
    if (id == PasswordItem) setPasswordParameter(value.toString());
}

bool VAK_Lnk1::commitSettings()
{
    VAK_MutexLocker locker(*this);
    Lnk1Parameters block;
    if (!readFresh(block)) return false;
    block.setNameAndPassword(getNameParameter(), getPasswordParameter());
    if (!store(block)) return false;
    markIdentityStored();
    return true;
}

bool VAK_Lnk1::reloadSettings()
{
    VAK_MutexLocker locker(*this);
    blockChecked = false;
    return VAK_KorNetDevice::reloadSettings();
}

bool VAK_Lnk1::getDateTime(VAK_RtcDateTime& dateTime)
{
    Lnk1Parameters block;
    if (!readParameterBlock(block.bytes.data(), block.bytes.size())) return false;
    dateTime = block.getDateTime();
    return true;
}

bool VAK_Lnk1::setDateTime(const VAK_RtcDateTime& dateTime)
{
    VAK_MutexLocker locker(*this);
    Lnk1Parameters block;
    if (!readFresh(block)) return false;
    block.setDateTime(dateTime);
    return store(block);
}

bool VAK_Lnk1::getConfiguration(Configuration& configuration)
{
    VAK_MutexLocker locker(*this);
    Lnk1Parameters block;
    if (!readFresh(block)) return false;
    configuration = block.getConfiguration();
    return true;
}

bool VAK_Lnk1::setConfiguration(const Configuration& configuration)
{
    if (!configuration.enabled || configuration.dhcp || !configuration.address.isIPv4() ||
        !configuration.mask.isIPv4() || !configuration.gateway.isIPv4())
        return notSupported();
    {
        VAK_MutexLocker locker(*this);
        Lnk1Parameters block;
        if (!readFresh(block)) return false;
        block.setAddresses(configuration);
        if (!write(block)) return false;
        VAK_Thread::sleep(kSettlingPause);
        close(Restarting);
    }
    VAK_Thread::sleep(kSettlingPause);
    return reopenWhenBack(KorNet::kAddressRounds);
}

bool VAK_Lnk1::locateOnNetwork(std::uint64_t* microseconds)
{
    VAK_MutexLocker locker(*this);
    const VAK_ElapsedTimer timer;
    Bytes answer;
    const bool answered = requestParameters(answer);
    if (microseconds) *microseconds = timer.elapsedMicroseconds();
    return answered;
}

// The show memory.

std::uint64_t VAK_Lnk1::readMemorySize()
{
    const std::uint64_t size = getMemoryUnits() * kMemoryUnit;
    if (size == 0) createError(VAK_NoDeviceMemory);
    return size;
}

bool VAK_Lnk1::writeShowImage(const VAK_ByteArray& image)
{
    if (readMemorySize() == 0) return false;
    const FileTransfer transfer(*this);
    beginChange();
    // An image that fills its last chunk is followed by an empty one.
    const std::size_t chunkCount = image.size() / kChunkSize + 1;
    for (std::size_t index = 0; index < chunkCount; ++index) {
        Bytes record = KorNet::makeRecord(getFamily(), Command::Write, kDataOffset);
        Bytes expected = KorNet::makeRecord(getFamily(), Command::Data);
        record[kIndexOffset] = expected[kIndexOffset] = static_cast<std::uint8_t>(index);
        KorNet::putNumber(record, kCountOffset, 2, chunkCount);
        record.insert(record.end(), image.begin() + index * kChunkSize,
                      image.begin() + std::min(image.size(), (index + 1) * kChunkSize));
        if (!sendChunk(record, {expected, kAnswerSize, getLinkRules().ackTries}, KorNet::kSendsOfImageChunk))
            return false;
    }
    return true;
}

bool VAK_Lnk1::readShowImage(VAK_ByteArray& image)
{
    image.clear();
    if (readMemorySize() == 0) return false;
    const FileTransfer transfer(*this);
    VAK_ByteArray read;
    for (std::size_t index = 0, chunkCount = 1; index < chunkCount; ++index) {
        Bytes answer;
        if (!readImageChunk(index, answer)) return false;
        // The first answer is full, and its word counts the chunks; that of the others counts their bytes.
        const std::size_t word = KorNet::numberAt(answer, kCountOffset, 2);
        const std::size_t length = index == 0 ? kChunkSize : word;
        if (index == 0) chunkCount = word;
        if (length > kAnswerSize - kDataOffset) return refuse(VAK_CommunicationError);
        read.insert(read.end(), answer.begin() + kDataOffset, answer.begin() + kDataOffset + length);
    }
    image.swap(read);
    return true;
}

bool VAK_Lnk1::readImageChunk(std::size_t index, Bytes& answer)
{
    Bytes request = KorNet::makeRecord(getFamily(), Command::Read);
    request[kIndexOffset] = static_cast<std::uint8_t>(index);
    if (!sendCommand(request) || !receiveAnswer(answer, kAnswerSize, KorNet::kReadTime)) return false;
    return KorNet::isRecord(answer, getFamily(), Command::Data) || refuse(VAK_CommunicationError);
}
