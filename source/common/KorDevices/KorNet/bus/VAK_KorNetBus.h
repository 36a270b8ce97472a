#pragma once

#include "KorDevices/KorNet/bus/KorNetPort.h"
#include "KorDevices/KorNet/bus/KorNetRecordQueue.h"
#include "KorDevices/KorNet/session/KorNetLinkServer.h"
#include "devices/kor/VAK_KorBus.h"

#include <atomic>
#include <memory>
#include <vector>

class VAK_KorNetDevice;

// The Ethernet bus has nothing that a host could set.
class VAK_KorNetBusConfiguration : public VAK_BusConfiguration
{
};

// Finds the maker's interfaces on the local networks, keeps them in the order of their addresses, and follows them as
// they appear, move and fall silent. The library owns it.
//
// It has three threads. The receive thread hands answers and DMX input to the devices and never waits for one. The
// answer thread does what may take time or needs the bus lock: it polls for new interfaces, offers them and those that
// are gone to the hot-plug listeners, and reopens those that have moved. The alive thread only sends keep-alives, so
// that nothing that comes in can delay them.
//
// Locks come in this order: bus, search, device, then the small ones (the list, a device's answer). The bus lock is
// held while the list changes its length. The threads work on shared pointers, without a lock of the bus.
class VAK_KorNetBus : public VAK_KorBus, public VAK_KorNetBusConfiguration
{
public:
    // What the device-found listeners hear of an interface on a network that no adapter is in.
    static constexpr unsigned kUnreachableReason = 10;

    // The one bus of the process. When there is none, the library makes it.
    static VAK_KorNetBus* instance();

    VAK_KorNetBus();
    ~VAK_KorNetBus() override;

    // Takes two to seven seconds, depending on how long the first answer took.
    bool enumerate(VAK_KeptFirmware kept) override;
    // Whether an interface of this serial number answers within seven seconds (else VAK_TimeOut), and after how long.
    bool findDevice(std::uint32_t serialNumber, std::uint64_t* microseconds = nullptr);

    unsigned getDeviceCount() override;
    VAK_Device* getDevice(unsigned index) override;
    VAK_Device* getDeviceById(const std::string& uniqueId) override;
    bool containsDevice(VAK_Device* device) override;
    void removeAllDevices() override;
    void deleteDestroyedDevices() override;
    int getBusType() override { return VAK_EthernetBus; }
    VAK_BusConfiguration* getConfiguration() override { return this; }

    // For the devices.
    KorNetPort& getPort() { return port; }
    KorNetLinkServer& getLinkServer() { return linkServer; }
    // False with VAK_WrongThread on the receive thread, which must not wait for a command, unless forced.
    bool checkCallerThread(bool force);
    bool isShuttingDown() const { return shuttingDown; }

private:
    using DevicePointer = std::shared_ptr<VAK_KorNetDevice>;
    class AnswerThread;
    class KorNetAlive;
    class Search;

    struct Entry
    {
        KorNetRecord record; // the last one
        DevicePointer device;
    };

    // Ends the threads and closes the port.
    void shutdown();

    void onDatagram(const KorNet::Bytes& datagram, const VAK_HostAddress& sender);
    // False when the interface is not listed.
    bool refreshDevice(const KorNetRecord& record);

    void purgeDevices();
    void checkAnswer(const KorNetRecord& record, std::vector<VAK_HostAddress>& checked);
    void offerDevice(const KorNetRecord& record);
    void offerRemovals();
    void offerRemoval(const DevicePointer& device);
    DevicePointer factoryNetDevice(const KorNetRecord& record);
    void reportUnreachable(const KorNetRecord& record);

    // Each takes the list's lock.
    std::vector<DevicePointer> getDevices();
    DevicePointer getDeviceBySender(const VAK_HostAddress& sender);
    // Neither listed nor one too many.
    bool isNew(const KorNet::Answer& answer);
    void addLostDevice(const DevicePointer& device);
    void insertDevice(const KorNetRecord& record, DevicePointer device);
    void removeDevice(const DevicePointer& device);

    // Guarded by the bus lock.
    VAK_KeptFirmware keptFirmware;
    std::vector<KorNet::Answer> refusedAnswers;
    std::vector<DevicePointer> removedDevices;

    VAK_Mutex listMutex;
    std::vector<Entry> entries;
    std::vector<DevicePointer> lostDevices; // whose removal the answer thread offers

    VAK_Mutex searchMutex; // one search at a time
    std::atomic<bool> collecting{false};
    KorNetRecordQueue pendingRecords; // for the search, while one is collecting
    KorNetRecordQueue newRecords;     // for the answer thread

    std::atomic<bool> shuttingDown{false};
    KorNetPort port;
    KorNetLinkServer linkServer;
    const std::unique_ptr<AnswerThread> answerThread;
    const std::unique_ptr<KorNetAlive> aliveThread;
};
