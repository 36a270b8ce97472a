/*
 * Runs one USB interface through vendor control requests and keeps the device's state in step with
 * what happens on the bus. Opening takes a channel from the bus, reads the parameters that
 * identify the device, then starts the output. Serious USB errors go through handleUsbError(),
 * which closes the device and drops the channel, so the next opening has to look for the hardware
 * again. Restarts and firmware updates send their request under the device's lock, then wait
 * without it until the hardware or its boot loader shows up. Methods take the lock again while
 * they hold it, so it has to be reentrant.
 */
#include "KorDevices/KorUsb/VAK_KorUsbDevice.h"

#include "KorDevices/KorUsb/bootloader/VAK_BootloaderInterface.h"
#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Thread.h"

#include <algorithm>
#include <vector>

namespace {

enum Request : std::uint8_t {
    BootloaderRequest = 1,
    ModeRequest = 6,
    BuildTimeRequest = 37,
    ProtocolRequest = 49,
    RestartRequest = 50
};

// Milliseconds
constexpr std::uint32_t kSlowCommandTimeout = 5000;
constexpr int kHardwareReturnTimeout = 600000; // the host may look for a driver first
// One round of the search in reloadUsbTransfert(). It is short because only between two rounds
// does the loop see that the bus has returned the hardware or that the host has closed the device.
constexpr int kSearchTime = 1000;
// With a pause of 500 ms between attempts this allows at most about 40 of them, fewer when the
// openings themselves take long.
constexpr int kOpenAgainTimeout = 20000;
constexpr int kOpenAgainInterval = 500;
constexpr int kLeavingTime = 5000; // after it the firmware counts as back, or as never gone

// Hands a boot loader's progress on to the listeners of the device that is updated.
class ProgressRelay : public VAK_BootloaderInterface::CallBackOnProgress
{
public:
    // Listens as long as it lives. Both objects are held by reference and must outlive it, so
    // updateFirmware() keeps it in a block that ends before the boot loader's device is released.
    ProgressRelay(VAK_BootloaderInterface& source, VAK_FirmwareManagementInterface& target)
        : source(source), target(target)
    {
        source.addProgressListener(this);
    }
    ~ProgressRelay() override { source.removeProgressListener(this); }

    void onProgress(std::uint32_t current, std::uint32_t total, const std::string& text) override
    {
        target.notifyProgress(current, total, text);
    }

private:
    VAK_BootloaderInterface& source;
    VAK_FirmwareManagementInterface& target;
};

} // namespace

VAK_KorUsbDevice::VAK_KorUsbDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_KorUsbDevice"), bus(bus)
{
    offerInterface(VAK_UsbInterfaceId, static_cast<VAK_UsbInterface*>(this), Availability::Always);
    // Named with its class, since a virtual call from a constructor or destructor doesn't reach an
    // override in a derived class anyway.
    VAK_KorUsbDevice::setUsbTransfert(std::move(transfert));
}

VAK_KorUsbDevice::~VAK_KorUsbDevice()
{
    VAK_KorUsbDevice::setUsbTransfert(nullptr);
}

void VAK_KorUsbDevice::setUsbTransfert(std::shared_ptr<VAK_UsbTransfert> newTransfert)
{
    VAK_MutexLocker locker(this);
    // The old channel must lose its listener before the pointer is replaced, or it would go on
    // reporting to a device that no longer uses it.
    if (transfert) transfert->removeAsynchonousTransfertCallBack(this);
    transfert = std::move(newTransfert);
    // Without a new channel the state and `socket` stay as they are: the socket of the lost
    // hardware is where the later searches begin.
    if (!transfert) return;
    socket = transfert->getSocket();
    // New hardware gives leaveBootloader() its one attempt back.
    bootloaderLeft = false;
    transfert->addAsynchonousTransfertCallBack(this);
    setFirmwareVersion(static_cast<std::uint16_t>(transfert->getRevision()));
    // The hardware is back. Disconnected is a state in which the host reopens the device.
    if (getState() == Restarting) setState(Disconnected);
}

