#pragma once

#include "KorDevices/KorUsb/VAK_UsbDevice.h"
#include "devices/kor/VAK_KorBus.h"

#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

class VAK_UsbTransfert;

// Base of the USB buses: keeps the maker's devices that are plugged in, follows them as they come and go, and helps a
// device to find its hardware again after a restart. The transports list what is there and carry the bytes.
//
// Hardware that restarts leaves the bus and comes back, perhaps as its boot loader:
//
//   hardware                          device's state         who has the channel
//   plays                             Open                   the device and the list
//   is about to go (expectRestart)    Open, then Restarting  the list, which lets it go without an unplugging
//   is away                           Restarting             nobody; findUsbTransfert waits for it, if somebody does
//   is back as its boot loader        Restarting             the device that searched for it, or the list
//   is back, somebody searched for it Restarting             who searched, and gives it to the device
//   is back, nobody did               Disconnected           the device and the list; its host opens it again
//   stays in its boot loader          Disconnected           the device's next opening, which starts the firmware
//   was pulled                        Disconnected           nobody, until it is plugged in again
//
// Whoever looks for hardware may find it just before its plug is pulled. So the transport remembers when that was, and
// nobody gets a channel that was found before.
//
// A device knows its hardware by the serial number in the USB descriptor. Where that is missing or wrong, the hardware
// is opened and asked. What restarts, perhaps as its boot loader, comes back in the same socket.
//
// The bus lock is held while devices are probed and while the list changes. The list has a small lock of its own, too,
// which comes after those of the devices: a device may ask for its channel with only its own lock held.
class VAK_KorUsbBus : public VAK_KorBus
{
public:
    static constexpr std::int32_t kMakerVendorId = 0x6244;

    using ModelConstructor =
        std::function<std::unique_ptr<VAK_UsbDevice>(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)>;
    // Makes a model known; see registerUsbModels. The constructor gets a closed channel. It may open it to tell the
    // models of one product id apart, and leaves it closed; null when it cannot tell.
    static void registerModel(std::int32_t productId, ModelConstructor constructor);

    ~VAK_KorUsbBus() override;

    bool enumerate(VAK_KeptFirmware kept) override;
    unsigned getDeviceCount() override;
    VAK_Device* getDevice(unsigned index) override;
    VAK_Device* getDeviceById(const std::string& uniqueId) override;
    bool containsDevice(VAK_Device* device) override;
    void removeAllDevices() override;
    int getBusType() override { return VAK_UsbBus; }

    // Whether the bus is notified of arrivals and removals.
    virtual bool hasHotPlugNotification() = 0;
    // False with VAK_WrongThread on the bus's notification thread, which must not wait for transfers, unless allowed.
    virtual bool checkCallingThread(bool allowListenerThread) = 0;

    // For a device that restarts its hardware: the closed channel of that product as soon as it is there; null with
    // VAK_TimeOut when it doesn't come in time (milliseconds). It has this serial number or sits in this socket; any
    // will do when both are empty. While the caller keeps the channel, the bus leaves the hardware to it. Call it
    // without the device's lock: it may take minutes.
    std::shared_ptr<VAK_UsbTransfert> findUsbTransfert(std::int32_t vendorId, std::int32_t productId,
                                                       const std::string& serialNumber, int timeout,
                                                       const std::string& socket = {});
    // Gives the device this channel, or, without one, the channel of its hardware if that is plugged in. A device that
    // is open keeps the one it has. True when the device has a channel afterwards.
    bool rebindUsbTransfert(VAK_UsbDevice& device, std::shared_ptr<VAK_UsbTransfert> transfert);

    // The device object for the hardware behind a closed channel; null for a model that nobody registered.
    std::unique_ptr<VAK_UsbDevice> factoryUsbDevice(const std::shared_ptr<VAK_UsbTransfert>& transfert);

    // What the library does with a product. Listeners know the numbers as reasons.
    enum DriverType : unsigned { Driven = 0, NotDriven = 6, UnknownProduct = 8, Foreign = 11 };
    static DriverType getDriverType(std::int32_t vendorId, std::int32_t productId);

protected:
    using Transferts = std::vector<std::shared_ptr<VAK_UsbTransfert>>;

    VAK_KorUsbBus();

    // A new, closed channel for each device that is plugged in. False with the error when the host cannot tell.
    virtual bool listUsbTransferts(Transferts& found) = 0;

    // When the plug at this place was last pulled; 0 when that is unknown. The transport knows it at once, even while
    // the notice still waits for a busy bus. It takes no lock of the bus.
    virtual std::uint64_t getRemovalTime(const std::string&) { return 0; }

    // For transports with hot plug, on their notification thread.
    void onDeviceArrival(std::shared_ptr<VAK_UsbTransfert> transfert);
    // The notice may come late, when the hardware is back already: `time` tells when it went.
    void onDeviceRemoval(const std::string& path, std::uint64_t time);

private:
    struct Entry
    {
        std::unique_ptr<VAK_UsbDevice> device;
        std::string uniqueId;
        std::shared_ptr<VAK_UsbTransfert> transfert; // null while the hardware is gone
    };
    struct Wanted;
    struct Candidate;
    class Examination;
    class TransfertWaiter;

    void purgeDevices();
    void addUsbTransfert(const std::shared_ptr<VAK_UsbTransfert>& transfert);
    Candidate examine(const std::shared_ptr<VAK_UsbTransfert>& transfert);
    std::shared_ptr<VAK_UsbTransfert> searchUsbTransfert(const Wanted& wanted);
    std::string readUniqueId(const std::shared_ptr<VAK_UsbTransfert>& transfert);
    bool giveToWaiter(std::shared_ptr<VAK_UsbTransfert>& transfert);
    bool giveToWaiter(std::shared_ptr<VAK_UsbTransfert>& transfert, const std::string& serialNumber);
    bool isGone(VAK_UsbTransfert& transfert);

    // Each takes the list's lock.
    void insertDevice(std::unique_ptr<VAK_UsbDevice> device, const std::shared_ptr<VAK_UsbTransfert>& transfert);
    std::unique_ptr<VAK_UsbDevice> removeDevice(const VAK_UsbDevice* device);
    VAK_UsbDevice* findFormerDevice(const std::string& uniqueId);
    bool setListedTransfert(const VAK_UsbDevice* device, std::shared_ptr<VAK_UsbTransfert> transfert);
    bool hasOtherTransfert(const VAK_UsbDevice* device, const std::shared_ptr<VAK_UsbTransfert>& transfert);
    void handOut(const std::shared_ptr<VAK_UsbTransfert>& transfert);
    bool isListed(VAK_UsbTransfert& transfert);
    bool isTaken(VAK_UsbTransfert& transfert);
    bool isExaminedByBus(VAK_UsbTransfert& transfert);

    VAK_KeptFirmware keptFirmware;

    VAK_Mutex listMutex;        // guards what follows
    std::vector<Entry> entries; // ordered by path; changes its length only with the bus lock held
    std::list<TransfertWaiter*> waiters;
    std::vector<std::weak_ptr<VAK_UsbTransfert>> handedOut; // by findUsbTransfert
    std::shared_ptr<VAK_UsbTransfert> examined;             // by the thread that holds the bus lock
};
