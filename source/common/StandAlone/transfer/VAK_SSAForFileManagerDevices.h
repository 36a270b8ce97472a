#pragma once

#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"

#include <map>

// Writes a sampled show through the device's file manager. A transport adds how files travel, erasing and the test.
//
// A write holds the device's lock throughout. Before it changes anything it reads the user's settings of the device,
// "conf.ini" and "ir.ini", and makes every file of the show once, to see that all can be made and fit. Then it erases
// the storage, puts the settings back, writes the show and reads the settings again. Without `keepConfiguration` it
// writes over what is there.
class VAK_SSAForFileManagerDevices : public virtual VAK_DmxSampledStandAloneInterface,
                                     public virtual VAK_FileManagerInterface
{
public:
    // Writes the show's files into the folder, and the model's own into the root.
    virtual bool exportShow(VAK_SsaShow& show, const std::string& folder);

    // VAK_DmxSampledStandAloneInterface
    using VAK_DmxSampledStandAloneInterface::writeShow;
    std::uint64_t readMemorySize() override { return getStorageSize(); }
    bool writeShow(VAK_CsaShow& show, const std::string& folder, bool keepConfiguration) override;
    // The folder is that of "conf.ini"; the show goes into the default one.
    bool writeSampledShow(VAK_SsaShow& show, const std::string& folder, bool keepConfiguration) override;
    bool readShowFile(const std::string& fileName, VAK_ByteArray& bytes, const std::string& folder) override;
    // Keeps the user's settings of the device.
    bool eraseShow() override;

protected:
    explicit VAK_SSAForFileManagerDevices(VAK_Device* device);

    // Everything, the settings too.
    virtual bool eraseStorage() = 0;

private:
    class FolderWriter;
    class WriterFileManagerDevice;
    class Measurement;

    using Files = std::map<std::string, VAK_ByteArray>; // by path

    bool replaceShow(VAK_SsaShow& show, const std::string& showFolder, const std::string& settingsFolder,
                     bool keepConfiguration);
    bool exportFiles(VAK_SsaShow& show, FolderWriter& writer);
    // Whether all files can be made and have room beside the settings.
    bool checkFiles(VAK_SsaShow& show, const std::string& folder, const Files& settings);
    bool saveSettings(const std::string& folder, Files& settings);
    // Also the end of every change: the device shows that it has the settings, and that it has dealt with all before.
    // Not every transport tells when a file is closed.
    bool readSettings(const std::string& folder, Files& settings);
    bool eraseAllBut(const Files& settings);
    void report(std::uint32_t done, std::uint32_t total, const VAK_WString& text);

    VAK_Device* const owner;
};