bool VAK_KorUsbDevice::connect(bool full)
{
    VAK_MutexLocker locker(this);
    const int state = getState();
    // In these states the hardware may have been restarted, exchanged or given other firmware
    // since the last opening, so nothing read from it earlier may be used. After a plain close
    // with the channel kept, it still holds.
    if (!transfert || state == Error || state == Disconnected || state == Restarting) forgetHardware();
    // Asks the bus to find a channel. Success shows only in `transfert`, which is why it is tested
    // again below.
    if (!transfert) bus->rebindUsbTransfert(*this, nullptr);
    if (!transfert) {
        // This opening fails even if the boot loader is left: the firmware needs time to come up.
        // The error is created afterwards, so that the caller gets it and not one from the
        // attempt.
        leaveBootloader();
        createError(VAK_InvalidUsbTransfer);
        return false;
    }
    if (!transfert->open()) {
        // Hardware that isn't there may be in another socket: the next opening looks for it.
        if (lastError() == VAK_FileNotFound || lastError() == VAK_DeviceDisconnected) setUsbTransfert(nullptr);
        return false;
    }
    if (KorModel::connect(full)) return true;
    transfert->close();
    return false;
}

bool VAK_KorUsbDevice::initialize(bool full)
{
    VAK_MutexLocker locker(this);
    // First the parameters: they identify the device, even when its firmware doesn't fit.
    if (!identify(full)) return false;
    if (transfert) compareSerialNumbers();
    // Only a full opening starts the output. With `full` false the device's mode isn't touched
    // here.
    return KorModel::initialize(full) && (!full || startOutput());
}

bool VAK_KorUsbDevice::identify(bool full)
{
    if (updateParameters(full)) return true;
    // Kept because closing can replace the last error, and the caller should learn why the reading
    // failed. The communication may be closed by now, if the failed request has seen to it.
    const std::int32_t error = lastError();
    if (isCommunicationOpen()) close(Error);
    createError(error);
    return false;
}

void VAK_KorUsbDevice::compareSerialNumbers()
{
    bool readable = false;
    const std::uint32_t described = transfert->getSerialNumber(&readable);
    // Once set, isKnownByDescriptor() answers false and isOfAnother() stops judging hardware by
    // its descriptor, which would otherwise reject this device's own hardware after a restart.
    serialNumberMismatch = !readable || described != getSerialNumber();
    if (!readable) {
        logError("[VAK_KorUsbDevice::initialize]Cannot read SN from USB decriptor:" +
                 transfert->getUsbDescriptorSerialNumber());
    } else if (serialNumberMismatch) {
        logError("[VAK_KorUsbDevice::initialize]Serial Number in usb descriptor (" + std::to_string(described) +
                 ")don't fit SN declared by device (" + std::to_string(getSerialNumber()) + ")");
        logError("[VAK_KorUsbDevice::initialize]The device is asked for its number whenever it is looked for");
    }
}

void VAK_KorUsbDevice::onStateChanged(int oldState, int newState)
{
    // The destructor would be too late: the notification thread may be inside a derived class that is gone by then.
    if (newState == Destroyed) setUsbTransfert(nullptr);
    KorModel::onStateChanged(oldState, newState);
}

void VAK_KorUsbDevice::close(int newState)
{
    VAK_MutexLocker locker(this);
    // The mode must be sent while the channel is still open. If that fails, handleUsbError() can
    // run close(Error) inside this call, and `transfert` is null afterwards.
    if (newState == Closed && isOpen() && hasStandAloneMemory()) setMode(StandAlone);
    // A failed request has closed the channel already and let it go.
    if (transfert) {
        switch (newState) {
        // An ordinary close keeps the channel for the next opening. The states below drop it, so
        // that connect() has to ask the bus for the hardware again.
        case Closed:
            transfert->close();
            break;
        case Error:
        case Disconnected:
        case Restarting:
        case Busy:
            transfert->close();
            setUsbTransfert(nullptr);
            break;
        }
    }
    KorModel::close(newState);
}

