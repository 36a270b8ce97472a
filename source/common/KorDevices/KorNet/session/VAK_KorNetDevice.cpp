#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"

#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/KorNetSession.h"
#include "KorDevices/KorNet/session/VAK_KorNetDmxUniverse.h"
#include "devices/VAK_VakLibrary.h"
#include "host/network/VAK_Network.h"
#include "host/network/VAK_TcpSocket.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <mutex>

using KorNet::Bytes;
using KorNet::Command;

namespace {

constexpr std::size_t kSessionStartSize = 14;
constexpr std::size_t kModeRecordSize = 12;

} // namespace

VAK_KorNetDevice::FileTransfer::FileTransfer(VAK_KorNetDevice& device)
    : device(device), locker(device), isNested(device.transferringFile.exchange(true))
{
}

VAK_KorNetDevice::FileTransfer::~FileTransfer()
{
    device.transferringFile = isNested;
}

VAK_KorNetDevice::ReturnWait::ReturnWait(VAK_KorNetDevice& device) : device(device)
{
    device.returnAwaited = true;
}

VAK_KorNetDevice::ReturnWait::~ReturnWait()
{
    VAK_MutexLocker locker(device);
    device.returnAwaited = false;
    if (device.getState() != Restarting) return;
    const int error = lastError();
    device.setState(Disconnected);
    createError(error);
}

bool VAK_KorNetDevice::ReturnWait::isGivenUp() const
{
    return device.isCancelled() || device.getState() == Closed;
}

