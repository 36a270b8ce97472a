/*
 * Builds whole-file reads and writes on the device's own readFile and stream writeFile, and guards
 * them against transfers that are cut short. For settings files it also keeps the last good
 * contents by path, with a flag that is set before a write and cleared once the stored file has
 * been read back. A later readSettingsFile uses this copy to repair a file that was left shorter.
 */
#include "devices/interfaces/VAK_FileManagerInterface.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_StreamBuffer.h"

#include <utility>

VAK_FileManagerInterface::VAK_FileManagerInterface() : VAK_Interface(VAK_FileManagerInterfaceId) {}

std::string VAK_FileManagerInterface::getInterfaceName() const
{
    return "File manager";
}

bool VAK_FileManagerInterface::writeFile(const std::string& path, const void* data, std::uint64_t size)
{
    VAK_StreamBuffer buffer(data, size);
    std::istream stream(&buffer);
    return writeFile(path, stream, size);
}

bool VAK_FileManagerInterface::writeFile(const std::string& path, const std::vector<unsigned char>& data)
{
    return writeFile(path, data.data(), data.size());
}

// Over USB, a file that came incomplete looks like a shorter one. Where the second read differs or fails, a third one
// counts.
bool VAK_FileManagerInterface::readCertainFile(const std::string& path, std::vector<unsigned char>& data)
{
    std::vector<unsigned char> again;
    if (!readFile(path, data)) return false;
    if ((readFile(path, again) && again == data) || readFile(path, data)) return true;
    data.clear();
    return false;
}

bool VAK_FileManagerInterface::readSettingsFile(const std::string& path, std::vector<unsigned char>& data)
{
    const bool isFound = readCertainFile(path, data);
    // A missing file isn't the end yet: a write that broke off may have lost it, and the copy can
    // bring it back.
    if (!isFound && lastError() != VAK_FileNotFound) return false;
    Copy copy;
    {
        // Held only while copying, since writeSettingsFile and keepCopy below take the same mutex.
        VAK_MutexLocker locker(copiesMutex);
        copy = copies[path];
    }
    // With a copy of 900 bytes at risk and 512 read, the 900 go back to the device and to the
    // caller. From 900 bytes on, what was read is accepted and becomes the new copy.
    if (copy.isAtRisk && data.size() < copy.data.size()) {
        data.clear();
        if (!writeSettingsFile(path, copy.data)) return false;
        data = std::move(copy.data);
        return true;
    }
    keepCopy(path, data);
    return isFound;
}

bool VAK_FileManagerInterface::writeSettingsFile(const std::string& path, const std::vector<unsigned char>& data)
{
    // Has to come before the write: if that fails, the flag stays with the previous contents,
    // which readSettingsFile can put back. Before a first write no contents are kept, so there is
    // nothing to restore.
    setAtRisk(path);
    std::vector<unsigned char> stored;
    if (!writeFile(path, data) || !readCertainFile(path, stored)) return false;
    if (stored.size() < data.size()) {
        createError(VAK_CommunicationError);
        return false;
    }
    keepCopy(path, data);
    return true;
}

void VAK_FileManagerInterface::setAtRisk(const std::string& path)
{
    VAK_MutexLocker locker(copiesMutex);
    copies[path].isAtRisk = true;
}

void VAK_FileManagerInterface::keepCopy(const std::string& path, const std::vector<unsigned char>& data)
{
    VAK_MutexLocker locker(copiesMutex);
    // Replaces contents and flag together, so the flag isn't cleared while old contents remain.
    copies[path] = {data, false};
}

void VAK_FileManagerInterface::notifyWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                                   const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onWriteProgress, device, done, total, text);
}

void VAK_FileManagerInterface::notifyReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                                  const VAK_WString& text)
{
    progressListeners.notify(&CallBackOnProgress::onReadProgress, device, done, total, text);
}