bool VAK_KorUsbDevice::restart(bool hotPlugExpected, bool waitForDevice)
{
    {
        VAK_MutexLocker locker(this);
        if (!checkCommunication()) return false;
        // Announced before the command, because the hardware may be gone as soon as it has
        // received it. A failed command takes the announcement back.
        if (!hotPlugExpected) transfert->expectRestart();
        if (!sendCommand(RestartRequest, 0)) {
            // Must come before the error is handled, since that can close the device and set
            // `transfert` to null.
            transfert->cancelRestart();
            // A stalled request means that the firmware doesn't know the command. The device stays
            // open then, while other errors go through the usual handling and may close it.
            if (lastError() == VAK_UsbPipeError)
                createError(VAK_NotSupported);
            else
                handleLastUsbError();
            return false;
        }
        // Where the bus reports hot plugging and the caller expects it, the state is left to that
        // notification. In the other cases nobody else would notice, so the device goes to
        // Restarting here. The block ends after this to free the lock, which reloadUsbTransfert()
        // must not find held.
        if (!hotPlugExpected || !bus->hasHotPlugNotification()) close(Restarting);
    }
    if (!waitForDevice) return true;
    VAK_Thread::sleep(getModel().usb.restartDelay);
    return reloadUsbTransfert();
}

// Works in two phases: first it waits for a channel, found by its own search or set by the bus,
// then it tries to open the device. Closing the device ends both.
bool VAK_KorUsbDevice::reloadUsbTransfert()
{
    const VAK_ElapsedTimer absence;
    // The bus may be quicker and have given the hardware back already: then a search would wait in vain.
    while (!hasHardware() && !isGivenUp()) {
        // Ten minutes, checked between two searches, so the last search can run a little past it.
        if (absence.elapsedMilliseconds() >= kHardwareReturnTimeout) return leaveToHost(VAK_TimeOut);
        auto found =
            bus->findUsbTransfert(getVendorId(), getProductId(), getSerialNumberText(), kSearchTime, getLastSocket());
        // Its own may be in another socket by then. The next opening looks for it there.
        if (found && isOfAnother(*found)) return leaveToHost(VAK_DeviceDisconnected);
        // The loop's condition decides whether this worked: if the device still has no channel,
        // the search goes on.
        if (found) bus->rebindUsbTransfert(*this, std::move(found));
    }

    // The lock belongs to the loop's body and is released before the pause, so that the host can
    // close the device between two attempts.
    for (const VAK_ElapsedTimer timer;; VAK_Thread::sleep(kOpenAgainInterval)) {
        VAK_MutexLocker locker(this); // nobody closes the device between the look and the opening
        if (isGivenUp()) {
            createError(VAK_DeviceNotOpen);
            return false;
        }
        if (open(true)) return true;
        // Only VAK_TryAgain is worth another attempt, for up to 20 seconds. Other errors end the
        // wait at once.
        if (lastError() != VAK_TryAgain || timer.elapsedMilliseconds() >= kOpenAgainTimeout)
            return leaveToHost(lastError());
    }
}

// Whether the hardware tells another serial number than this device's.
bool VAK_KorUsbDevice::isOfAnother(VAK_UsbTransfert& found)
{
    // In doubt the hardware counts as this device's own: when the descriptor is known to be
    // unreliable, when the hardware can't be opened, or when it tells no number.
    if (!isKnownByDescriptor() || !found.open(false)) return false;
    const std::string described = found.getUsbDescriptorSerialNumber();
    found.close();
    return !described.empty() && !VAK_UsbTransfert::isSameSerialNumber(described, getSerialNumberText());
}

bool VAK_KorUsbDevice::hasHardware()
{
    VAK_MutexLocker locker(this);
    return transfert != nullptr;
}

std::string VAK_KorUsbDevice::getLastSocket()
{
    VAK_MutexLocker locker(this); // the bus may give the hardware back at any time
    return socket;
}

// Whether the host has closed the device since its hardware went.
bool VAK_KorUsbDevice::isGivenUp()
{
    // Error, Disconnected and Restarting don't count, since the device gets into them without its
    // host giving it up.
    return getState() == Closed || getState() == Destroyed;
}

void VAK_KorUsbDevice::expectHardware()
{
    VAK_MutexLocker locker(this);
    // A closed device would count as given up, and reloadUsbTransfert() would stop at once. Other
    // states already let it wait.
    if (getState() == Closed) setState(Restarting);
}