VAK_KorNetDevice::VAK_KorNetDevice(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_KorNetDevice"), bus(bus), family(record.answer.family)
{
    offerInterface(VAK_EthernetInterfaceId, static_cast<VAK_EthernetInterface*>(this), Availability::Always);
}

VAK_KorNetDevice::~VAK_KorNetDevice() = default;

bool VAK_KorNetDevice::notSupported()
{
    createError(VAK_NotSupported);
    return false;
}

// Discovery answers.

void VAK_KorNetDevice::takeFirstAnswer(const KorNetRecord& record)
{
    onPoolAnswer(record);
    applyPoolAnswer();
}

void VAK_KorNetDevice::onPoolAnswer(const KorNetRecord& record)
{
    VAK_MutexLocker locker(answerMutex);
    setPoolAnswer(record.answer);
    if (record.address != address) {
        const VAK_HostAddress newMask = getNetworkMaskForAdress(record.address);
        if (newMask.isValid()) {
            address = record.address;
            mask = newMask;
        }
    }
    setParametersRead();
    answerApplied = false;
    ++answerCount;
    answerCondition.wakeAll();
}

void VAK_KorNetDevice::setPoolAnswer(const KorNet::Answer& answer)
{
    setSerialNumber(answer.serialNumber);
    setFirmwareVersion(answer.firmwareVersion);
    takeIdentity(answer.hardwareWord, answer.name, answer.password);
    lastAnswer = answer;
    busyFlag = answer.busy;
    protocolVersion = answer.protocolVersion;
    memoryUnits = answer.memoryUnits;
}

void VAK_KorNetDevice::takePassword(const std::string& password)
{
    VAK_MutexLocker locker(answerMutex);
    takeIdentity(lastAnswer.hardwareWord, KorModel::getNameParameter(), password);
}

void VAK_KorNetDevice::markIdentityStored()
{
    VAK_MutexLocker locker(answerMutex);
    lastAnswer.name = KorModel::getNameParameter();
    lastAnswer.password = KorModel::getPasswordParameter();
    clearParametersChanged();
}

bool VAK_KorNetDevice::applyPoolAnswer()
{
    if (answerApplied) return true;
    if (!tryLock()) return false;
    const std::lock_guard<VAK_Mutex> locker(*this, std::adopt_lock);
    answerApplied = true;

    if (showsBusyState() && getState() == (busyFlag ? Closed : Busy)) setState(busyFlag ? Busy : Closed);
    if (getState() == Restarting && !returnAwaited) setState(Disconnected);
    if (isOpen() && hasMoved()) {
        // Disconnected, not Closed: if this opening fails, the host goes on trying.
        close(Disconnected);
        open(true);
    }
    return true;
}

// Two interfaces can have one serial number. Then each poll brings an answer from elsewhere, too, and the session stays
// where it is.
bool VAK_KorNetDevice::hasMoved()
{
    const VAK_ElapsedTimer timer;
    while (getIpAddress() != sessionAddress && !isCancelled()) {
        if (timer.elapsedMilliseconds() >= KorNet::kReachableTime) return true;
        const std::uint64_t count = getAnswerCount();
        bus.getPort().sendTo(KorNet::makePoll(family), sessionAddress);
        waitForAnswerAfter(count, KorNet::kPollPause);
    }
    return false;
}

bool VAK_KorNetDevice::sendPool()
{
    if (bus.getPort().getUdpSocket()) return bus.getPort().sendTo(KorNet::makePoll(family), getIpAddress());
    logError("[VAK_KorNetDevice::sendPool] no valide socket found");
    createError(VAK_InternalNetworkError);
    return false;
}

bool VAK_KorNetDevice::waitPoolAnswer(int milliseconds, std::uint64_t* microseconds)
{
    const std::uint64_t count = getAnswerCount();
    const VAK_ElapsedTimer timer;
    do {
        if (!sendPool()) return false;
        if (!waitForAnswerAfter(count, KorNet::kPollPause)) continue;
        if (microseconds) *microseconds = timer.elapsedMicroseconds();
        return true;
    } while (static_cast<int>(timer.elapsedMilliseconds()) < milliseconds && !isCancelled());
    createError(VAK_TimeOut);
    return false;
}

std::uint64_t VAK_KorNetDevice::getAnswerCount()
{
    VAK_MutexLocker locker(answerMutex);
    return answerCount;
}

bool VAK_KorNetDevice::waitForAnswerAfter(std::uint64_t count, int milliseconds)
{
    VAK_MutexLocker locker(answerMutex);
    if (answerCount == count) answerCondition.wait(&answerMutex, milliseconds);
    return answerCount != count;
}

bool VAK_KorNetDevice::isCancelled() const
{
    return closeRequests > 0 || bus.isShuttingDown();
}

// The session.

bool VAK_KorNetDevice::connect(bool full)
{
    clearFirmwareComparison(); // the interface may have been updated since the last opening
    if (!full) return true;
    endSession();
    if (!updateParameters(false)) {
        logError("[VAK_KorNetDevice::openCommunication]unable to get latest configuration before open device");
        return false;
    }
    if (busyFlag) {
        sendPool(); // so that the next attempt knows whether that is still so
        createError(VAK_DeviceUsedByOtherProgram);
        return false;
    }

    const VAK_HostAddress peer = getIpAddress();
    std::unique_ptr<VAK_TcpSocket> link =
        bus.getLinkServer().createCommunication(family, peer, [&] { return isCancelled() || getIpAddress() != peer; });
    if (!link) return false;
    {
        VAK_MutexLocker locker(answerMutex);
        sessionAddress = peer;
    }
    if (!udpSocket.openClient()) return false;
    // The system holds datagrams back while it looks for an absent interface; a send must not wait for that.
    udpSocket.setNonBlocking();
    session = std::make_unique<KorNetSession>(std::move(link));
    return true;
}

bool VAK_KorNetDevice::initialize(bool full)
{
    if (!full) return KorModel::initialize(false);
    if (!session) { // a partial opening has found firmware that doesn't fit
        if (checkFirmware()) createError(VAK_InvalidSocket);
        closeAfterError(Closed);
        return false;
    }
    if (startSession()) return true;
    // A session that has failed is of no use to the next attempt. One with unfit firmware stays, for an update.
    if (getState() == NotInitialised) closeAfterError(Error);
    return false;
}

bool VAK_KorNetDevice::startSession()
{
    const bool isNew = getState() == NotInitialised;
    if (isNew && !session->send(KorNet::makeRecord(family, Command::StartSession), kSessionStartSize)) return false;
    return KorModel::initialize(true) && isDmxReady();
}

void VAK_KorNetDevice::close(int newState)
{
    ++closeRequests;
    VAK_MutexLocker locker(*this);
    // The interface goes on with the show in its memory.
    const bool keepsShow = hasInterface(VAK_ComputedStandAloneInterfaceId) || hasInterface(VAK_FileManagerInterfaceId);
    if (newState == Closed && session && keepsShow) setMode(StandAlone);
    if (newState == Closed || newState >= OpenPartial) {
        if (isOpen() && session)
            session->sendAgain(KorNet::makeRecord(family, Command::Disconnect), getLinkRules().commandSize);
        endSession();
    }
    --closeRequests;
    KorModel::close(newState);
}

void VAK_KorNetDevice::endSession()
{
    if (!session) return;
    udpSocket.close();
    session.reset();
    busyFlag = false; // it was busy with this session
}

void VAK_KorNetDevice::closeAfterError(int newState)
{
    const int error = lastError();
    endSession();
    KorModel::close(newState); // not a request of the host, which would end the waits of other threads
    createError(error);
}

// Disconnected, not Closed: the host opens the device again.
void VAK_KorNetDevice::handleLinkError()
{
    if (!KorNetSession::isTimeOut(lastError())) closeAfterError(Disconnected);
}

bool VAK_KorNetDevice::isCommunicationOpen()
{
    const int state = getState();
    return state == NotInitialised || state == NeedsUpgrade || state == NeedsDowngrade || state == Open;
}

bool VAK_KorNetDevice::checkTransferReady(bool allowListenerThread)
{
    if (isCommunicationOpen() && udpSocket.isValid()) return bus.checkCallerThread(allowListenerThread);
    createError(isCommunicationOpen() ? VAK_InvalidSocket : VAK_DeviceNotOpen);
    return false;
}

// Commands.

bool VAK_KorNetDevice::sendCommand(Bytes record)
{
    if (!checkTransferReady(false)) return false;
    if (session->send(std::move(record), getLinkRules().commandSize)) return true;
    handleLinkError();
    return false;
}

bool VAK_KorNetDevice::awaitAnswer(Bytes& answer, std::size_t length, int milliseconds)
{
    if (!checkTransferReady(false)) return false;
    const auto tryTime = [this] { return isCancelled() ? KorNet::kFarewellTime : KorNet::kTryTime; };
    for (int left = milliseconds; !session->receive(answer, length, tryTime());) {
        left -= KorNet::kTryTime;
        if (KorNetSession::isTimeOut(lastError()) && left > 0 && !isCancelled()) continue;
        handleLinkError();
        return false;
    }
    return true;
}

bool VAK_KorNetDevice::receiveAnswer(Bytes& answer, std::size_t length, int milliseconds)
{
    return awaitAnswer(answer, length, milliseconds) || giveUp();
}

bool VAK_KorNetDevice::awaitAcknowledge(const Acknowledge& acknowledge)
{
    Bytes answer;
    if (!awaitAnswer(answer, acknowledge.length, acknowledge.tries * KorNet::kTryTime)) return false;
    if (std::equal(acknowledge.expected.begin(), acknowledge.expected.end(), answer.begin())) return true;
    createError(VAK_CommunicationError);
    return false;
}

bool VAK_KorNetDevice::readAcknowledge(const Acknowledge& acknowledge)
{
    return awaitAcknowledge(acknowledge) || giveUp();
}

// Nobody knows whether the interface has done what it was told, and a late answer would count for the next command. A
// new session begins without either.
bool VAK_KorNetDevice::giveUp()
{
    if (session && !isCancelled()) closeAfterError(Disconnected);
    return false;
}

bool VAK_KorNetDevice::sendChunk(const Bytes& record, const Acknowledge& acknowledge, int sends)
{
    if (!sendCommand(record)) return false;
    int sent = 1;
    for (; !awaitAcknowledge(acknowledge); ++sent) {
        logError("[VAK_KorNetDevice::writeFile] receive ack failled");
        if (!KorNetSession::isTimeOut(lastError())) {
            logError("[VAK_KorNetDevice::writeFile] another error: " + std::to_string(lastError()) +
                     ", will not try again, writing is abrded");
            return false;
        }
        logError("[VAK_KorNetDevice::writeFile] it's timeout will tray again:" + std::to_string(sends - sent + 1));
        if (sent == sends || isCancelled()) return giveUp();
        if (session->sendAgain(record, getLinkRules().commandSize)) continue;
        handleLinkError();
        return false;
    }
    // If the first acknowledgement was only late, those of the other sends follow. They must not count for the next
    // chunk.
    while (--sent > 0 && awaitAcknowledge(acknowledge)) {
    }
    return sent == 0 || KorNetSession::isTimeOut(lastError());
}

bool VAK_KorNetDevice::sendAlive()
{
    VAK_MutexLocker locker(*this);
    if (!sendCommand(Command::Poll)) return false;
    const KorNet::LinkRules& rules = getLinkRules();
    if (!rules.answersKeepAlive) return true;
    if (readAcknowledge({KorNet::makeRecord(family, Command::Answer, 0), rules.answerSize, KorNet::kKeepAliveTries}))
        return true;
    logError("[VAK_KorNetDevice::sendAlive] receive ack failled");
    return false;
}

bool VAK_KorNetDevice::setMode(int mode)
{
    VAK_MutexLocker locker(*this);
    Bytes record = KorNet::makeRecord(family, Command::SetMode);
    KorNet::putNumber(record, KorNet::kHeaderSize, 2, mode);
    if (!sendCommand(record)) return false;
    if (getLinkRules().acknowledgesCommands && !readAcknowledge({record, kModeRecordSize, KorNet::kModeTries})) {
        logError("[VAK_KorNetDevice::setMode] receive ack failled");
        return false;
    }
    return KorModel::setMode(mode);
}

bool VAK_KorNetDevice::restart(bool, bool waitForDevice)
{
    {
        VAK_MutexLocker locker(*this);
        if (!sendCommand(Command::Restart)) return false;
        close(Restarting);
        clearParametersRead();
    }
    return !waitForDevice || reopenWhenBack(KorNet::kRestartRounds);
}

bool VAK_KorNetDevice::reopenWhenBack(int rounds)
{
    const ReturnWait wait(*this);
    int error = VAK_CommunicationError;
    for (int round = 0; round < rounds && !wait.isGivenUp(); ++round) {
        const std::uint64_t count = getAnswerCount();
        bus.getPort().broadcastPoll();
        if (!waitForAnswerAfter(count, KorNet::kRoundTime) || wait.isGivenUp()) continue;
        // The answer may be the last one before the restart: a failure is no reason to give up.
        applyPoolAnswer();
        if (open(true)) return true;
        error = lastError();
        if (isCommunicationOpen()) break; // it is back, with firmware that doesn't fit
        VAK_Thread::sleep(KorNet::kRoundTime);
    }
    createError(error);
    return false;
}

// DMX.

std::unique_ptr<VAK_DmxUniverse> VAK_KorNetDevice::makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<KorNetOutputUniverse>(index, *this, capabilities);
}

