#pragma once

#include "ArtNet/ArtNetPackets.h"
#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_ListenerManager.h"

// What an Art-Net device announces about itself (interface id 2). On a node the setters send a request, and the getters
// show the change when the node has announced it. For a port that doesn't exist the getters return 0, false or
// ArtNet::NoProtocol.
class VAK_ArtNetInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_ArtNetInterfaceId;

    // Called on the thread that made the change; for a node that is the bus's receive thread.
    class ConfigurationChangedListener : public VAK_Listener
    {
    public:
        virtual ~ConfigurationChangedListener() = default;
        virtual void onConfigurationChanged(VAK_ArtNetInterface* device) = 0;
    };

    VAK_ArtNetInterface() : VAK_Interface(InterfaceId) {}

    std::string getInterfaceName() const override { return "VAK_ArtNetInterface"; }

    std::uint16_t getOemCode() { return read(&ArtNet::NodeInfo::oemCode); }
    std::string getOemName();
    std::string getEstaCode() { return read(&ArtNet::NodeInfo::estaCode); }
    std::string getShortName() { return read(&ArtNet::NodeInfo::shortName); }
    std::string getLongName() { return read(&ArtNet::NodeInfo::longName); }
    std::string getNodeReport() { return read(&ArtNet::NodeInfo::report); }
    int getArtNetGeneration() { return read(&ArtNet::NodeInfo::generation); }
    int getStyle() { return read(&ArtNet::NodeInfo::style); }
    std::string getStyleName();
    // The node's last ArtPollReply; empty for a virtual device.
    virtual ArtNet::Bytes getPollReply() { return {}; }

    std::uint8_t getNet() { return read(&ArtNet::NodeInfo::net); }
    std::uint8_t getSubNet() { return read(&ArtNet::NodeInfo::subNet); }
    std::uint16_t getPortAddressBase() { return ArtNet::portAddressBase(getNet(), getSubNet()); }
    virtual unsigned getPortCount();
    virtual std::uint8_t getInputUniverse(unsigned port) { return getInputPortAddress(port) & 0x0F; }
    virtual std::uint8_t getOutputUniverse(unsigned port) { return getOutputPortAddress(port) & 0x0F; }
    std::uint16_t getInputPortAddress(unsigned port) { return portAt(port).inputAddress; }
    std::uint16_t getOutputPortAddress(unsigned port) { return portAt(port).outputAddress; }
    int getPortProtocol(unsigned port) { return portAt(port).type & ArtNet::ProtocolMask; }
    // Whether the port puts DMX onto the network, and whether it outputs DMX that it takes from there.
    bool canInput(unsigned port) { return portAt(port).type & ArtNet::Inputs; }
    bool canOutput(unsigned port) { return portAt(port).type & ArtNet::Outputs; }

    virtual bool setShortName(const std::string& name) = 0;
    virtual bool setLongName(const std::string& name) = 0;
    virtual bool setPortAddresses(std::uint8_t net, std::uint8_t subNet, const ArtNet::Universes& inputs,
                                  const ArtNet::Universes& outputs) = 0;
    // One byte a port, the first port in the lowest.
    virtual bool setInputs(std::uint32_t inputs) = 0;
    virtual bool sendCommand(std::uint8_t command) = 0;

    // Whether DMX goes out as a broadcast on every local network, instead of to the device's address.
    virtual void setBroadcast(bool on) = 0;
    virtual bool isBroadcast() = 0;

    void addConfigurationChangedListener(ConfigurationChangedListener* listener) { listeners.addListener(listener); }
    void removeConfigurationChangedListener(ConfigurationChangedListener* listener)
    {
        listeners.removeListener(listener);
    }

protected:
    template <class Value>
    Value read(Value ArtNet::NodeInfo::*field)
    {
        VAK_MutexLocker locker(infoMutex);
        return info.*field;
    }
    // The ports that take DMX at the address.
    std::vector<unsigned> findInputPorts(std::uint16_t portAddress);
    void notifyChanged();

    // No other lock is taken and no listener is called while this one is held.
    VAK_Mutex infoMutex;
    ArtNet::NodeInfo info;

private:
    ArtNet::Port portAt(unsigned port);

    VAK_ListenerManager<ConfigurationChangedListener> listeners;
};