bool VAK_KorUsbDevice::leaveToHost(std::int32_t error)
{
    VAK_MutexLocker locker(this);
    // Only a device that is still waiting changes its state. One that was closed meanwhile stays
    // closed.
    if (getState() == Restarting) setState(Disconnected);
    createError(error);
    return false;
}

void VAK_KorUsbDevice::forgetHardware()
{
    clearParametersRead();
    removeAllSettingItems();
    clearFirmwareComparison();
}

int VAK_KorUsbDevice::getBusType()
{
    return VAK_UsbBus;
}

bool VAK_KorUsbDevice::hasStandAloneMemory()
{
    return hasInterface(VAK_ComputedStandAloneInterfaceId) || hasInterface(VAK_FileManagerInterfaceId);
}

std::int32_t VAK_KorUsbDevice::getVendorId()
{
    return VAK_KorUsbBus::kMakerVendorId;
}

std::string VAK_KorUsbDevice::getSerialNumberText()
{
    // Twelve hexadecimal digits in capitals: 1234 is 0x4D2 and becomes "0000000004D2".
    return formatString("0000%08X", getSerialNumber());
}

bool VAK_KorUsbDevice::isKnownByDescriptor()
{
    VAK_MutexLocker locker(this);
    return !serialNumberMismatch;
}

std::string VAK_KorUsbDevice::getPath()
{
    VAK_MutexLocker locker(this);
    if (transfert) return transfert->getPath();
    logError(" [error][VAK_KorUsbDevice::getPath]try to use a null usbTranfert");
    createError(VAK_InvalidUsbTransfer);
    return {};
}

std::string VAK_KorUsbDevice::getUsbDescriptorProductName()
{
    VAK_MutexLocker locker(this);
    // getPath() is empty without a channel, so this also guards the use of `transfert` below.
    if (getPath().empty() || !isCommunicationOpen()) return {};
    return transfert->getUsbDescriptorProductName();
}

bool VAK_KorUsbDevice::checkCommunication()
{
    if (!isCommunicationOpen()) {
        createError(VAK_DeviceNotOpen);
        return false;
    }
    if (!transfert) {
        createError(VAK_InvalidUsbTransfer);
        return false;
    }
    return true;
}

bool VAK_KorUsbDevice::checkTransferReady(bool allowListenerThread)
{
    // Stricter than checkCommunication(), which is content with an open channel and so also serves
    // requests made while the device is still being opened.
    if (!isOpen()) {
        createError(VAK_DeviceNotOpen);
        return false;
    }
    return checkCommunication() && bus->checkCallingThread(allowListenerThread);
}

// Takes no lock and handles no error. The caller holds the lock and decides what a failure means,
// as getFirmwareBuildTime() does with a stall.
bool VAK_KorUsbDevice::readControlTransfert(const VAK_UsbControlRequest& request)
{
    return checkCommunication() && transfert->readWholeAnswer(request);
}

bool VAK_KorUsbDevice::writeControlTransfert(const VAK_UsbControlRequest& request)
{
    return checkCommunication() && transfert->writeControlTransfert(request);
}

bool VAK_KorUsbDevice::sendCommand(std::uint8_t request, std::uint16_t value, std::uint32_t timeout)
{
    std::uint8_t data = 0;
    return writeControlTransfert({request, value, 0, &data, sizeof data, nullptr, timeout});
}

void VAK_KorUsbDevice::handleUsbError(std::int32_t error)
{
    // Errors that aren't listed leave the device open, such as VAK_TryAgain or a refusal by
    // checkCommunication(). After a listed one the channel is gone, and callers must not use
    // `transfert` any more.
    switch (error == LastError ? lastError() : error) {
    case VAK_DeviceDisconnected:
        close(Disconnected);
        break;
    case VAK_TimeOut:
    case VAK_InternalUsbError:
    case VAK_UsbPipeError:
    case VAK_GeneralFailure:
    case VAK_InputOutputError:
        close(Error);
        break;
    }
}

bool VAK_KorUsbDevice::onAsynchonousTransfertDone(std::uint8_t, std::int32_t status, std::uint32_t)
{
    if (status == VAK_NoError || status == VAK_UsbTransferCancelled) return false;
    if (!tryLock()) return true; // the bus's notification thread must not wait for a device
    // A transfer can report its failure after the device was closed. That must not turn a plain
    // close into an error. Closing from here also removes this listener while its own callback is
    // running.
    if (isCommunicationOpen()) handleUsbError(status);
    unlock();
    return false;
}

