#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "StandAlone/transfer/VAK_CsaSpecification.h"
#include "devices/interfaces/VAK_Interface.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_WString.h"

#include <atomic>
#include <iosfwd>

class VAK_CsaShow;
class VAK_Device;

// The memory from which a device plays a show without a computer (interface 5), and its limits. A part of the device,
// whose lock it shares. Operations run on the caller's thread and can take minutes; what fails returns false and leaves
// the thread's error code.
class VAK_DmxComputedStandAloneInterface : public VAK_Interface,
                                           public virtual VAK_CsaSpecification,
                                           public virtual VAK_Object,
                                           public virtual VAK_Mutex
{
public:
    static constexpr int InterfaceId = VAK_ComputedStandAloneInterfaceId;

    // Hears how a transfer gets on, on the thread that runs it and with the device's lock held.
    class CallBackOnProgress : public VAK_Listener
    {
    public:
        virtual ~CallBackOnProgress() = default;
        virtual void onWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                     const VAK_WString& text) = 0;
        virtual void onReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total,
                                    const VAK_WString& text) = 0;
    };

    // On devices that keep files, the folder of the show.
    static std::string defaultShowName() { return "Show1"; }

    std::string getInterfaceName() const override;

    // In bytes, as the device reports it; 0 when it doesn't.
    virtual std::uint64_t readMemorySize() = 0;
    std::uint64_t getMemorySize() { return readMemorySize(); }

    // Whether the show is within the limits, and has the scenes 1 to n, each with a step.
    virtual bool checkShow(const VAK_CsaShow& show);
    // Checks first all that can be known: a show that is refused leaves the memory as it is.
    virtual bool writeShow(VAK_CsaShow& show, const std::string& showName, bool keepConfiguration) = 0;
    virtual bool writeShow(const VAK_ByteArray& image) = 0;
    // With one more file beside the show. The show has no entry of that name afterwards.
    bool writeShowWithEntry(VAK_CsaShow& show, const std::string& entryName, const VAK_ByteArray& bytes,
                            const std::string& showName);
    bool writeShowWithEntry(VAK_CsaShow& show, const std::string& entryName, std::istream& data,
                            const std::string& showName);

    virtual bool readShowFile(const std::string& fileName, VAK_ByteArray& bytes, const std::string& showName) = 0;
    virtual bool readShow(VAK_CsaShow& show) = 0;
    virtual bool readShow(VAK_ByteArray& image) = 0;
    virtual bool eraseShow() = 0;
    // A write or an erase has broken off: the old show is gone, and the memory holds no whole one.
    bool isShowBroken() const { return showBroken; }

    // Between these two the device plays its memory and ignores the computer.
    virtual bool startTest() = 0;
    virtual bool stopTest() = 0;

    void addProgressListener(CallBackOnProgress* listener) { progressListeners.addListener(listener); }
    void removeProgressListener(CallBackOnProgress* listener) { progressListeners.removeListener(listener); }
    void notifyWriteProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text);
    void notifyReadProgress(VAK_Device* device, std::uint32_t done, std::uint32_t total, const VAK_WString& text);

protected:
    VAK_DmxComputedStandAloneInterface();

    // Records the error and returns false.
    static bool refuse(int error);
    // Just before the first byte of the memory changes, and after the last one with the result, which it passes on.
    void beginChange() { showBroken = true; }
    bool endChange(bool succeeded);

private:
    bool writeAndRemoveEntry(VAK_CsaShow& show, const std::string& entryName, const std::string& showName);

    VAK_ListenerManager<CallBackOnProgress> progressListeners;
    std::atomic<bool> showBroken{false};
};
