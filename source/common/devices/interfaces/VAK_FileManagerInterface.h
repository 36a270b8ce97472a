#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_WString.h"
#include "runtime/threads/VAK_Mutex.h"

#include <cstdint>
#include <istream>
#include <map>
#include <string>
#include <vector>

class VAK_Device;

// The files in a device's own storage: its stand-alone show, its configuration. Part of the device, which hands it out
// as its file store (interface id 16). A path has backslashes. What fails returns false and leaves the thread's error
// code.
class VAK_FileManagerInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_FileStoreInterfaceId; // what a device is asked for; the object carries 6
    static constexpr std::size_t kMaxPathLength = 31;

    // Hears how a transfer gets on, on the thread that runs it. What `done` and `total` count is the transport's
    // choice.
    class CallBackOnProgress : public VAK_Listener
    {
    public:
        virtual ~CallBackOnProgress() = default;
        virtual void onWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                     const VAK_WString& text) = 0;
        virtual void onReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                    const VAK_WString& text) = 0;
    };

    VAK_FileManagerInterface();

    std::string getInterfaceName() const override;

    // Writes a whole file. Size 0: not known beforehand.
    virtual bool writeFile(const std::string& path, std::istream& data, std::uint64_t size) = 0;
    // The same from memory, which is read in place.
    virtual bool writeFile(const std::string& path, const void* data, std::uint64_t size);
    virtual bool writeFile(const std::string& path, const std::vector<unsigned char>& data);
    // Leaves the vector empty when it fails.
    virtual bool readFile(const std::string& path, std::vector<unsigned char>& data) = 0;

    // The same for the files that hold the user's settings. A written one counts when the device has shown it. When an
    // erase or a write breaks off and leaves such a file missing or cut short, the next read puts back what the device
    // had before.
    bool readSettingsFile(const std::string& path, std::vector<unsigned char>& data);
    bool writeSettingsFile(const std::string& path, const std::vector<unsigned char>& data);

    // A request of the USB models; others refuse it with VAK_NotSupported.
    virtual bool vendorCommand23() = 0;
    // In bytes; 0 with VAK_NoDeviceMemory when the device reports none.
    virtual std::uint64_t getStorageSize() = 0;

    void addProgressListener(CallBackOnProgress* listener) { progressListeners.addListener(listener); }
    void removeProgressListener(CallBackOnProgress* listener) { progressListeners.removeListener(listener); }
    void notifyWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text);
    void notifyReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text);

protected:
    // Before an erase that takes a settings file along. The risk ends when readSettingsFile has found the file again.
    void setAtRisk(const std::string& path);

private:
    // A settings file as the device had it last.
    struct Copy
    {
        std::vector<unsigned char> data;
        bool isAtRisk = false;
    };
    bool readCertainFile(const std::string& path, std::vector<unsigned char>& data);
    void keepCopy(const std::string& path, const std::vector<unsigned char>& data);

    VAK_ListenerManager<CallBackOnProgress> progressListeners;
    VAK_Mutex copiesMutex; // not held while a file travels
    std::map<std::string, Copy> copies;
};