bool VAK_KorUsbDevice::readInPieces(std::uint8_t request, std::uint16_t index, std::uint32_t length, void* buffer,
                                    std::uint16_t valueStep)
{
    if (!checkCommunication()) return false;
    auto* bytes = static_cast<std::uint8_t*>(buffer);
    std::uint16_t value = 0;
    // 150 bytes take three requests of 64, 64 and 22 bytes, with the values 0, 1 and 2 for a step
    // of 1. A length of 0 sends nothing and succeeds. A failure in between leaves the earlier
    // pieces in the buffer.
    for (std::uint32_t done = 0; done < length; done += kPieceSize, value += valueStep) {
        const std::uint32_t size = std::min(kPieceSize, length - done);
        if (!readControlTransfert({request, value, index, bytes + done, size})) return false;
    }
    return true;
}

bool VAK_KorUsbDevice::readControlData(std::uint8_t request, std::uint16_t index, std::uint32_t length, void* buffer)
{
    return readInPieces(request, index, length, buffer, 1);
}

bool VAK_KorUsbDevice::writeControlData(std::uint8_t request, std::uint16_t index, const void* data,
                                        std::uint32_t length, std::uint32_t timeout)
{
    // Unlike reading, writing sends the whole length in one transfer, with the value 0. The cast
    // only serves the request's type, which reading and writing share.
    return writeControlTransfert({request, 0, index, const_cast<void*>(data), length, nullptr, timeout});
}

bool VAK_KorUsbDevice::queryProtocolSupport(bool& accepted)
{
    VAK_MutexLocker locker(this);
    if (!checkCommunication()) return false;
    const std::uint32_t version = VAK_VakLibrary::getHostProtocolVersion();
    std::uint8_t answer[4] = {};
    // The version is split over the two 16-bit fields of the request: 0x00020003 travels as value
    // 3 and index 2.
    if (!readControlTransfert({ProtocolRequest, static_cast<std::uint16_t>(version),
                               static_cast<std::uint16_t>(version >> 16), answer, sizeof answer, nullptr,
                               kSlowCommandTimeout})) {
        handleLastUsbError();
        return false;
    }
    // One byte other than zero is enough for a yes. On failure `accepted` keeps what the caller
    // put there.
    accepted = std::any_of(std::begin(answer), std::end(answer), [](std::uint8_t byte) { return byte != 0; });
    return waitDeviceReady();
}

bool VAK_KorUsbDevice::setMode(int mode)
{
    VAK_MutexLocker locker(this);
    if (!checkCommunication()) return false;
    if (!sendCommand(ModeRequest, static_cast<std::uint16_t>(mode), kSlowCommandTimeout)) {
        handleLastUsbError();
        return false;
    }
    // The base class learns of the mode only after the hardware has taken it and is ready, so a
    // failed request leaves the recorded mode alone.
    return waitDeviceReady() && KorModel::setMode(mode);
}

bool VAK_KorUsbDevice::writeParameterBlock(const void* data, std::size_t length)
{
    VAK_MutexLocker locker(this);
    if (!checkTransferReady(false)) return false;
    if (writeControlTransfert({kParametersRequest, 0, 0, const_cast<void*>(data), static_cast<std::uint32_t>(length)}))
        return true;
    handleLastUsbError();
    return false;
}

bool VAK_KorUsbDevice::readParameterBlock(void* buffer, std::size_t length)
{
    VAK_MutexLocker locker(this);
    // Doesn't ask for isOpen() as writing does, because identify() needs the parameters before the
    // opening is complete.
    if (!checkCommunication()) return false;
    if (readControlTransfert({kParametersRequest, 0, 0, buffer, static_cast<std::uint32_t>(length)})) return true;
    handleLastUsbError();
    return false;
}

// A commit writes the whole block back, so a garbled answer would become the device's settings. Where two answers
// differ, a third one counts.
bool VAK_KorUsbDevice::readCertainBlock(void* buffer, std::size_t length)
{
    std::vector<std::uint8_t> again(length);
    if (!readParameterBlock(buffer, length) || !readParameterBlock(again.data(), length)) return false;
    // The third answer overwrites the first in `buffer` and is taken as it is, without another
    // comparison.
    return std::equal(again.begin(), again.end(), static_cast<std::uint8_t*>(buffer)) ||
           readParameterBlock(buffer, length);
}

