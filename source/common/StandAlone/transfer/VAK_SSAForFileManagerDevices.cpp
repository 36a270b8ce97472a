/*
 * Replaces the show on a device that stores files, and keeps the user's settings across the
 * change. The public writes and eraseShow follow one pattern: take the lock, do what can fail
 * without harm, call beginChange, change the storage, and pass the result to endChange.
 * exportFiles runs twice in a write, first into a Measurement that only counts bytes and then into
 * a WriterFileManagerDevice that sends them. Both get the same paths from FolderWriter, so the
 * trial run covers the files that are sent later.
 */
#include "StandAlone/transfer/VAK_SSAForFileManagerDevices.h"

#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "devices/VAK_Device.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <array>
#include <istream>

namespace {

// A frame for every tick of a computed show.
constexpr int kSamplingFrequency = 25;
constexpr char kConfigurationFile[] = "conf.ini";

// An empty folder stands for the root: "Show1" and "conf.ini" give "Show1\conf.ini", while "" and
// "conf.ini" give "conf.ini".
std::string pathIn(const std::string& folder, const std::string& name)
{
    return folder.empty() ? name : folder + "\\" + name;
}

} // namespace

// Gets the files of an export: those of the show for its folder, then the model's own for the root of the storage.
class VAK_SSAForFileManagerDevices::FolderWriter : public VAK_Writer
{
public:
    explicit FolderWriter(std::string folder) : folder(std::move(folder)) {}

    void moveToRoot() { folder.clear(); }
    bool writeFile(const std::string& name, std::istream& data, std::uint64_t size) override
    {
        return takeFile(pathIn(folder, name), data, size);
    }

private:
    virtual bool takeFile(const std::string& path, std::istream& data, std::uint64_t size) = 0;

    std::string folder;
};

// Sends the files to the device, and adds the transport's reports to the text of the step.
class VAK_SSAForFileManagerDevices::WriterFileManagerDevice : public FolderWriter,
                                                              public VAK_FileManagerInterface::CallBackOnProgress
{
public:
    WriterFileManagerDevice(VAK_SSAForFileManagerDevices& memory, const std::string& folder)
        : FolderWriter(folder), memory(memory)
    {
        memory.VAK_FileManagerInterface::addProgressListener(this);
    }
    // The file manager was given a pointer to this writer, which lives on the stack of exportShow,
    // so it must be withdrawn before the writer goes.
    ~WriterFileManagerDevice() override { memory.VAK_FileManagerInterface::removeProgressListener(this); }

    void setProgress(std::uint32_t stepsDone, std::uint32_t stepTotal, const VAK_WString& text) override
    {
        // Kept for onWriteProgress, which has to repeat the current step.
        done = stepsDone;
        total = stepTotal;
        stepText = text;
        memory.report(done, total, text);
    }
    void onWriteProgress(VAK_Device*, std::uint32_t, std::uint32_t, const VAK_WString& text) override
    {
        // The transport's own counts are dropped, so the progress stays at the step of the export.
        // During step 3 of 10 the listeners get 3 and 10 again, with the transport's text in
        // brackets.
        memory.report(done, total, stepText + L" (" + text + L")");
    }
    void onReadProgress(VAK_Device*, std::uint32_t, std::uint32_t, const VAK_WString&) override {}

private:
    bool takeFile(const std::string& path, std::istream& data, std::uint64_t size) override
    {
        return memory.writeFile(path, data, size);
    }

    VAK_SSAForFileManagerDevices& memory;
    VAK_WString stepText;
    std::uint32_t done = 0;
    std::uint32_t total = 0;
};

// Keeps nothing of the files, but fails as soon as one can't be made or they need more room than there is.
class VAK_SSAForFileManagerDevices::Measurement : public FolderWriter
{
public:
    Measurement(const std::string& folder, std::uint64_t room) : FolderWriter(folder), room(room) {}

    // Silent, so that listeners don't see the steps of the export twice.
    void setProgress(std::uint32_t, std::uint32_t, const VAK_WString&) override {}

private:
    bool takeFile(const std::string& path, std::istream& data, std::uint64_t) override
    {
        if (path.size() > kMaxPathLength) return refuse(VAK_UsageError);
        while (!data.eof()) {
            std::array<char, 4096> piece;
            data.read(piece.data(), piece.size());
            // A last, short piece sets the fail bit together with the end bit, so failure counts
            // as an error only without the end. A file of 10000 bytes comes as 4096, 4096 and
            // 1808.
            if (data.fail() && !data.eof()) return refuse(VAK_InputOutputError);
            const auto length = std::uint64_t(data.gcount());
            // Tested before the subtraction, because the unsigned room would wrap round to a huge
            // number.
            if (length > room) return refuse(VAK_ShowTooBig);
            room -= length;
        }
        return true;
    }

    // What is left for the files still to come; it shrinks from one file to the next.
    std::uint64_t room;
};

VAK_SSAForFileManagerDevices::VAK_SSAForFileManagerDevices(VAK_Device* device)
    : VAK_Object("VAK_SSAForFileManagerDevices"), owner(device)
{
    // The base is chosen explicitly, as pointers to the two bases of this object can differ. The
    // first two ids get the stand-alone memory, the third the file manager.
    VAK_DmxSampledStandAloneInterface* memory = this;
    device->offerInterface(VAK_ComputedStandAloneInterfaceId, memory);
    device->offerInterface(VAK_FileManagerInterfaceId, memory);
    device->offerInterface(VAK_FileStoreInterfaceId, static_cast<VAK_FileManagerInterface*>(this));
}

void VAK_SSAForFileManagerDevices::report(std::uint32_t done, std::uint32_t total, const VAK_WString& text)
{
    VAK_DmxComputedStandAloneInterface::notifyWriteProgress(owner, done, total, text);
}

