#pragma once

#include "ArtNet/VAK_ArtNetInterface.h"
#include "devices/VAK_Device.h"
#include "devices/dmx/VAK_DmxIoInterface.h"
#include "devices/interfaces/VAK_EthernetInterface.h"
#include "host/network/VAK_UdpSocket.h"

class VAK_ArtNetBus;

// What Art-Net nodes and virtual devices share: an address, and universes that send ArtDmx. Owned by the bus.
// Opening needs no exchange with anybody.
class VAK_BasicArtNetDevice : public VAK_Device,
                              public VAK_EthernetInterface,
                              public VAK_DmxIoInterface,
                              public virtual VAK_ArtNetInterface
{
public:
    int getProductType() override;
    int getBusType() override;
    VAK_WString getDeviceName() override { return getShortName(); }

    VAK_HostAddress getIpAddress() override { return read(&ArtNet::NodeInfo::address); }
    VAK_HostAddress getNetworkMask() override { return mask; }
    bool getMacAddress(std::vector<unsigned char>& mac) override;
    bool hasMac() override { return true; }
    bool setMac(const std::vector<unsigned char>& mac) override;
    bool locateOnNetwork(std::uint64_t*) override { return notSupported(); }

    unsigned getUniverseCount() override { return getPortCount(); }
    bool isDmxReady() override { return true; }
    bool applyDmxTimings() override { return notSupported(); }

    void setBroadcast(bool on) override { broadcast = on; }
    bool isBroadcast() override { return broadcast; }

    // Fails with VAK_DeviceNotOpen, or with VAK_WrongThread on the bus's receive thread unless forced.
    bool canCommunicate(bool force = false);
    // Asks this device alone to announce itself.
    bool sendPoll(std::uint8_t talkToMe);
    // Gets every datagram that the bus receives, on its receive thread.
    virtual void onDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender) = 0;
    // Called at short intervals on that thread. Follows the node to a new address once the old one hasn't answered for
    // this many milliseconds.
    virtual void followMove(int /*replyWait*/) {}

protected:
    // One port of the device. It sends in every mode.
    class VAK_ArtNetDeviceDmxUniverse : public VAK_DmxUniverse
    {
    public:
        VAK_ArtNetDeviceDmxUniverse(VAK_BasicArtNetDevice& device, unsigned index);

        bool sendDmx(const VAK_DmxSecurisedBuffer& frame) override;
        unsigned getSize() override { return ArtNet::kSlots; }
        bool setMode(int newMode) override;
        int getKindCode() override { return -1; }

    protected:
        VAK_BasicArtNetDevice& device;
        std::atomic<unsigned> index; // of its port, which changes when an earlier one is removed

    private:
        std::uint8_t sequence = 0;
    };

    VAK_BasicArtNetDevice(VAK_ArtNetBus& bus, const VAK_HostAddress& mask);

    std::unique_ptr<VAK_DmxUniverse> createUniverse(unsigned port) final;
    virtual std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned port);

    bool sendTo(const ArtNet::Bytes& packet, const VAK_HostAddress& address);
    // The same, or a broadcast if the device is set to broadcast.
    bool sendRaw(const ArtNet::Bytes& packet, const VAK_HostAddress& address);
    static bool notSupported();

private:
    // With the device lock held.
    bool sendFrame(const ArtNet::Bytes& packet);

    VAK_ArtNetBus& bus;
    // The system keeps the datagrams for an absent node in the sender's buffer for seconds. A buffer has room for
    // those of one node: in a shared socket, two absent nodes would stop the frames of all others.
    VAK_UdpSocket dmxSocket;
    const VAK_HostAddress mask;
    std::atomic<bool> broadcast{false};
};