bool VAK_KorNetDevice::checkLive()
{
    if (!checkTransferReady(false)) return false;
    if (getMode() == LiveDmx) return true;
    createError(VAK_UsageError);
    return false;
}

bool VAK_KorNetDevice::sendDatagram(const KorNet::DmxDatagram& datagram)
{
    VAK_HostAddress receiver;
    {
        VAK_MutexLocker locker(answerMutex);
        receiver = sessionAddress;
    }
    if (udpSocket.sendTo(datagram.bytes.data(), datagram.size, receiver, KorNet::kPort)) return true;
    if (lastError() == VAK_NetworkUnreachable && tryLock()) { // else with the next frame
        const std::lock_guard<VAK_Mutex> locker(*this, std::adopt_lock);
        if (isOpen()) closeAfterError(Disconnected);
    }
    return false;
}

// What the interfaces of the device return.

int VAK_KorNetDevice::getBusType()
{
    return VAK_EthernetBus;
}

bool VAK_KorNetDevice::queryProtocolSupport(bool& accepted)
{
    const std::uint32_t version = protocolVersion;
    accepted = version >= 1 && version <= std::uint32_t(VAK_VakLibrary::getHostProtocolVersion());
    return true;
}

bool VAK_KorNetDevice::reloadSettings()
{
    {
        // Not every model asks the interface again.
        VAK_MutexLocker locker(answerMutex);
        clearParametersChanged();
        takeIdentity(lastAnswer.hardwareWord, lastAnswer.name, lastAnswer.password);
    }
    return KorModel::reloadSettings();
}

