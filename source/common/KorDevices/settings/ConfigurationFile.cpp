#include "KorDevices/settings/ConfigurationFile.h"

#include "devices/VAK_Device.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>
#include <utility>

ConfigurationFile::ConfigurationFile(VAK_Device* device, std::vector<std::uint8_t> defaults, ShortFile shortFile)
    : device(device), defaults(std::move(defaults)), shortFile(shortFile)
{
}

bool ConfigurationFile::load()
{
    if (!bytes.empty()) return false;
    auto* files = device->findInterface<VAK_FileManagerInterface>();
    bool found = files && files->readFile(VAK_Tables::kConfigurationFile, bytes);
    // With the defaults in place of a file that couldn't be read, the next edit would wipe the user's settings.
    if (files && !found && lastError() != VAK_FileNotFound && lastError() != VAK_NoDeviceMemory) return false;
    if (writeBrokeOff && bytes.size() < stored.size()) {
        bytes = stored;
        found = changed = true;
    }
    stored = bytes;
    if (found && shortFile == ShortFile::FilledWithZeros) bytes.resize(std::max(bytes.size(), defaults.size()));
    if (!found || bytes.size() < defaults.size()) bytes = defaults;
    return true;
}

void ConfigurationFile::forget()
{
    bytes.clear();
    changed = false;
    editLost = false;
}

bool ConfigurationFile::commit(bool& written)
{
    if (std::exchange(editLost, false)) {
        createError(VAK_InputOutputError);
        return false;
    }
    if (!changed) return true;
    auto* files = device->findInterface<VAK_FileManagerInterface>();
    if (!files) {
        createError(VAK_NotSupported);
        return false;
    }
    writeBrokeOff = true;
    if (!files->writeFile(VAK_Tables::kConfigurationFile, bytes)) return false;
    writeBrokeOff = false;
    stored = bytes;
    changed = false;
    written = true;
    return true;
}
