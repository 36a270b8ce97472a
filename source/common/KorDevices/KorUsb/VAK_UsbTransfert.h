#pragma once

#include "devices/VAK_UsbRequests.h"
#include "runtime/VAK_Listener.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_Mutex.h"
#include "runtime/VAK_Object.h"
#include "runtime/VAK_WaitCondition.h"

#include <atomic>
#include <cstdint>
#include <string>

// The channel to one USB device that a bus has found: control requests, bulk transfers and the descriptor's texts.
// Shared by the bus's list and the device built for it, each holding a reference; the last `release` deletes it.
// Its mutex is the channel lock. What fails answers false and leaves the thread's error code.
class VAK_UsbTransfert : public virtual VAK_Object, public VAK_Mutex
{
public:
    // Hears of finished asynchronous transfers, on the bus's notification thread: it must not wait for another one.
    class AsynchonousTransfertCallBack : public VAK_Listener
    {
    public:
        virtual ~AsynchonousTransfertCallBack() = default;
        // `status` is a library error code, 0 for success.
        virtual void onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count) = 0;
    };

    // Bit 7 of an endpoint set reads from the device, clear writes to it. Time-outs in milliseconds.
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
        void* buffer;
        std::uint32_t length;
        std::uint32_t timeout = 1000;
    };

    VAK_UsbTransfert();

    virtual bool open() = 0;
    virtual bool close() = 0; // harmless on a closed channel

    virtual bool writeControlTransfert(const VAK_UsbControlRequest& request) = 0;
    virtual bool readControlTransfert(const VAK_UsbControlRequest& request) = 0;
    virtual bool bulkTransfert(const BulkTransfert& transfert) = 0;

    virtual bool supportsAsyncTransfert() const = 0;
    virtual bool isAsyncTransfertPending(std::uint8_t endpoint) = 0;
    virtual bool hasAsyncTransfertPending() = 0;
    // True when nothing is pending any more, false when the time ran out.
    virtual bool waitAsyncTransfert(std::uint32_t timeout);
    // Starts the transfer and returns; the listeners hear of its end.
    virtual bool asyncBulkTransfert(const AsyncBulkTransfert& transfert) = 0;
    virtual bool abortTransfert(std::uint8_t endpoint) = 0;

    virtual void addAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener);
    virtual void removeAsynchonousTransfertCallBack(AsynchonousTransfertCallBack* listener);

    virtual std::int32_t getProductId() = 0;
    virtual std::int32_t getVendorId() = 0;
    virtual std::int32_t getRevision() = 0;
    virtual std::string getPath() = 0;
    virtual std::string getUsbDescriptorProductName() = 0;
    virtual std::string getUsbDescriptorSerialNumber() = 0;
    // The serial number text read as a hexadecimal number; all bits set and `ok` false when it is none.
    virtual std::uint32_t getSerialNumber(bool* ok = nullptr);

    void addRef();
    // Deletes the channel with its last reference.
    void release(bool* deleted = nullptr);

    // An empty serial text matches any device of this vendor and product.
    bool matchesDevice(std::int32_t vendorId, std::int32_t productId, const std::string& serialNumber);

    // For the transport: tells the listeners, then wakes who waits for the last pending transfer.
    void notifyAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count);

    // False while the device restarts itself: the bus then ignores that the channel goes.
    void setUnplugHandled(bool handled) { unplugHandled = handled; }
    bool isUnplugHandled() const { return unplugHandled; }

protected:
    ~VAK_UsbTransfert() override;

private:
    std::int32_t references = 1;
    std::atomic<bool> unplugHandled{true};
    VAK_ListenerManager<AsynchonousTransfertCallBack> listeners;
    VAK_WaitCondition transfersDone;
};
