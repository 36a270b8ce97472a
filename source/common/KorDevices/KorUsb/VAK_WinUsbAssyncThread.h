#pragma once

#include "host/UsbPlatform.h"
#include "runtime/VAK_Mutex.h"
#include "runtime/VAK_Thread.h"
#include "runtime/VAK_WaitCondition.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <memory>

class VAK_UsbTransfert;
class VAK_WinUsbBus;

// The notification thread of a USB bus: on it the bus hears of devices that come and go, and the channels' listeners of
// finished transfers. Events queue here, whatever thread the platform brings them on.
class VAK_WinUsbAssyncThread : public VAK_Thread, private UsbPlatform::Watcher
{
public:
    explicit VAK_WinUsbAssyncThread(VAK_WinUsbBus& bus);
    ~VAK_WinUsbAssyncThread() override;

    bool startThread();
    // Gives pending transfers half a second to end, ends the rest and joins. On the thread itself it only asks.
    void stopThread();

    // At most this many transfers of the bus are in flight.
    static constexpr std::size_t kMaximumPending = 10;
    // Enters a transfer before it is started, and keeps its channel until it has ended. 0 with error 54 when there are
    // too many.
    std::uint64_t addPendingTransfert(std::shared_ptr<VAK_UsbTransfert> transfert, std::uint8_t endpoint);
    // For the platform, on any thread: the transfer has ended.
    void finishTransfert(std::uint64_t id, std::int32_t systemError, std::uint32_t count);
    // Nobody hears of these any more.
    void removePendingTransfert(std::uint64_t id);
    void removePendingTransferts(const VAK_UsbTransfert* transfert);
    bool isTransfertPending(const VAK_UsbTransfert* transfert, std::uint8_t endpoint);

protected:
    intptr_t run() override;

private:
    struct PendingTransfert
    {
        std::uint64_t id;
        std::shared_ptr<VAK_UsbTransfert> transfert;
        std::uint8_t endpoint;
    };

    void onUsbArrival(const UsbDeviceInfo& device) override;
    void onUsbRemoval(const UsbDeviceInfo& device) override;
    void post(std::function<void()> event);
    void completeTransfert(std::uint64_t id, std::int32_t systemError, std::uint32_t count);

    VAK_WinUsbBus& bus;

    VAK_Mutex listMutex; // guards what follows
    VAK_WaitCondition eventPosted;
    std::deque<std::function<void()>> events;
    std::list<PendingTransfert> pending;
    std::uint64_t lastId = 0;
};