std::int64_t VAK_KorUsbDevice::getFirmwareBuildTime()
{
    VAK_MutexLocker locker(this);
    if (!checkCommunication()) return 0;
    std::uint8_t answer[8] = {};
    if (!readControlTransfert({BuildTimeRequest, 0, 0, answer, sizeof answer})) {
        // Old firmware stalls this request.
        if (lastError() != VAK_UsbPipeError) handleLastUsbError();
        // 0 stands for an unknown time, whether the device is closed, the firmware is too old or
        // the request failed.
        return 0;
    }
    // The lowest byte comes first: an answer that starts with 01 02 and goes on with zeros is
    // 0x0201, or 513.
    return static_cast<std::int64_t>(readLowByteFirst(answer, sizeof answer));
}

bool VAK_KorUsbDevice::sendBootloaderRequest(bool hotPlugExpected)
{
    VAK_MutexLocker locker(this);
    if (!checkCommunication()) return false;
    if (!hotPlugExpected) transfert->expectRestart();
    // A device that refuses goes on with what it does. Most others restart before they answer, so that only the bus can
    // tell whether they did.
    if (!sendCommand(BootloaderRequest, 0) && lastError() == VAK_UsbPipeError) {
        transfert->cancelRestart();
        return false;
    }
    // Reached also after errors other than a stall, because the device may have restarted without
    // answering. Whether it did is found out by findBootloaderTransfert().
    if (!hotPlugExpected || !bus->hasHotPlugNotification()) close(Restarting);
    return true;
}

VAK_Device* VAK_KorUsbDevice::enterBootloader(bool hotPlugExpected)
{
    std::uint32_t serialNumber = 0;
    {
        VAK_MutexLocker locker(this);
        // Taken under the lock and before the restart, for the search below, which runs without
        // the lock.
        serialNumber = getSerialNumber();
        if (!sendBootloaderRequest(hotPlugExpected)) return nullptr;
        forgetHardware();
    }
    notifyProgress(0, 0, "Waiting for device to be restarted in Bootloader mode.\n Windows may install new driver");
    std::unique_ptr<VAK_Device> bootloader = findBootloaderDevice(serialNumber);
    // Moves a device that is still Restarting to Disconnected, so that its host opens it again
    // instead of waiting for a boot loader that didn't come.
    if (!bootloader) leaveToHost(lastError());
    // The caller owns the object from here on. openBootloader() puts it straight into a
    // unique_ptr.
    return bootloader.release();
}

std::unique_ptr<VAK_Device> VAK_KorUsbDevice::findBootloaderDevice(std::uint32_t expectedSerialNumber)
{
    const std::shared_ptr<VAK_UsbTransfert> found = findBootloaderTransfert();
    if (!found) return nullptr;
    std::unique_ptr<VAK_Device> device = bus->factoryUsbDevice(found);
    // Opened only to ask for its interface and serial number. It is handed out closed, and
    // openBootloader() opens it again.
    if (!device || !device->open(true)) return nullptr;

    auto* bootloader = device->findInterface<VAK_BootloaderInterface>();
    if (!bootloader) {
        createError(VAK_InternalError);
        return nullptr;
    }
    if (expectedSerialNumber != 0 && !isBootloaderOf(expectedSerialNumber, *bootloader)) {
        // It must not be given this device's firmware, and goes back to its own.
        if (device->open(true)) bootloader->restartDevice(false);
        createError(VAK_InternalError);
        return nullptr;
    }
    device->close(Closed);
    return device;
}

// True also when the boot loader can't tell.
bool VAK_KorUsbDevice::isBootloaderOf(std::uint32_t serialNumber, VAK_BootloaderInterface& bootloader)
{
    const std::uint32_t told = bootloader.getSerialNumber();
    // A 0 that comes with another error than VAK_NotSupported is a failed question and counts as
    // no match.
    return told == serialNumber || (told == 0 && lastError() == VAK_NotSupported);
}

