#pragma once

#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"

#include <map>

// Writes a sampled show through the device's file manager. A transport adds how files travel, erasing and the test.
//
// A write holds the device's lock throughout. First it makes every file once, to see that all of them can be made and
// fit into the storage. With `keepConfiguration` it then reads the device's "conf.ini", erases the storage and puts
// that file back before the show goes in; without, it writes over what is there.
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
    // Keeps "conf.ini": these are the user's settings of the device.
    bool eraseShow() override;

protected:
    explicit VAK_SSAForFileManagerDevices(VAK_Device* device);

    // Everything, "conf.ini" too.
    virtual bool eraseStorage() = 0;

private:
    class FolderWriter;
    class WriterFileManagerDevice;
    class Measurement;

    bool replaceShow(VAK_SsaShow& show, const std::string& showFolder, const std::string& configurationFolder,
                     bool keepConfiguration);
    bool exportFiles(VAK_SsaShow& show, FolderWriter& writer);
    bool checkFiles(VAK_SsaShow& show, const std::string& folder, std::size_t configurationSize);
    // Empty for a device without such a file.
    bool readConfiguration(const std::string& path, VAK_ByteArray& configuration);
    bool eraseAllBut(const std::string& path, const VAK_ByteArray& configuration);
    void report(std::uint32_t done, std::uint32_t total, const VAK_WString& text);

    VAK_Device* const owner;
    // Files that an erase has taken and that could not be put back yet, by path.
    std::map<std::string, VAK_ByteArray> lostFiles;
};
