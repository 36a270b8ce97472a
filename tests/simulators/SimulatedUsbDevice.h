#pragma once

#include "host/usb/UsbPlatform.h"

#include <atomic>
#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <vector>

// A piece of hardware to plug into SimulatedUsb. Derived classes say what it answers. Its fields may be read and
// changed at any time with `mutex` held; the atomic ones without.
class SimulatedUsbDevice
{
public:
    // One transfer as a line tester shows it.
    struct Transfer
    {
        std::uint8_t endpoint; // 0 for a vendor request
        UsbConnection::Request request;
        std::vector<std::uint8_t> data; // the bytes that went over
        std::int32_t result;
        std::uint64_t time; // currentMicroseconds
    };

    virtual ~SimulatedUsbDevice() = default;

    // What the descriptor tells.
    std::uint16_t vendorId = 0;
    std::uint16_t productId = 0;
    std::uint16_t revision = 0;
    std::string productName;
    std::string serialNumber;

    // Faults. Requests in the list are stalled, as by firmware that doesn't know them; answers to requests in the map
    // have that many bytes at most; the next transfers end with `failure`.
    std::atomic<std::int32_t> failure{UsbSuccess};
    std::atomic<bool> hangs{false}; // answers nothing but what the descriptor tells
    std::set<std::uint8_t> stalledRequests;
    std::map<std::uint8_t, std::size_t> shortAnswers;

    // A single fault: it hits the request or the written frame after so many good ones.
    enum class Fault {
        None,
        Stall,
        LostAnswer, // the device has done what it was asked for
        EmptyAnswer,
        ShortAnswer,
        Garbage,
        PulledPlug
    };
    void failOnce(int goodRequests, Fault fault);
    // Whether it was met, by a request that it can happen to.
    bool hasFailed() const { return plannedFault == Fault::None; }
    // Whether there were fewer requests than that.
    bool isFaultAhead() const;

    // Everything since the last call, in order.
    std::vector<Transfer> takeTransfers();

    // For the bus: one transfer, with what is sent or room for what is read. UsbPending when the device has no answer
    // yet.
    std::int32_t answer(std::uint8_t endpoint, const UsbConnection::Request& request, std::vector<std::uint8_t>& data);

    mutable std::recursive_mutex mutex;

protected:
    friend class SimulatedUsb;

    // Called with the mutex held. Written data is what was sent; read data has the length asked for and may be cut.
    // UsbStalled stalls, UsbPending means that the read waits for data.
    virtual std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) = 0;
    virtual std::int32_t onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data) = 0;
    virtual std::int32_t onRead(std::uint8_t endpoint, std::vector<std::uint8_t>& data) = 0;

    // Leaves the bus when the present request is answered, and comes back as this product.
    void restartAs(std::uint16_t product, int milliseconds) { restart = Restart{product, milliseconds}; }
    // Leaves the bus until somebody plugs it in. For the present transfer to return.
    std::int32_t pullPlug();

private:
    struct Restart
    {
        std::uint16_t productId;
        int milliseconds; // negative for one that doesn't come back by itself
    };

    std::int32_t serve(std::uint8_t endpoint, const UsbConnection::Request& request, std::vector<std::uint8_t>& data);
    std::int32_t serveWithFault(std::uint8_t endpoint, const UsbConnection::Request& request,
                                std::vector<std::uint8_t>& data);

    std::vector<Transfer> transfers;
    std::optional<Restart> restart;
    int goodRequestsLeft = 0;
    std::atomic<Fault> plannedFault{Fault::None};
};
