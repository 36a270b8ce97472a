#include "KorDevices/KorNet/session/VAK_KorNetSSaDevice.h"

#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/VAK_KorNetDmxUniverse.h"
#include "KorDevices/models/MemoryTest.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"
#include "runtime/threads/VAK_Thread.h"

using KorNet::Bytes;
using KorNet::Command;

namespace {

constexpr std::uint64_t kMemoryUnit = 1024;

// Milliseconds. Where nothing is acknowledged, the interface is given a moment.
constexpr int kClosePause = 20;
constexpr int kErasePause = 100;

std::string writingText(std::uint64_t written, std::uint64_t size)
{
    if (size == 0) return "Writing... " + std::to_string(written) + " bytes written ";
    return "Writing... " + formatString("%4.2f %%", written * 100.0 / size);
}

} // namespace

VAK_KorNetSSaDevice::VAK_KorNetSSaDevice(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_KorNetSSaDevice"), VAK_KorNetDevice(bus, record), VAK_SSAForFileManagerDevices(this)
{
}

void VAK_KorNetSSaDevice::onDeviceDatagram(const Bytes& datagram)
{
    const std::optional<KorNet::DmxIn> input = KorNet::readDmxIn(datagram);
    if (!input) return;
    if (auto* universe = dynamic_cast<VAK_KorNetDmxUniverse*>(getUniverse(input->universe))) universe->onDmxIn(*input);
}

std::uint64_t VAK_KorNetSSaDevice::getStorageSize()
{
    if (!updateParameters(true)) return 0;
    const std::uint64_t size = getMemoryUnits() * kMemoryUnit;
    if (size == 0) createError(VAK_NoDeviceMemory);
    return size;
}

bool VAK_KorNetSSaDevice::writeFile(const std::string& path, std::istream& data, std::uint64_t size)
{
    if (getStorageSize() == 0) return false;
    if (path.size() > KorNet::kFileNameSize) return refuse(VAK_UsageError);
    const FileTransfer transfer(*this);
    if (!checkTransferReady(false)) return false;
    reportWriting(0, size, "Opening File for writing");

    const KorNet::LinkRules& rules = getLinkRules();
    Acknowledge acknowledge{KorNet::makeRecord(getFamily(), Command::Data, 0), KorNet::kFileRecordSize,
                            rules.firstAckTries};
    std::uint64_t written = 0;
    for (std::uint64_t number = 0;; ++number) {
        Bytes chunk(KorNet::kFileChunkSize);
        data.read(reinterpret_cast<char*>(chunk.data()), chunk.size());
        if (data.bad()) return refuse(VAK_InputOutputError);
        chunk.resize(data.gcount());
        if (chunk.empty()) break;
        written += chunk.size();
        reportWriting(written, size, writingText(written, size));
        if (!sendChunk(KorNet::makeFileWrite(getFamily(), path, number, chunk), acknowledge, KorNet::kSendsOfFileChunk))
            return false;
        acknowledge.tries = rules.ackTries;
    }
    reportWriting(written, size, "Closing File ");
    acknowledge.tries = rules.ackTries;
    return closeFile(path, acknowledge);
}

bool VAK_KorNetSSaDevice::closeFile(const std::string& path, const Acknowledge& acknowledge)
{
    const Bytes record = KorNet::makeFileClose(getFamily(), path);
    if (getLinkRules().acknowledgesCommands) return sendChunk(record, acknowledge, KorNet::kSendsOfFileChunk);
    return sendCommand(record) && VAK_Thread::sleep(kClosePause);
}

bool VAK_KorNetSSaDevice::readFile(const std::string& path, VAK_ByteArray& data)
{
    data.clear();
    const std::uint64_t storageSize = getStorageSize();
    if (storageSize == 0) return false;
    if (path.size() >= KorNet::kFileNameSize) return refuse(VAK_UsageError);
    const FileTransfer transfer(*this);
    if (!checkTransferReady(false)) return false;
    reportReading(0, 0, "Opening File " + path + " for reading");

    VAK_ByteArray read;
    if (!readChunks(path, storageSize, read)) return false;
    data.swap(read);
    reportReading(data.size(), data.size(), "Read File " + path + " DONE");
    return true;
}

bool VAK_KorNetSSaDevice::readChunks(const std::string& path, std::uint64_t storageSize, VAK_ByteArray& data)
{
    for (bool first = true;; first = false) {
        Bytes answer;
        if (!sendCommand(KorNet::makeFileRead(getFamily(), path, first)) ||
            !receiveAnswer(answer, KorNet::kFileRecordSize, KorNet::kReadTime))
            return false;
        const std::optional<KorNet::FileChunk> chunk = KorNet::readFileChunk(answer, getFamily(), first);
        if (!chunk || data.size() + chunk->data.size() > storageSize) return refuse(VAK_CommunicationError);
        if (chunk->missing) return refuse(VAK_FileNotFound);
        data.insert(data.end(), chunk->data.begin(), chunk->data.end());
        if (!first)
            reportReading(data.size(), 0,
                          "Reading File " + path + " in progress. (" + std::to_string(data.size()) + "Bytes)");
        // The sequence byte of the first answer only says that the file exists.
        const bool goesOn = first ? chunk->data.size() == KorNet::kFileChunkSize : chunk->moreFollows;
        if (!goesOn || chunk->data.empty()) return true;
    }
}

void VAK_KorNetSSaDevice::reportWriting(std::uint64_t written, std::uint64_t size, const std::string& text)
{
    VAK_FileManagerInterface::notifyWriteProgress(this, written, size, text);
}

void VAK_KorNetSSaDevice::reportReading(std::uint64_t read, std::uint64_t size, const std::string& text)
{
    VAK_FileManagerInterface::notifyReadProgress(this, read, size, text);
}

bool VAK_KorNetSSaDevice::eraseStorage()
{
    const FileTransfer transfer(*this);
    const Bytes record = KorNet::makeRecord(getFamily(), Command::Erase, 0);
    if (!sendCommand(record)) return false;
    if (!getLinkRules().acknowledgesCommands) return VAK_Thread::sleep(kErasePause);
    if (readAcknowledge({record, record.size(), KorNet::kEraseTries})) return true;
    logError("[VAK_KorNetDevice::eraseShow] receive ack failled");
    return false;
}

bool VAK_KorNetSSaDevice::startTest()
{
    return startMemoryTest(*this);
}

bool VAK_KorNetSSaDevice::stopTest()
{
    return stopMemoryTest(*this);
}
