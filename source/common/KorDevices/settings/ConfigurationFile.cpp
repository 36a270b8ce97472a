/*
 * Keeps a copy of the device's configuration file in memory between edits and commits. load()
 * fills the bytes from the device or from the defaults, setChanged() and setEditLost() raise flags
 * in the device's pending changes, and commit() acts on those flags. The bytes alone tell whether
 * the file is loaded.
 */
#include "KorDevices/settings/ConfigurationFile.h"

#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "devices/kor/VAK_KorDevice.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>
#include <utility>

ConfigurationFile::ConfigurationFile(VAK_KorDevice* device, std::vector<std::uint8_t> defaults, ShortFile shortFile)
    : device(device), defaults(std::move(defaults)), shortFile(shortFile)
{
}

bool ConfigurationFile::load()
{
    // False also means that the copy was there already, so isLoaded() is what tells a failure
    // apart.
    if (!bytes.empty()) return false;
    auto* files = device->findInterface<VAK_FileManagerInterface>();
    const bool found = files && files->readSettingsFile(VAK_Tables::kConfigurationFile, bytes);
    // With the defaults in place of a file that couldn't be read, the next edit would wipe the user's settings.
    if (files && !found && lastError() != VAK_FileNotFound && lastError() != VAK_NoDeviceMemory) return false;
    // With 100 default bytes and a file of 60, 40 zeros are appended and the user's 60 bytes
    // survive the size check below. Otherwise the defaults would replace the whole short file.
    if (found && shortFile == ShortFile::FilledWithZeros) bytes.resize(std::max(bytes.size(), defaults.size()));
    if (!found || bytes.size() < defaults.size()) bytes = defaults;
    return true;
}

void ConfigurationFile::setChanged()
{
    device->getPendingChanges().configurationFile = true;
}

void ConfigurationFile::setEditLost()
{
    device->getPendingChanges().editLost = true;
}

void ConfigurationFile::forget()
{
    bytes.clear();
    device->getPendingChanges().configurationFile = false;
    device->getPendingChanges().editLost = false;
}

bool ConfigurationFile::commit(bool& written)
{
    PendingChanges& pending = device->getPendingChanges();
    // Checked before the changed flag, so a lost edit fails the commit even when nothing waits to
    // be written. The exchange clears it, so the failure is reported once.
    if (std::exchange(pending.editLost, false)) {
        createError(VAK_InputOutputError);
        return false;
    }
    if (!pending.configurationFile) return true;
    auto* files = device->findInterface<VAK_FileManagerInterface>();
    if (!files) {
        createError(VAK_NotSupported);
        return false;
    }
    // A failed write leaves the changed flag set, and the next commit tries again.
    if (!files->writeSettingsFile(VAK_Tables::kConfigurationFile, bytes)) return false;
    pending.configurationFile = false;
    written = true;
    return true;
}
