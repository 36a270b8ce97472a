#pragma once

#include "runtime/threads/VAK_Mutex.h"

#include <cstdint>

// One vendor request on a device's control pipe.
struct VAK_UsbControlRequest
{
    std::uint8_t request;
    std::uint16_t value;
    std::uint16_t index;
    void* data; // null with length 0: no data stage. A write only reads it.
    std::uint32_t length;
    std::uint32_t* transferred = nullptr; // receives the bytes moved when given
    std::uint32_t timeout = 1000;         // milliseconds
};

// What DMX timing and session ciphers need of a device that is reached over USB; the USB device base implements it.
// Its mutex is the device lock: hold it from the readiness check to the last request that belongs together.
class VAK_UsbRequests : public virtual VAK_Mutex
{
public:
    // Whether the device is open and the calling thread may transfer now (VAK_DeviceNotOpen, VAK_InvalidUsbTransfer,
    // VAK_WrongThread). The bus's notification thread is refused unless allowed.
    virtual bool checkTransferReady(bool allowListenerThread) = 0;

    virtual bool readControlTransfert(const VAK_UsbControlRequest& request) = 0;
    virtual bool writeControlTransfert(const VAK_UsbControlRequest& request) = 0;

    // Sets the device's state according to the error of a failed transfer.
    virtual void handleUsbError(std::int32_t error) = 0;
    static constexpr std::int32_t LastError = -1; // stands for the thread's last error
    void handleLastUsbError() { handleUsbError(LastError); }

    // For data longer than one piece: reads go in pieces of 64 bytes, the piece number as the request's value.
    virtual bool readControlData(std::uint8_t request, std::uint16_t index, std::uint32_t length, void* buffer) = 0;
    virtual bool writeControlData(std::uint8_t request, std::uint16_t index, const void* data, std::uint32_t length,
                                  std::uint32_t timeout) = 0;

    // Called when a new session key has been agreed with the device.
    virtual bool onKeyExchanged() = 0;
};
