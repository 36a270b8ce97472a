#pragma once

#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"
#include "devices/interfaces/VAK_FileManagerInterface.h"

// Writes a sampled show through the device's file manager. A transport adds how files travel, erasing and the test.
//
// A write holds the device's lock throughout. With `keepConfiguration` it reads the device's "conf.ini", erases the
// storage and puts that file back before the show goes in; without, it writes over what is there.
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

protected:
    explicit VAK_SSAForFileManagerDevices(VAK_Device* device);

private:
    class WriterFileManagerDevice;

    bool replaceShow(VAK_SsaShow& show, const std::string& showFolder, const std::string& configurationFolder,
                     bool keepConfiguration);
    bool eraseAllButConfiguration(const std::string& folder);
    void report(std::uint32_t done, std::uint32_t total, const VAK_WString& text);

    VAK_Device* const owner;
};