bool VAK_SSAForFileManagerDevices::exportFiles(VAK_SsaShow& show, FolderWriter& writer)
{
    // The total covers the show and the root files, and one counter runs through both, so progress
    // doesn't start again at the root.
    const std::uint32_t total = show.exportStepCount(this) + getRootStepCount();
    std::uint32_t counter = 0;
    if (!show.exportFiles(writer, *this, counter, total)) return false;
    writer.moveToRoot();
    return exportRootFiles(writer, counter, total);
}

bool VAK_SSAForFileManagerDevices::exportShow(VAK_SsaShow& show, const std::string& folder)
{
    WriterFileManagerDevice writer(*this, folder);
    report(0, 0, "Start to export Show");
    // Repeats the check that replaceShow has made, since exportShow can also be called by itself.
    // It neither takes the lock nor marks the show as broken.
    if (!checkShow(show) || !exportFiles(show, writer)) return false;
    report(getRootStepCount(), getRootStepCount(), "DONE");
    return true;
}

bool VAK_SSAForFileManagerDevices::writeShow(VAK_CsaShow& show, const std::string& folder, bool keepConfiguration)
{
    // Sampling happens before the lock is taken, and the scene numbers are mapped to pages by the
    // model's own index.
    VAK_SsaShow sampled(show, *createSceneIndex(), kSamplingFrequency);
    return replaceShow(sampled, folder, folder, keepConfiguration);
}

bool VAK_SSAForFileManagerDevices::writeSampledShow(VAK_SsaShow& show, const std::string& folder,
                                                    bool keepConfiguration)
{
    return replaceShow(show, defaultShowName(), folder, keepConfiguration);
}

bool VAK_SSAForFileManagerDevices::replaceShow(VAK_SsaShow& show, const std::string& showFolder,
                                               const std::string& settingsFolder, bool keepConfiguration)
{
    VAK_MutexLocker locker(owner);
    Files settings;
    // The order counts: the settings are read before checkFiles, which sets their size aside. A
    // failure up to here leaves the storage and the flag for a broken show as they were.
    if (!checkShow(show) || (keepConfiguration && !saveSettings(settingsFolder, settings)) ||
        !checkFiles(show, showFolder, settings))
        return false;
    beginChange();
    // Without keepConfiguration nothing is erased or restored, but the settings are still read at
    // the end, and a failure there leaves the show marked as broken.
    return endChange((!keepConfiguration || eraseAllBut(settings)) && exportShow(show, showFolder) &&
                     readSettings(settingsFolder, settings));
}

bool VAK_SSAForFileManagerDevices::checkFiles(VAK_SsaShow& show, const std::string& folder, const Files& settings)
{
    // Starts from the size of the whole storage, not from what is free. With 1000 bytes and
    // settings of 100 and 50, the show may take 850. A size of 0 ends the write here.
    std::uint64_t room = readMemorySize();
    if (room == 0) return false;
    for (const auto& [path, bytes] : settings) {
        if (bytes.size() > room) return refuse(VAK_ShowTooBig);
        room -= bytes.size();
    }
    Measurement measurement(folder, room);
    return exportFiles(show, measurement);
}

bool VAK_SSAForFileManagerDevices::saveSettings(const std::string& folder, Files& settings)
{
    report(0, 0, "Saving previous configuration file");
    return readSettings(folder, settings);
}

bool VAK_SSAForFileManagerDevices::readSettings(const std::string& folder, Files& settings)
{
    for (const std::string& path : {pathIn(folder, kConfigurationFile), std::string(VAK_Tables::kInfraredFile)}) {
        VAK_ByteArray bytes;
        // A file that doesn't exist is simply left out of the map, so it isn't restored later
        // either. Any other error stops the reading and keeps its code.
        if (readSettingsFile(path, bytes))
            settings[path] = bytes;
        else if (lastError() != VAK_FileNotFound)
            return false;
    }
    // Clears the VAK_FileNotFound that a missing file leaves behind, so that success doesn't look
    // like a failure to the caller.
    createError(VAK_NoError);
    return true;
}

bool VAK_SSAForFileManagerDevices::eraseAllBut(const Files& settings)
{
    // Comes before the erase, after which the settings exist only in this map until they are
    // written back.
    for (const auto& [path, bytes] : settings)
        setAtRisk(path);
    report(0, 0, "Erasing Previous Show ");
    if (!eraseStorage()) {
        logError("[VAK_SSAForFileManagerDevices::writeShow] unable to erase previous show ");
        return false;
    }
    if (!settings.empty()) report(0, 0, "Restoring previous configuration file");
    for (const auto& [path, bytes] : settings) {
        if (writeFile(path, bytes)) continue;
        // For a path without a folder, rfind returns npos, and adding 1 wraps it to 0, so the
        // whole path is logged. "Show1\conf.ini" gives "conf.ini".
        logError("[VAK_SSAForFileManagerDevices::writeShow] unable to restore previous " +
                 path.substr(path.rfind('\\') + 1) + ' ');
        return false;
    }
    return true;
}

bool VAK_SSAForFileManagerDevices::eraseShow()
{
    VAK_MutexLocker locker(owner);
    Files settings;
    // If the settings can't be read, nothing is erased.
    if (!saveSettings(defaultShowName(), settings)) return false;
    beginChange();
    return endChange(eraseAllBut(settings) && readSettings(defaultShowName(), settings));
}

bool VAK_SSAForFileManagerDevices::readShowFile(const std::string& fileName, VAK_ByteArray& bytes,
                                                const std::string& folder)
{
    return readFile(pathIn(folder, fileName), bytes);
}