// A restart that was disturbed can end in the boot loader. The firmware comes back after this, for the next opening.
// Only once: hardware that comes up in the boot loader again has no firmware, and waits for somebody to write it.
void VAK_KorUsbDevice::leaveBootloader()
{
    if (bootloaderLeft || getBootloaderProductId() == 0) return;
    const std::shared_ptr<VAK_UsbTransfert> found =
        bus->findUsbTransfert(getVendorId(), getBootloaderProductId(), getSerialNumberText(), 0, socket);
    const std::unique_ptr<VAK_Device> device = found ? bus->factoryUsbDevice(found) : nullptr;
    if (!device || !device->open(true)) return; // somebody else works with it
    auto* bootloader = device->findInterface<VAK_BootloaderInterface>();
    // Stays false unless the restart was accepted, so a later opening may try again. Hardware with
    // another serial number is left alone.
    bootloaderLeft = bootloader && isBootloaderOf(getSerialNumber(), *bootloader) && bootloader->restartDevice(false);
}

// The boot loader that comes up in this device's socket. Null when the firmware is there instead.
std::shared_ptr<VAK_UsbTransfert> VAK_KorUsbDevice::findBootloaderTransfert()
{
    const std::string ownSocket = getLastSocket();
    const VAK_ElapsedTimer absence;
    while (absence.elapsedMilliseconds() < kHardwareReturnTimeout) {
        // The boot loader gets five seconds in each round before the firmware is looked for. Asked
        // the other way round, firmware that hasn't left yet would pass for a device that refused.
        // The search goes by product and socket, and findBootloaderDevice() compares the serial
        // number.
        if (auto found = bus->findUsbTransfert(getVendorId(), getBootloaderProductId(), {}, kLeavingTime, ownSocket))
            return found;
        if (bus->findUsbTransfert(getVendorId(), getProductId(), {}, 0, ownSocket)) {
            createError(VAK_CommunicationError);
            return nullptr;
        }
    }
    createError(VAK_TimeOut);
    return nullptr;
}

VAK_KorUsbDevice::Bootloader VAK_KorUsbDevice::openBootloader(bool hotPlugExpected)
{
    Bootloader bootloader;
    bootloader.device.reset(enterBootloader(hotPlugExpected));
    if (!bootloader.device || !bootloader.device->open(true)) return {};
    // Points into `device` and is valid only as long as that lives. The failing returns destroy
    // the device with the local object.
    bootloader.firmware = bootloader.device->findInterface<VAK_BootloaderInterface>();
    if (bootloader.firmware) return bootloader;
    createError(VAK_InternalError);
    return {};
}

bool VAK_KorUsbDevice::isFirmwareUpdateSupported()
{
    return getModel().bootloader.protocol != ModelDescription::FlashProtocol::None;
}

bool VAK_KorUsbDevice::updateFirmware(VAK_FirmwareChannel channel)
{
    // Checked while the hardware still runs its firmware, so that a refusal leaves it as it is.
    if (!isFirmwareUpdateSupported()) {
        createError(VAK_NotSupported);
        return false;
    }
    if (!getModel().firmware.checkWritable(channel)) return false;

    notifyProgress(0, 0, "Enter in Bootloader");
    Bootloader bootloader = openBootloader(false);
    if (!bootloader.device) return false;
    {
        const ProgressRelay relay(*bootloader.firmware, *this);
        // The device's lock isn't held while the firmware is written, so its host can close it
        // meanwhile. That is looked at after the block.
        if (!bootloader.firmware->updateFirmware(channel)) return false;
        notifyProgress(0, 0, "Waiting for device to be restarted in normal mode.\n");
    }
    // The host has closed the device during the update. The hardware is still sent back to its
    // firmware, but nobody waits for it or opens it.
    if (isGivenUp()) return bootloader.firmware->restartDevice(false);
    if (!bootloader.firmware->restartIntoApplication(false, this)) return false;
    // Releases the boot loader's object now that the hardware has left it. `bootloader.firmware`
    // must not be used after this.
    bootloader.device.reset();
    // Only brings the comparison up to date. Its outcome doesn't change the result, since the
    // firmware is written by then.
    compareFirmwareVersion(false);
    return true;
}
