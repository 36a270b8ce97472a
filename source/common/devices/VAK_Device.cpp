#include "devices/VAK_Device.h"

#include "devices/dmx/VAK_DmxIoInterface.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

VAK_Device::VAK_Device() : VAK_Object("VAK_Device") {}

VAK_Device::~VAK_Device()
{
    if (state != Destroyed)
        stateListeners.notify(&DeviceStateChangeListener::onDeviceStateChanged, this, getState(), int(Destroyed));
}

bool VAK_Device::open(bool full)
{
    VAK_MutexLocker locker(*this);
    switch (getState()) {
    case Closed:
    case NotInitialised:
    case NeedsUpgrade:
    case NeedsDowngrade:
    case Error:
    case Disconnected:
    case Restarting:
        break;
    case Open:
    case OpenPartial:
        if (full == isOpen()) {
            createError(VAK_DeviceAlreadyOpen);
            return true;
        }
        break;
    case Destroyed:
        createError(VAK_DeviceDisconnected);
        return false;
    case Busy:
        createError(VAK_DeviceUsedByOtherProgram);
        return false;
    default:
        logError("[VAK_Device::open]unmanaged new state:" + std::to_string(getState()));
        createError(VAK_UnknownError);
        return false;
    }
    if (!isCommunicationOpen()) {
        if (!connect(full)) return false;
        setState(NotInitialised);
    }
    if (!initialize(full)) return false;
    const int opened = full ? Open : OpenPartial;
    setState(opened);
    return state == opened; // it may fail while its universes take up their modes
}

void VAK_Device::close(int newState)
{
    VAK_MutexLocker locker(*this);
    saveUniverseModes();
    if (auto* dmx = findInterface<VAK_DmxIoInterface>()) dmx->releaseUniverses();
    setState(newState);
}

bool VAK_Device::restart(bool, bool)
{
    createError(VAK_NotSupported);
    return false;
}

bool VAK_Device::isCommunicationOpen()
{
    switch (getState()) {
    case NotInitialised:
    case NeedsUpgrade:
    case NeedsDowngrade:
    case Open:
    case OpenPartial:
        return true;
    default:
        return false;
    }
}

void VAK_Device::setState(int newState)
{
    VAK_MutexLocker locker(*this);
    const int oldState = state;
    if (oldState == Destroyed || oldState == newState) return;
    if (oldState == Open) saveUniverseModes();
    state = newState;
    onStateChanged(oldState, newState);
    stateListeners.notify(&DeviceStateChangeListener::onDeviceStateChanged, this, oldState, newState);

    // A device that comes back sends again what it sent before, without its host's doing.
    if (isOpen())
        if (auto* dmx = findInterface<VAK_DmxIoInterface>()) dmx->restoreUniverseModes();
}

void VAK_Device::saveUniverseModes()
{
    if (auto* dmx = findInterface<VAK_DmxIoInterface>()) dmx->saveUniverseModes();
}

std::string VAK_Device::getStateName(int state)
{
    switch (state) {
    case Closed:
        return "Closed";
    case NotInitialised:
        return "Open not initialised";
    case NeedsUpgrade:
        return "Comunication open, need Firmware upgrade";
    case NeedsDowngrade:
        return "Comunication open, need Firmware downgrade";
    case Open:
        return "Open";
    case OpenPartial:
        return "Open parital";
    case Error:
        return "Error";
    case Disconnected:
        return "Error Disconnected";
    case Restarting:
        return "Restaring";
    case Destroyed:
        return "Device Destoyed";
    case Busy:
        return "Busy by another app";
    default:
        return {};
    }
}

void VAK_Device::offerInterface(int id, VAK_Interface* interface, Availability availability)
{
    if (interface)
        offers[id] = {interface, availability};
    else
        offers.erase(id);
}

bool VAK_Device::hasInterface(int id)
{
    const auto offer = offers.find(id);
    if (offer == offers.end()) return false;
    switch (offer->second.availability) {
    case Availability::Always:
        return true;
    case Availability::WhileCommunicating:
        return isCommunicationOpen();
    case Availability::WhileOpen:
        return isOpen();
    }
    return false;
}

VAK_Interface* VAK_Device::getInterface(int id)
{
    const auto offer = offers.find(id);
    return offer != offers.end() ? offer->second.interface : nullptr;
}

std::string VAK_Device::getProductTypeName()
{
    return VAK_Tables::productTypeName(getProductType());
}

std::string VAK_Device::getSvgPicture()
{
    createError(VAK_NotSupported);
    return {};
}

void VAK_Device::addStateChangeListener(DeviceStateChangeListener* listener)
{
    if (listener) stateListeners.addListener(listener);
}

void VAK_Device::removeStateChangeListener(DeviceStateChangeListener* listener)
{
    stateListeners.removeListener(listener);
}

void VAK_Device::setReopenBlocked()
{
    VAK_MutexLocker locker(*this);
    reopenBlocked = true;
}

void VAK_Device::clearReopenBlocked()
{
    VAK_MutexLocker locker(*this);
    reopenBlocked = false;
}
