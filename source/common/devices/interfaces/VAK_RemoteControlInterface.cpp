#include "devices/interfaces/VAK_RemoteControlInterface.h"

VAK_RemoteControlInterface::VAK_RemoteControlInterface() : VAK_Interface(InterfaceId) {}

VAK_RemoteControlInterface::~VAK_RemoteControlInterface()
{
    if (active.exchange(false)) notifyStopped(0);
}

std::string VAK_RemoteControlInterface::getInterfaceName() const
{
    return "Remote Control";
}

bool VAK_RemoteControlInterface::start()
{
    active = true;
    return true;
}

void VAK_RemoteControlInterface::stop(int errorCode)
{
    // Both the host and a broken session may stop it; the listeners are notified once.
    if (active.exchange(false)) notifyStopped(errorCode);
}

void VAK_RemoteControlInterface::notifyTextValue(const std::string& name, const std::string& text)
{
    listeners.notify(&StateListener::textValueChanged, name, text);
}

void VAK_RemoteControlInterface::notifyIntValue(const std::string& name, int value)
{
    listeners.notify(&StateListener::intValueChanged, name, value);
}

void VAK_RemoteControlInterface::notifyStopped(int errorCode)
{
    listeners.notify(&StateListener::stopped, errorCode);
}
