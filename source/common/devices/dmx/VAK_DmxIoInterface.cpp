/*
 * Keeps a device's universes by index, makes them on request and carries their modes over a time
 * without the device. saveUniverseModes has to run before releaseUniverses, which wipes the modes;
 * restoreUniverseModes sets them again. universesMutex guards the lists, while setMode runs
 * outside it on pointers from madeUniverses. These stay valid because a removed universe is moved
 * to a second list and not destroyed.
 */
#include "devices/dmx/VAK_DmxIoInterface.h"

#include "runtime/VAK_Error.h"

VAK_DmxIoInterface::VAK_DmxIoInterface() : VAK_Interface(InterfaceId) {}

VAK_DmxIoInterface::~VAK_DmxIoInterface() = default;

std::string VAK_DmxIoInterface::getInterfaceName() const
{
    return "DMX512 Input/Output";
}

VAK_DmxUniverse* VAK_DmxIoInterface::getUniverse(unsigned index)
{
    VAK_MutexLocker locker(universesMutex);
    // Growing the list moves only the owning pointers, so universes handed out before keep their
    // address.
    if (universes.size() < getUniverseCount()) universes.resize(getUniverseCount());
    if (index >= universes.size()) {
        createError(VAK_OutOfBounds);
        return nullptr;
    }
    // The mutex is still held here, so two threads that ask for the same index get the same
    // universe. When createUniverse fails, the place stays null and the next call tries again.
    if (!universes[index]) universes[index] = createUniverse(index);
    return universes[index].get();
}

bool VAK_DmxIoInterface::checkUniverses()
{
    for (unsigned i = 0; i < getUniverseCount(); ++i) {
        // Makes the universes that are still missing, up to the first one that fails the check.
        VAK_DmxUniverse* universe = getUniverse(i);
        if (!universe || universe->getKindCode() == 0) return false;
    }
    return true;
}

std::vector<VAK_DmxUniverse*> VAK_DmxIoInterface::madeUniverses()
{
    VAK_MutexLocker locker(universesMutex);
    std::vector<VAK_DmxUniverse*> made;
    for (const auto& universe : universes)
        made.push_back(universe.get());
    return made;
}

VAK_DmxUniverse* VAK_DmxIoInterface::removeUniverse(unsigned index)
{
    VAK_MutexLocker locker(universesMutex);
    // The saved modes move up with the lines: with {1, 0, 3} saved, removing index 1 leaves {1,
    // 3}. getUniverseCount has to drop as well, or getUniverse adds an empty place at the end.
    if (index < savedModes.size()) savedModes.erase(savedModes.begin() + index);
    if (index >= universes.size()) return nullptr;
    removedUniverses.push_back(std::move(universes[index]));
    universes.erase(universes.begin() + index);
    return removedUniverses.back().get();
}

void VAK_DmxIoInterface::saveUniverseModes()
{
    // madeUniverses takes the mutex itself, so it is called before the lock.
    const std::vector<VAK_DmxUniverse*> made = madeUniverses();
    VAK_MutexLocker locker(universesMutex);
    savedModes.resize(made.size(), VAK_DmxUniverse::Unassigned);
    for (size_t i = 0; i < made.size(); ++i)
        if (made[i] && made[i]->getMode() != VAK_DmxUniverse::Unassigned) savedModes[i] = made[i]->getMode();
}

void VAK_DmxIoInterface::restoreUniverseModes()
{
    const std::vector<VAK_DmxUniverse*> made = madeUniverses();
    std::vector<int> modes;
    {
        // The modes are copied so that setMode can run without the mutex.
        VAK_MutexLocker locker(universesMutex);
        modes = savedModes;
    }
    for (size_t i = 0; i < made.size() && i < modes.size(); ++i) {
        if (!made[i] || modes[i] == VAK_DmxUniverse::Unassigned) continue;
        made[i]->unassign(); // so that the hardware is told although the mode may be the same
        made[i]->setMode(modes[i]);
    }
}

void VAK_DmxIoInterface::releaseUniverses()
{
    for (VAK_DmxUniverse* universe : madeUniverses())
        if (universe) universe->unassign();
}

void VAK_DmxIoInterface::addConfigurationChangeListener(VAK_DmxIoConfigurationChangeListener* listener)
{
    configurationListeners.addListener(listener);
}

void VAK_DmxIoInterface::removeConfigurationChangeListener(VAK_DmxIoConfigurationChangeListener* listener)
{
    configurationListeners.removeListener(listener);
}

void VAK_DmxIoInterface::notifyConfigurationChanged(VAK_Device* device)
{
    configurationListeners.notify(&VAK_DmxIoConfigurationChangeListener::onConfigurationChanged, device);
}
