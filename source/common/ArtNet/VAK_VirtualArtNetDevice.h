#pragma once

#include "ArtNet/VAK_BasicArtNetDevice.h"
#include "ArtNet/VAK_VirtualArtNetInterface.h"

// An Art-Net device that this program presents on a local network. It sends DMX to its own address, which may be the
// network's broadcast address; it takes in and merges the DMX that others on its network send to its ports; and it can
// answer polls. Made through the bus's configuration and owned by the bus.
class VAK_VirtualArtNetDevice : public VAK_BasicArtNetDevice, public VAK_VirtualArtNetInterface
{
public:
    VAK_VirtualArtNetDevice(VAK_ArtNetBus& bus, const VAK_HostAddress& address, const VAK_HostAddress& mask);

    std::string getUniqueId() override;
    void onDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender) override;

    bool setShortName(const std::string& name) override;
    bool setLongName(const std::string& name) override;
    bool setPortAddresses(std::uint8_t net, std::uint8_t subNet, const ArtNet::Universes& inputs,
                          const ArtNet::Universes& outputs) override;
    bool setInputs(std::uint32_t) override { return notSupported(); }
    bool sendCommand(std::uint8_t) override { return notSupported(); }

    void setPollReplyEnabled(bool on) override { answersPolls = on; }
    bool isPollReplyEnabled() override { return answersPolls; }
    void setOemCode(std::uint16_t code) override;
    void setEstaCode(const std::string& code) override;
    void setStyle(int style) override;
    void setArtNetGeneration(int generation) override;
    unsigned addPort(int protocol, bool inputs, std::uint16_t inputAddress, bool outputs,
                     std::uint16_t outputAddress) override;
    void removePort(unsigned port) override;
    void setAutoAddPorts(bool on) override { addsPorts = on; }
    bool isAutoAddPorts() override { return addsPorts; }
    Merger* getMerger(unsigned port) override;
    Merger* setMerger(unsigned port, Merger* merger) override;

    bool canSetAddress() override { return false; }
    Capabilities getCapabilities() override { return {}; }
    bool setConfiguration(const Configuration&) override { return notSupported(); }
    bool getConfiguration(Configuration&) override { return notSupported(); }

private:
    class VAK_VirtualArtNetDeviceDmxUniverse;

    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned port) override;
    VAK_VirtualArtNetDeviceDmxUniverse* findUniverse(unsigned port);
    template <class Value>
    void change(Value ArtNet::NodeInfo::*field, const Value& value);
    void sendPollReply(const VAK_HostAddress& poller);
    void onArtDmx(const ArtNet::DmxFrame& frame, const VAK_HostAddress& sender);

    const unsigned serialNumber;
    std::atomic<bool> answersPolls{false};
    std::atomic<bool> addsPorts{true};
};
