/*
 * Keeps a TCP link to an interface on which callers send keys, commands and file requests while
 * one thread reads. That thread takes a header, looks up its layout, reads the rest, and tells
 * listeners which status fields changed. A file read spans both sides: the caller posts fileRead
 * and waits, and the link's thread appends chunks and asks for the next until endRead() wakes the
 * caller. Stopping sets stopWanted and closes the socket, which gets the thread out of a blocking
 * call. Both mutexes are locked again by a thread that holds them, so they have to be recursive.
 */
#include "KorDevices/KorNet/remote/KorNetRemoteControl.h"

#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_Thread.h"

#include <algorithm>
#include <utility>

using KorNet::Bytes;

namespace {

// One decimal digit in each half byte, so this is 0.94.
constexpr std::uint16_t kFirstFirmware = 0x0094;
constexpr int kConnectAttempts = 3;
constexpr int kMostReconnects = 6; // in a row, without a record in between

// Milliseconds.
constexpr int kChunkPause = 10;
// How long stop() waits for the thread before it closes the socket once more.
constexpr int kStopPause = 20;

// Records the error and gives false, so that a check can fail in one return statement.
bool fail(int error)
{
    createError(error);
    return false;
}

} // namespace

class KorNetRemoteControl::RemoteControlThread : public VAK_Thread
{
public:
    explicit RemoteControlThread(KorNetRemoteControl& link)
        : VAK_Object(link.protocol.className + "::RemoteControlThread"),
          VAK_Thread(link.protocol.className + "::RemoteControlThread"), link(link)
    {
    }

private:
    // readRecords() also gives true when a stop was asked for, so -1 means that the link broke by
    // itself.
    intptr_t run() override { return link.readRecords() ? 0 : -1; }
    void runFinished(intptr_t result) override
    {
        // After a requested stop the stopping thread does this; here nobody else would mark the
        // link as inactive.
        if (result != 0) link.stop(lastError());
    }

    KorNetRemoteControl& link;
};

KorNetRemoteControl::KorNetRemoteControl(VAK_KorNetDevice& device, const RemoteControlProtocol& protocol)
    : device(device), protocol(protocol), remoteThread(std::make_unique<RemoteControlThread>(*this))
{
    device.offerInterface(InterfaceId, this, VAK_Device::Availability::Always);
}

KorNetRemoteControl::~KorNetRemoteControl()
{
    // The thread uses the members, so it must have ended before they are destroyed.
    KorNetRemoteControl::stop();
}

std::set<int> KorNetRemoteControl::getKeyEvents(const std::string& keyName) const
{
    std::set<int> events{1, 2, 3, 4, 5, 6, 7};
    // Only a slider has event 8, and only on a model that gives the slider a key number.
    if (keyName == "Slider" && protocol.keyNumbers.count(keyName)) events.insert(8);
    return events;
}

bool KorNetRemoteControl::start()
{
    // The link's thread would wait for its own end below.
    if (remoteThread->isCurrentThread()) return fail(VAK_WrongThread);
    VAK_MutexLocker locker(controlMutex);
    if (isActive()) return true;
    if (device.getFirmwareVersion() < kFirstFirmware) return fail(VAK_FirmwareTooOld);
    remoteThread->wait(); // it may have ended the last link itself
    // Cleared only after the old thread has ended, which otherwise might miss the stop and go on
    // reading.
    stopWanted = false;
    if (!connectRemoteSocket()) return false;

    const Bytes hello = protocol.makeHello(VAK_VakLibrary::getHostProtocolVersion());
    if (protocol.expectsHello && !send(hello, device.getLinkRules().commandSize)) {
        disconnectRemoteSocket();
        return false;
    }
    // If the thread failed before this call, its stop() would come first and the dead link would
    // then be marked as active.
    VAK_RemoteControlInterface::start(); // first, since the thread may fail at once
    if (remoteThread->start()) return true;
    const int error = lastError();
    stop(error);
    return fail(error);
}

void KorNetRemoteControl::stop(int errorCode)
{
    const auto interrupt = [this] {
        stopWanted = true;
        disconnectRemoteSocket(); // ends a receive or a connect
    };
    interrupt(); // a start that is under way holds the mutex
    // The link's thread gets here from a listener or from runFinished(). Another stop() may hold
    // the mutex while it waits for this very thread, so it takes no mutex and doesn't wait; the
    // next start() waits for its end.
    const bool isOwnThread = remoteThread->isCurrentThread();
    VAK_MutexLocker locker(isOwnThread ? nullptr : &controlMutex);
    // The interrupt is repeated under the mutex because a start() in between may have cleared
    // stopWanted and connected.
    do
        interrupt(); // the thread may just have begun to connect again
    while (!isOwnThread && !remoteThread->wait(kStopPause));
    VAK_RemoteControlInterface::stop(errorCode);
}

