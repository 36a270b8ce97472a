#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_Listener.h"
#include "runtime/VAK_ListenerManager.h"

#include <atomic>
#include <cstdint>
#include <set>
#include <string>
#include <vector>

// Acts as the keypad of an interface with a display and keys, and follows what it shows (interface id 14). The Ethernet
// models hold the session with the device and report its state here, on the session's thread.
class VAK_RemoteControlInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_RemoteControlInterfaceId;

    // Called on the session's thread; may remove itself from inside a call.
    class StateListener : public VAK_Listener
    {
    public:
        virtual ~StateListener() = default;
        virtual void textValueChanged(const std::string& name, const std::string& text) = 0;
        virtual void intValueChanged(const std::string& name, int value) = 0;
        // 0 when stopped on request, else the library error that ended the session.
        virtual void stopped(int errorCode) = 0;
    };

    VAK_RemoteControlInterface();
    // Notifies the listeners if it is destroyed while active.
    ~VAK_RemoteControlInterface() override;

    std::string getInterfaceName() const override;

    // What the device reports, and its keys; a key's place in the list is its number on the wire.
    virtual std::vector<std::string> getVariableNames() const = 0;
    virtual std::vector<std::string> getKeyNames() const = 0;
    // The kinds of event that a key knows.
    virtual std::set<int> getKeyEvents(const std::string& keyName) const = 0;

    // Models open their session first, and call these when it stands or has ended.
    virtual bool start();
    virtual void stop(int errorCode = 0);
    virtual bool isActive() const { return active; }

    // These need an active session: VAK_UsageError without one.
    virtual bool sendEvent(const std::string& keyName, std::uint8_t event, int value) = 0;
    virtual bool readFile(const std::string& fileName, std::vector<std::uint8_t>& data) = 0;
    virtual bool sendCommand(int first, int second, int third, int fourth, int fifth) = 0;

    // The next status of the device is reported in full, not only what changed.
    virtual void requestFullStatus() { fullStatusRequested = true; }

    void addStateListener(StateListener* listener) { listeners.addListener(listener); }
    void removeStateListener(StateListener* listener) { listeners.removeListener(listener); }

protected:
    void notifyTextValue(const std::string& name, const std::string& text);
    void notifyIntValue(const std::string& name, int value);
    void notifyStopped(int errorCode);

    // For the model's session thread: whether the status at hand is to be reported in full. Returns true once a
    // request.
    bool takeFullStatusRequest() { return fullStatusRequested.exchange(false); }

private:
    std::atomic<bool> active{false};
    std::atomic<bool> fullStatusRequested{false};
    VAK_ListenerManager<StateListener> listeners;
};
