#include "StandAlone/transfer/VAK_SSAForFileManagerDevices.h"

#include "StandAlone/sampled/ShowParameterImage.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "devices/VAK_Device.h"
#include "runtime/VAK_Error.h"

namespace {

// A frame for every tick of a computed show.
constexpr int kSamplingFrequency = 25;

std::string pathIn(const std::string& folder, const std::string& name)
{
    return folder.empty() ? name : folder + "\\" + name;
}

} // namespace

// Sends the files of one export to the device, and adds the transport's reports to the text of the step.
class VAK_SSAForFileManagerDevices::WriterFileManagerDevice : public VAK_Writer,
                                                              public VAK_FileManagerInterface::CallBackOnProgress
{
public:
    WriterFileManagerDevice(VAK_SSAForFileManagerDevices& memory, std::string folder)
        : memory(memory), folder(std::move(folder))
    {
        memory.VAK_FileManagerInterface::addProgressListener(this);
    }
    ~WriterFileManagerDevice() override { memory.VAK_FileManagerInterface::removeProgressListener(this); }

    void moveToRoot() { folder.clear(); }

    void setProgress(std::uint32_t stepsDone, std::uint32_t stepTotal, const VAK_WString& text) override
    {
        done = stepsDone;
        total = stepTotal;
        stepText = text;
        memory.report(done, total, text);
    }
    bool writeFile(const std::string& name, std::istream& data, std::uint64_t size) override
    {
        return memory.writeFile(pathIn(folder, name), data, size);
    }
    void onWriteProgress(VAK_Device*, std::uint32_t, std::uint32_t, const VAK_WString& text) override
    {
        memory.report(done, total, stepText + L" (" + text + L")");
    }
    void onReadProgress(VAK_Device*, std::uint32_t, std::uint32_t, const VAK_WString&) override {}

private:
    VAK_SSAForFileManagerDevices& memory;
    std::string folder;
    VAK_WString stepText;
    std::uint32_t done = 0;
    std::uint32_t total = 0;
};

VAK_SSAForFileManagerDevices::VAK_SSAForFileManagerDevices(VAK_Device* device)
    : VAK_Object("VAK_SSAForFileManagerDevices"), owner(device)
{
    VAK_DmxSampledStandAloneInterface* memory = this;
    device->offerInterface(VAK_ComputedStandAloneInterfaceId, memory);
    device->offerInterface(VAK_FileManagerInterfaceId, memory);
    device->offerInterface(VAK_FileStoreInterfaceId, static_cast<VAK_FileManagerInterface*>(this));
}

void VAK_SSAForFileManagerDevices::report(std::uint32_t done, std::uint32_t total, const VAK_WString& text)
{
    VAK_DmxComputedStandAloneInterface::notifyWriteProgress(owner, done, total, text);
}

bool VAK_SSAForFileManagerDevices::exportShow(VAK_SsaShow& show, const std::string& folder)
{
    WriterFileManagerDevice writer(*this, folder);
    report(0, 0, "Start to export Show");
    if (!checkShow(show)) return false;

    const std::uint32_t rootSteps = getRootStepCount();
    const std::uint32_t total = show.exportStepCount(this) + rootSteps;
    std::uint32_t counter = 0;
    if (!show.exportFiles(writer, *this, counter, total)) return false;
    writer.moveToRoot();
    if (!exportRootFiles(writer, counter, total)) return false;
    report(rootSteps, rootSteps, "DONE");
    return true;
}

bool VAK_SSAForFileManagerDevices::writeShow(VAK_CsaShow& show, const std::string& folder, bool keepConfiguration)
{
    VAK_SsaShow sampled(show, *createSceneIndex(), kSamplingFrequency);
    return replaceShow(sampled, folder, folder, keepConfiguration);
}

bool VAK_SSAForFileManagerDevices::writeSampledShow(VAK_SsaShow& show, const std::string& folder,
                                                    bool keepConfiguration)
{
    return replaceShow(show, defaultShowName(), folder, keepConfiguration);
}

bool VAK_SSAForFileManagerDevices::replaceShow(VAK_SsaShow& show, const std::string& showFolder,
                                               const std::string& configurationFolder, bool keepConfiguration)
{
    VAK_MutexLocker locker(owner);
    // Before anything is erased, so that a show that doesn't fit leaves the old one playing. The parameter file,
    // which is written last, has limits of its own.
    VAK_ByteArray parameters;
    if (!checkShow(show) || !ShowParameterImage::exportToByteArray(show, getFileSetVersion(), parameters)) return false;
    if (keepConfiguration && !eraseAllButConfiguration(configurationFolder)) return false;
    return exportShow(show, showFolder);
}

bool VAK_SSAForFileManagerDevices::eraseAllButConfiguration(const std::string& folder)
{
    const std::string path = pathIn(folder, "conf.ini");
    report(0, 0, "Saving previous configuration file");
    VAK_ByteArray configuration;
    const bool hasConfiguration = readFile(path, configuration);
    if (!hasConfiguration) {
        if (lastError() != VAK_FileNotFound) return false;
        createError(VAK_NoError);
    }

    report(0, 0, "Erasing Previous Show ");
    if (!eraseShow()) {
        logError("[VAK_SSAForFileManagerDevices::writeShow] unable to erase previous show ");
        return false;
    }
    if (!hasConfiguration) return true;

    report(0, 0, "Restoring previous configuration file");
    if (writeFile(path, configuration)) return true;
    logError("[VAK_SSAForFileManagerDevices::writeShow] unable to restore previous conf.ini ");
    return false;
}

bool VAK_SSAForFileManagerDevices::readShowFile(const std::string& fileName, VAK_ByteArray& bytes,
                                                const std::string& folder)
{
    return readFile(pathIn(folder, fileName), bytes);
}