bool KorNetRemoteControl::connectRemoteSocket()
{
    // Three attempts of up to 5 s, with up to 1 s between them for a sign of life, can take about
    // 17 s.
    for (int attempt = 1; !stopWanted; ++attempt) {
        if (remoteSocket.connectToHost(device.getIpAddress(), KorNet::kRemotePort, KorNet::kRemoteSocketTime)) {
            remoteSocket.setTimeout(KorNet::kRemoteSocketTime);
            remoteSocket.setNoDelay();
            VAK_MutexLocker locker(linkMutex);
            isConnected = true;
            return true;
        }
        if (attempt == kConnectAttempts || stopWanted || !device.waitPoolAnswer(KorNet::kReachableTime)) return false;
    }
    // Reached only when a stop was asked for before an attempt began.
    return fail(VAK_Interrupted);
}

void KorNetRemoteControl::disconnectRemoteSocket()
{
    if (remoteSocket.isValid()) remoteSocket.close(); // before the mutex, which a blocked send holds
    VAK_MutexLocker locker(linkMutex);
    isConnected = false;
    // A waiting readFile() fails at once instead of running out its time; a reconnect doesn't
    // resume it.
    endRead(VAK_DeviceDisconnected);
}

bool KorNetRemoteControl::checkActive() const
{
    return isActive() || fail(VAK_UsageError);
}

bool KorNetRemoteControl::send(Bytes record, std::size_t size)
{
    // Only lengthens: with the default size of 0 a key event keeps its 12 bytes.
    record.resize(std::max(record.size(), size));
    // Held for the whole record, so that records from two threads can't mix in the stream.
    VAK_MutexLocker locker(linkMutex);
    return isConnected ? remoteSocket.sendall(record) : fail(VAK_InvalidSocket);
}

bool KorNetRemoteControl::sendEvent(const std::string& keyName, std::uint8_t event, int value)
{
    if (!checkActive()) return false;
    const auto key = protocol.keyNumbers.find(keyName);
    if (key != protocol.keyNumbers.end()) return send(protocol.makeKeyEvent(key->second, event, value));
    device.logError("[" + protocol.className + "::sendEvent]event: " + keyName + "is not suported");
    return fail(VAK_UsageError);
}

bool KorNetRemoteControl::sendCommand(int first, int second, int third, int fourth, int fifth)
{
    return checkActive() && send(protocol.makeStateCommand(first, second, third, fourth, fifth));
}

bool KorNetRemoteControl::readFile(const std::string& fileName, std::vector<std::uint8_t>& data)
{
    data.clear();
    // The field has 32 bytes, so names of up to 31 pass.
    if (fileName.size() >= KorNet::kFileNameSize) return fail(VAK_UsageError);
    // The chunks arrive on the link's thread, which would wait here for itself.
    if (remoteThread->isCurrentThread()) return fail(VAK_WrongThread);
    VAK_MutexLocker deviceLocker(device); // the interface has one file open at a time
    if (!checkActive()) return false;

    VAK_MutexLocker locker(linkMutex);
    fileRead = {fileName, {}, true, VAK_NoError, {}};
    if (!requestChunk()) endRead(lastError());
    while (fileRead.isPending) {
        // The time counts from the last chunk, not from the start of the read. With 2400 ms gone,
        // the wait below is 600 ms; it is never over a second, so that a cancellation is noticed.
        const int left = KorNet::kRemoteChunkTime - static_cast<int>(fileRead.chunkTimer.elapsedMilliseconds());
        if (device.isCancelled()) {
            endRead(VAK_Interrupted);
        } else if (left > 0) {
            readEnded.wait(&linkMutex, std::min(left, KorNet::kTryTime));
        } else {
            device.logError(
                "[" + protocol.className +
                "::RemoteControlThread::isReadingFile()] Bront3 don't reply during 2 secondes raise a timeout "
                "error");
            endRead(VAK_TimeOut);
        }
    }
    if (fileRead.result != VAK_NoError) return fail(fileRead.result);
    data.swap(fileRead.data);
    return true;
}

bool KorNetRemoteControl::requestChunk()
{
    // No position is sent: an empty buffer marks the first request, and later ones ask for what
    // follows.
    return send(KorNet::makeFileRead(protocol.family, fileRead.name, fileRead.data.empty()),
                device.getLinkRules().commandSize);
}

void KorNetRemoteControl::endRead(int result)
{
    // The first result stands, and a disconnect without a read in progress changes nothing.
    if (!fileRead.isPending) return;
    fileRead.isPending = false;
    fileRead.result = result;
    readEnded.wakeAll();
}

