#pragma once

#include "devices/kor/VAK_UsbRequests.h"
#include "host/usb/UsbPlatform.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Listener.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Mutex.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

// The channel to one USB device that a bus has found: control requests, bulk transfers and the descriptor's texts.
// Shared by the bus's list, the device built for it and the transfers in flight (std::shared_ptr); the last one closes
// it. It must go before its bus. Its mutex is the channel lock, taken after a device's.
//
// What fails returns false and leaves the thread's error code:
//   VAK_UsbPipeError         the device refuses the request, and only this may mean "not supported" or "no such file"
//   VAK_InternalUsbError     the wire failed; whether the device got the request is unknown
//   VAK_TimeOut, VAK_DeviceDisconnected, VAK_UsbTransferCancelled
class VAK_UsbTransfert : public virtual VAK_Object,
                         public VAK_Mutex,
                         public std::enable_shared_from_this<VAK_UsbTransfert>
{
public:
    // Notified of asynchronous completions, on the bus's notification thread: it must not wait for another one, and
    // only try the locks of devices.
    class AsynchonousTransfertCallBack : public VAK_Listener
    {
    public:
        virtual ~AsynchonousTransfertCallBack() = default;
        // `status` is a library error code, 0 for success. True asks to be told again in a moment, for a listener whose
        // lock is taken.
        virtual bool onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count) = 0;
    };

    // Bit 7 of an endpoint set reads from the device, clear writes to it. Time-outs in milliseconds, 0 for none.
    struct BulkTransfert
    {
        std::uint8_t endpoint;
        void* buffer;
        std::uint32_t length;
        std::uint32_t* transferred = nullptr; // receives the bytes moved when given
        std::uint32_t timeout = 1000;
    };
    struct AsyncBulkTransfert
    {
        std::uint8_t endpoint;
        void* buffer; // written data is copied; one that is read into must last until the end or the channel's close
        std::uint32_t length;
        std::uint32_t timeout = 1000;
    };

    // See getFoundTime.
    explicit VAK_UsbTransfert(std::uint64_t foundTime = currentMicroseconds());

    // Whether the transfer that failed with this error may work a moment later.
    static bool isWorthRepeating(std::int32_t error)
    {
        return error == VAK_UsbPipeError || error == VAK_InternalUsbError;
    }

    // Patiently: tries for half a second, since the system takes a moment to grant access to new hardware.
    virtual bool open(bool patiently = true) = 0;
    // Harmless on a closed channel. Ends the transfers in flight; no listener is notified.
    virtual void close() = 0;

    virtual bool writeControlTransfert(const VAK_UsbControlRequest& request) = 0;
    virtual bool readControlTransfert(const VAK_UsbControlRequest& request) = 0;
    // The same, but an answer counts only when all of it came (else VAK_InternalUsbError), unless the caller asks how
    // much that was.
    bool readWholeAnswer(const VAK_UsbControlRequest& request);
    virtual bool bulkTransfert(const BulkTransfert& transfert) = 0;
    // No transport has this transfer.
    bool reservedTransfert(const BulkTransfert&) { return false; }

    // A transport without asynchronous transfers refuses them with VAK_UsageError.
    virtual bool supportsAsyncTransfert() const { return false; }
    virtual bool isAsyncTransfertPending(std::uint8_t) { return false; }
    // On any endpoint.
    virtual bool hasAsyncTransfertPending() { return false; }
    // True when nothing is pending on the endpoint any more, false when the time ran out.
    virtual bool waitAsyncTransfert(std::uint8_t, std::uint32_t) { return true; }
    // Starts the transfer and returns; the listeners are told its end. VAK_InternalError when too many are pending on
    // the bus.
    virtual bool asyncBulkTransfert(const AsyncBulkTransfert& transfert);
    virtual bool abortTransfert(std::uint8_t endpoint);
    // Whether an asynchronous write has failed since the channel was opened. Who finds its endpoint free finds this out
    // as well; the listeners are told later.
    bool isWriteLost() const { return writeLost; }

    void addAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener);
    void removeAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener);

    virtual std::int32_t getProductId() = 0;
    virtual std::int32_t getVendorId() = 0;
    virtual std::int32_t getRevision() = 0;
    virtual std::string getPath() = 0;
    std::string getSocket() { return socketOfUsbPath(getPath()); }
    // When the bus learned of the device, on the library's clock: before it looked, or when it was notified. What left
    // its socket later is not there any more.
    std::uint64_t getFoundTime() const { return foundTime; }
    // The descriptor's texts, readable while the channel is open.
    virtual std::string getUsbDescriptorProductName() = 0;
    virtual std::string getUsbDescriptorSerialNumber() = 0;
    // The serial number text read as a hexadecimal number; all bits set and `ok` false when it is none.
    std::uint32_t getSerialNumber(bool* ok = nullptr);

    // An empty serial text matches any device of this vendor and product. The channel must be open otherwise.
    bool matchesDevice(std::int32_t vendorId, std::int32_t productId, const std::string& serialNumber);
    // The same text, or the same number in other digits.
    static bool isSameSerialNumber(const std::string& one, const std::string& other);

    // For a device that is about to restart its hardware: the bus will not take it for unplugged. See VAK_KorUsbBus.
    void expectRestart() { restartExpected = true; }
    // The hardware has refused.
    void cancelRestart() { restartExpected = false; }
    bool isRestartExpected() const { return restartExpected; }

    // For the transport, on its notification thread. True when it shall be repeated.
    bool notifyAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count);
    void setWriteLost(bool lost) { writeLost = lost; }

private:
    const std::uint64_t foundTime;
    std::atomic<bool> restartExpected{false};
    std::atomic<bool> writeLost{false};
    VAK_ListenerManager<AsynchonousTransfertCallBack> listeners;
};
