#pragma once

#include "StandAlone/transfer/VAK_DmxComputedStandAloneInterface.h"

// The stand-alone memory of the devices that keep a show as one image. A transport adds how the image travels.
class VAK_CsaForCsaDevices : public VAK_DmxComputedStandAloneInterface
{
public:
    bool writeShow(VAK_CsaShow& show, const std::string& showName, bool keepConfiguration) override;
    bool writeShow(const VAK_ByteArray& image) override;
    // These devices have no files: VAK_NotSupported.
    bool readShowFile(const std::string& fileName, VAK_ByteArray& bytes, const std::string& showName) override;
    bool readShow(VAK_CsaShow& show) override;
    bool readShow(VAK_ByteArray& image) override { return readShowImage(image); }
    // Writes a show of one dark scene.
    bool eraseShow() override;

protected:
    VAK_CsaForCsaDevices() : VAK_Object("VAK_CsaForCsaDevices") {}

    // Calls beginChange before the first byte goes out. The image fits, as far as the device tells its size.
    virtual bool writeShowImage(const VAK_ByteArray& image) = 0;
    // What follows the image in the memory may come with it.
    virtual bool readShowImage(VAK_ByteArray& image) = 0;
};
