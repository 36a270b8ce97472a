#pragma once

#include "host/usb/UsbPlatform.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_Mutex.h"
#include "runtime/threads/VAK_Thread.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class VAK_UsbTransfert;
class VAK_WinUsbBus;

// The notification thread of a USB bus, which owns it. It delivers arrivals and removals to the bus, and finished
// transfers to the channels' listeners. The platform's events are queued here from any thread.
class VAK_WinUsbAssyncThread : public VAK_Thread, private UsbPlatform::Watcher
{
public:
    // Transfers of the bus in flight at one time.
    static constexpr std::size_t kMaximumPending = 10;

    VAK_WinUsbAssyncThread(UsbPlatform& platform, VAK_WinUsbBus& bus);
    ~VAK_WinUsbAssyncThread() override;

    bool startThread();
    // Gives pending transfers half a second to end, joins the thread and cancels the rest. On the thread itself it only
    // asks the thread to end.
    void stopThread();

    // Enters a transfer before it is started, and keeps its channel until it has ended. 0 with VAK_InternalError when
    // there are too many.
    std::uint64_t addPendingTransfert(std::shared_ptr<VAK_UsbTransfert> transfert, std::uint8_t endpoint);
    // The transfer has ended: it isn't pending any more, and the listeners will be notified.
    void finishTransfert(std::uint64_t id, std::int32_t result, std::uint32_t count);
    // No listener is notified of these.
    void removePendingTransfert(std::uint64_t id);
    void removePendingTransferts(const VAK_UsbTransfert* transfert);
    // On this endpoint, or on any.
    bool isTransfertPending(const VAK_UsbTransfert* transfert, std::optional<std::uint8_t> endpoint);
    // When the plug at this place was last pulled; 0 for never.
    std::uint64_t getRemovalTime(const std::string& path);
    // False when the time ran out.
    bool waitTransfert(const VAK_UsbTransfert* transfert, std::uint8_t endpoint, std::uint32_t timeout);

protected:
    intptr_t run() override;

private:
    struct PendingTransfert
    {
        std::uint64_t id;
        std::shared_ptr<VAK_UsbTransfert> transfert;
        std::uint8_t endpoint;
        bool ended = false; // and the listeners are still to be told
    };
    struct Event
    {
        enum Kind { Arrival, Removal, TransfertDone } kind;
        UsbDeviceInfo device;
        std::uint64_t id = 0;
        std::int32_t result = UsbSuccess;
        std::uint32_t count = 0;
        std::uint64_t time = 0; // later than that of the event before
    };

    void onUsbArrival(const UsbDeviceInfo& device) override { post({Event::Arrival, device}); }
    void onUsbRemoval(const UsbDeviceInfo& device) override { post({Event::Removal, device}); }
    void post(Event event);
    bool waitForEvent(Event& event);
    void completeTransfert(const Event& event);
    template <class Condition>
    std::vector<PendingTransfert> takePendingTransferts(Condition condition);

    UsbPlatform& platform;
    VAK_WinUsbBus& bus;

    VAK_Mutex listMutex; // guards what follows; no other lock is taken under it
    VAK_WaitCondition eventPosted;
    VAK_WaitCondition transfertEnded;
    std::deque<Event> events;
    std::deque<Event> postponed; // ends of transfers whose listeners want to be told again
    std::vector<PendingTransfert> pending;
    std::uint64_t lastId = 0;
    std::uint64_t lastEventTime = 0;
    std::map<std::string, std::uint64_t> removalTimes; // the last of each path
};
