#pragma once

#include "ArtNet/VAK_ArtNetInterface.h"
#include "ArtNet/VAK_DmxMerger.h"

// The settings of an Art-Net device that this program presents on the network (interface id 18). A change of what it
// announces goes to the configuration-changed listeners.
class VAK_VirtualArtNetInterface : public virtual VAK_ArtNetInterface
{
public:
    static constexpr int InterfaceId = VAK_VirtualArtNetInterfaceId;
    using Merger = VAK_DmxMerger<VAK_HostAddress>;

    // Called on the bus's receive thread when DMX for an unknown port address has added a port.
    class NewPortListener : public VAK_Listener
    {
    public:
        virtual ~NewPortListener() = default;
        virtual void onNewPort(VAK_Device* device, unsigned port, std::uint16_t portAddress) = 0;
    };

    virtual void setPollReplyEnabled(bool on) = 0;
    virtual bool isPollReplyEnabled() = 0;
    virtual void setOemCode(std::uint16_t code) = 0;
    // Two characters.
    virtual void setEstaCode(const std::string& code) = 0;
    virtual void setStyle(int style) = 0;
    virtual void setArtNetGeneration(int generation) = 0;

    // Returns the index of the new port.
    virtual unsigned addPort(int protocol, bool inputs, std::uint16_t inputAddress, bool outputs,
                             std::uint16_t outputAddress) = 0;
    // The ports after it move down by one. Does nothing for a port that doesn't exist.
    virtual void removePort(unsigned port) = 0;
    virtual void setAutoAddPorts(bool on) = 0;
    virtual bool isAutoAddPorts() = 0;

    // Both return the port's merger, or null if it has no universe. The caller goes on owning a merger that it sets;
    // without one, frames are passed on as they come.
    virtual Merger* getMerger(unsigned port) = 0;
    virtual Merger* setMerger(unsigned port, Merger* merger) = 0;

    void addNewPortListener(NewPortListener* listener) { newPortListeners.addListener(listener); }
    void removeNewPortListener(NewPortListener* listener) { newPortListeners.removeListener(listener); }

protected:
    VAK_ListenerManager<NewPortListener> newPortListeners;
};
