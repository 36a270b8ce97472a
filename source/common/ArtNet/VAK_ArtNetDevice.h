#pragma once

#include "ArtNet/VAK_BasicArtNetDevice.h"
#include "devices/interfaces/VAK_FirmwareManagementInterface.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

// An Art-Net node that the bus has found, or four ports of a larger one. It keeps the node's last ArtPollReply, passes
// the DMX that the node sends to the universes' listeners, and sends the requests that change the node's settings.
class VAK_ArtNetDevice : public VAK_BasicArtNetDevice, public VAK_FirmwareManagementInterface
{
public:
    // Takes a whole ArtPollReply, and the mask of the local network that reaches the node.
    VAK_ArtNetDevice(VAK_ArtNetBus& bus, const ArtNet::Bytes& pollReply, const VAK_HostAddress& mask);

    static std::string uniqueIdOf(const ArtNet::NodeInfo& node);
    std::string getUniqueId() override { return uniqueId; }
    std::string getSvgPicture() override;
    void onDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender) override;
    void followMove(int replyWait) override;

    ArtNet::Bytes getPollReply() override;
    unsigned getPortCount() override { return portSwitches().count; }
    std::uint8_t getInputUniverse(unsigned port) override;
    std::uint8_t getOutputUniverse(unsigned port) override;
    bool setShortName(const std::string& name) override;
    bool setLongName(const std::string& name) override;
    bool setPortAddresses(std::uint8_t net, std::uint8_t subNet, const ArtNet::Universes& inputs,
                          const ArtNet::Universes& outputs) override;
    bool setInputs(std::uint32_t inputs) override;
    bool sendCommand(std::uint8_t command) override;
    // The time holds frames, seconds, minutes and hours, from its lowest byte up.
    bool sendTimeCode(std::uint32_t time, std::uint8_t type);

    bool isDhcp() { return read(&ArtNet::NodeInfo::dhcp); }
    // The one that the node announces, whatever setMac was given.
    bool getMacAddress(std::vector<unsigned char>& mac) override;
    bool canSetAddress() override { return true; }
    Capabilities getCapabilities() override { return {false, true, false}; }
    bool setConfiguration(const Configuration& configuration) override;
    bool getConfiguration(Configuration& configuration) override;

    // The version can be read; no firmware can be written to a node.
    std::uint16_t getFirmwareVersion() override { return read(&ArtNet::NodeInfo::firmwareVersion); }
    std::int64_t getFirmwareBuildTime() override { return 0; }
    std::uint16_t getEmbeddedFirmwareVersion(VAK_FirmwareChannel) override { return notSupported(); }
    std::int64_t getEmbeddedFirmwareBuildTime(VAK_FirmwareChannel) override { return notSupported(); }
    bool isFirmwareUpdateSupported() override { return false; }
    bool updateFirmware(VAK_FirmwareChannel) override { return notSupported(); }
    bool checkFirmware() override { return true; }
    bool sendBootloaderRequest(bool) override;
    VAK_Device* enterBootloader(bool) override;
    std::string getFirmwareChannelName(VAK_FirmwareChannel) override { return {}; }

private:
    bool isOwnReply(const ArtNet::Bytes& other, const VAK_HostAddress& sender);
    void takeReply(const ArtNet::Bytes& newReply, const VAK_HostAddress& sender);
    void keepReply(ArtNet::Bytes newReply);
    void onArtDmx(const ArtNet::DmxFrame& frame);
    ArtNet::PortSwitches portSwitches();
    // A request that changes nothing.
    ArtNet::AddressRequest currentAddressing();
    bool sendRequest(const ArtNet::Bytes& packet);

    ArtNet::Bytes reply; // guarded by infoMutex
    std::string uniqueId;

    // The last reply from another address, until the present one answers, by itself or when it is asked. Used only on
    // the bus's receive thread.
    ArtNet::Bytes replyFromElsewhere;
    bool isAsked = false;
    VAK_ElapsedTimer waiting;
};