std::string VAK_KorNetDevice::getNameParameter()
{
    VAK_MutexLocker locker(answerMutex);
    return KorModel::getNameParameter();
}

void VAK_KorNetDevice::setNameParameter(const std::string& name)
{
    VAK_MutexLocker locker(answerMutex);
    KorModel::setNameParameter(name);
}

std::string VAK_KorNetDevice::getPasswordParameter()
{
    VAK_MutexLocker locker(answerMutex);
    return KorModel::getPasswordParameter();
}

void VAK_KorNetDevice::setPasswordParameter(const std::string& password)
{
    VAK_MutexLocker locker(answerMutex);
    KorModel::setPasswordParameter(password);
}

bool VAK_KorNetDevice::writeParameters(const void*, std::size_t)
{
    return checkTransferReady(false) && notSupported();
}

bool VAK_KorNetDevice::updateFirmware(VAK_FirmwareChannel)
{
    logError("[VAK_KorNetDevice::getHwProductCode] Kor net device don't suport firmware updating");
    return notSupported();
}

bool VAK_KorNetDevice::sendBootloaderRequest(bool)
{
    createError(VAK_UsageError);
    return false;
}

VAK_Device* VAK_KorNetDevice::enterBootloader(bool)
{
    createError(VAK_UsageError);
    return nullptr;
}

VAK_HostAddress VAK_KorNetDevice::getIpAddress()
{
    VAK_MutexLocker locker(answerMutex);
    return address;
}

VAK_HostAddress VAK_KorNetDevice::getNetworkMask()
{
    VAK_MutexLocker locker(answerMutex);
    return mask;
}

bool VAK_KorNetDevice::locateOnNetwork(std::uint64_t* microseconds)
{
    return waitPoolAnswer(KorNet::kReachableTime, microseconds);
}
