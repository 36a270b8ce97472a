#pragma once

#include "ArtNet/ArtNetPackets.h"
#include "ArtNet/VAK_ArtNetBusConfiguration.h"
#include "host/VAK_Delayer.h"
#include "host/network/VAK_UdpSocket.h"
#include "runtime/threads/VAK_Thread.h"

class VAK_BasicArtNetDevice;

// Makes the Art-Net bus known to the library. It is made if the host's software profile enables it.
void registerArtNetBus();

// Finds Art-Net nodes and lists them with the virtual devices, in the order of their addresses. It owns the socket that
// receives all Art-Net traffic, and a thread that hands every datagram to every listed device. A node stays listed
// until the next enumeration.
//
// The receive thread never takes the bus's lock, which an enumeration holds while it waits for replies. The order of
// the locks is: bus, delivery, device, lists.
class VAK_ArtNetBus : public VAK_Bus, public VAK_ArtNetBusConfiguration, private VAK_Thread, private VAK_Delayer
{
public:
    // The code with which the device-found listeners hear of a node that lies on no local network.
    static constexpr int kUnreachableNode = 10;
    static constexpr int kSocketBufferSize = 0x28000;
    // What polls ask of nodes: to reply whenever their conditions change, and to send diagnostics.
    static constexpr std::uint8_t kTalkToMe = 0x06;

    VAK_ArtNetBus();
    ~VAK_ArtNetBus() override;

    bool enumerate(VAK_KeptFirmware) override;
    unsigned getDeviceCount() override;
    VAK_Device* getDevice(unsigned index) override;
    VAK_Device* getDeviceById(const std::string& uniqueId) override;
    bool containsDevice(VAK_Device* device) override;
    // Virtual devices only leave the list, until the next enumeration.
    void removeAllDevices() override;
    int getBusType() override { return VAK_ArtNetBusType; }
    VAK_BusConfiguration* getConfiguration() override { return this; }
    void lockAllDevices() override;
    bool tryLockAllDevices() override;
    void unlockAllDevices() override;

    int setReplyWait(int milliseconds) override { return replyWait = milliseconds; }
    int getReplyWait() override { return replyWait; }
    unsigned getVirtualDeviceCount() override;
    VAK_VirtualArtNetDevice* getVirtualDevice(unsigned index) override;
    void removeVirtualDevice(unsigned index) override;

    // The first call opens the socket and starts the receive thread. Null if the socket can't be opened.
    VAK_UdpSocket* openSocket();
    // Broadcasts an ArtPoll, three times.
    bool sendPoll();
    // Fails with VAK_WrongThread on the receive thread, that is inside a listener, unless forced.
    bool checkCallerThread(bool force);

private:
    using Devices = std::vector<VAK_BasicArtNetDevice*>;

    DevicePointer makeVirtualDevice(const VAK_HostAddress& address, const VAK_HostAddress& mask) override;
    VAK_VirtualArtNetDevice* addVirtualDevice(DevicePointer device) override;
    void delay() override;
    intptr_t run() override;

    void handleDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender);
    void followMoves();
    void onPollReplyEnumerating(std::unique_ptr<VAK_BasicArtNetDevice> node);
    void onPollReplyHotPlug(std::unique_ptr<VAK_BasicArtNetDevice> node);
    // Null for a node that is listed already or one too many.
    std::unique_ptr<VAK_BasicArtNetDevice> addDeviceToCheck(const ArtNet::Bytes& reply, const VAK_HostAddress& sender);
    void reportUnreachableNode(const std::string& name, const VAK_HostAddress& address);
    void publishVirtualDevices();
    void insertDevice(VAK_BasicArtNetDevice* device);
    void insertNode(std::unique_ptr<VAK_BasicArtNetDevice> node);
    void announce(const std::string& name, const VAK_HostAddress& address);
    Devices listedDevices();
    // Closes and destroys a device that is off the lists.
    void retire(std::unique_ptr<VAK_Device> device);

    VAK_UdpSocket socket; // its own lock guards the opening
    std::atomic<bool> isSocketOpen{false};

    // Held while the devices get a datagram, so that none is destroyed under it. Not while the bus's own listeners are
    // called: they may wait for the library's lock, whose holder may be removing devices.
    VAK_Mutex deliveryMutex;
    VAK_Mutex listMutex;
    Devices listed;
    std::vector<std::unique_ptr<VAK_BasicArtNetDevice>> nodes;
    std::vector<DevicePointer> virtualDevices;
    // What each lockAllDevices has locked: nodes can arrive before the unlocking. Guarded by the bus's lock.
    std::vector<Devices> lockedDevices;

    std::atomic<bool> enumerating{false};
    std::atomic<int> replyWait{3000};
    std::atomic<std::uint32_t> ownPollCount{0};
    std::atomic<std::uint32_t> ownPollsSeen{0};
};