bool KorNetRemoteControl::readRecords()
{
    // A new start reports every field of its first status, even if nothing changed since the last
    // link; a reconnect doesn't.
    firstStatus = true;
    for (int reconnects = 0; !stopWanted;) {
        bool hadOurTag = false;
        const bool read = readRecord(hadOurTag);
        // A header with our tag is enough, even if the rest of its record failed to arrive.
        if (hadOurTag) reconnects = 0;
        if (read || lastError() == VAK_Interrupted) continue;
        // Only silence is worth a new connection. Six timeouts in a row each lead to one, and the
        // seventh ends the link; any other error ends it at once.
        if (lastError() != VAK_NetworkTimeOut || ++reconnects > kMostReconnects || !reconnect()) return stopWanted;
    }
    return true;
}

bool KorNetRemoteControl::readRecord(bool& hadOurTag)
{
    Bytes record(KorNet::kHeaderSize);
    if (!remoteSocket.receiveAll(record.data(), record.size())) return false;
    hadOurTag = KorNet::familyOf(record) == protocol.family;
    const RemoteControlProtocol::Layout* layout = protocol.findLayout(record);
    if (!layout) {
        // Another unknown record counts as read with its ten bytes, and the next ten are tried as
        // a header.
        if (!KorNet::isRecord(record, protocol.family, KorNet::Command::Status)) return true;
        // The length of an unknown status is unknown too, so nothing after it can be read.
        return fail(record.back() == 0 ? VAK_FirmwareTooOld : VAK_FirmwareTooRecent);
    }
    record.resize(layout->getSize());
    if (!remoteSocket.receiveAll(record.data() + KorNet::kHeaderSize, record.size() - KorNet::kHeaderSize))
        return false;
    if (layout->command == KorNet::Command::Data)
        handleFileChunk(record);
    else if (!layout->fields.empty())
        handleStatus(*layout, record);
    return true;
}

bool KorNetRemoteControl::reconnect()
{
    // Asked before the old connection is dropped: an interface that doesn't answer ends the link
    // without new attempts.
    if (!device.waitPoolAnswer(KorNet::kReachableTime)) return fail(VAK_DeviceDisconnected);
    disconnectRemoteSocket();
    return connectRemoteSocket();
}

void KorNetRemoteControl::handleStatus(const RemoteControlProtocol::Layout& layout, const Bytes& record)
{
    Bytes& last = lastStatus[&layout];
    // The first record of a layout is compared with zeros, so without a full report only its
    // nonzero fields count as changed.
    last.resize(record.size());
    // The request is asked for first, so that firstStatus can't skip the call.
    const bool reportsAll = takeFullStatusRequest() || firstStatus;
    bool reported = false;
    std::size_t end = layout.getFirstOffset();
    for (const RemoteControlProtocol::Field& field : layout.fields) {
        // With a first offset of 10, a two-byte field covers 10 and 11, and the next one begins at
        // 12.
        const std::size_t offset = std::exchange(end, end + field.size);
        if (!reportsAll && std::equal(record.begin() + offset, record.begin() + end, last.begin() + offset)) continue;
        if (field.isText)
            notifyTextValue(field.name, KorNet::textAt(record, offset, field.size));
        else
            notifyIntValue(field.name, static_cast<int>(KorNet::numberAt(record, offset, field.size)));
        reported = true;
    }
    if (reported) notifyIntValue("EndStatusMessage", 1);
    last = record;
    firstStatus = false;
}

void KorNetRemoteControl::handleFileChunk(const Bytes& record)
{
    VAK_MutexLocker locker(linkMutex);
    // A chunk that comes after its read has timed out or was cancelled is dropped.
    if (!fileRead.isPending) return;
    const auto chunk = KorNet::readFileChunk(record, protocol.family, fileRead.data.empty());
    if (!chunk) return endRead(VAK_CommunicationError);
    if (chunk->missing) return endRead(VAK_FileNotFound);

    fileRead.chunkTimer.restart();
    fileRead.data.insert(fileRead.data.end(), chunk->data.begin(), chunk->data.end());
    // A file of 1300 bytes ends with its third chunk, of 276; one of 1024 ends with a full chunk
    // that announces no more, or with an empty one.
    if (chunk->data.size() < KorNet::kFileChunkSize || !chunk->moreFollows) return endRead(VAK_NoError);
    readEnded.wait(&linkMutex, kChunkPause); // the interface needs a moment; keys can be sent meanwhile
    // During the pause the read may have ended and another begun. A new read has no data yet and
    // has sent its own first request, so a second one must not follow.
    if (fileRead.isPending && !fileRead.data.empty() && !requestChunk()) endRead(lastError());
}
