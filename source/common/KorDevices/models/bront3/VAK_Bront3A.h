#pragma once

#include "KorDevices/models/KorModel.h"
#include "KorDevices/settings/ConfigurationFile.h"
#include "StandAlone/transfer/VAK_SsaSpecification.h"
#include "devices/kor/VAK_KorRtc.h"

#include <map>
#include <string>

// The Bront3A, however it is reached: a wall panel with a display, a clock and an Ethernet port. The values of its
// configuration file have no setting items; they are read and written by id.
class VAK_Bront3A : public virtual KorModel, public virtual VAK_KorRtc, public virtual VAK_SsaSpecification
{
public:
    // The numbers of the keys of the remote control, by name.
    static const std::map<std::string, int>& remoteVariableIndexMap();

    // Fails with VAK_NotSupported on the first firmware, which can't take settings.
    bool commitSettings() override;
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

    // VAK_SsaSpecification: the file set depends on the firmware, and comes with the pictures for the display.
    int getFileSetVersion() override;
    std::uint32_t getExtraStepCount(const VAK_SsaShow& show) override;
    bool exportExtraFiles(const VAK_SsaShow& show, VAK_Writer& writer, std::uint32_t& step,
                          std::uint32_t total) override;
    std::uint32_t getRootStepCount() override;
    bool exportRootFiles(VAK_Writer& writer, std::uint32_t& step, std::uint32_t total) override;

protected:
    VAK_Bront3A();

    // Version 1.0 has a shorter parameter block, fewer buttons and no wheel.
    bool hasFirstFirmware() { return getFirmwareVersion() <= 0x0100; }

    void buildSettings() override;
    std::size_t getParameterReadSize() override;
    bool commitFiles(bool& written) override { return file.commit(written); }
    void reloadFiles() override;

private:
    bool showsOtherLanguages() { return getFirmwareVersion() >= 0x0102; }
    // False when the device can't be read.
    bool ensureConfigurationLoaded();

    ConfigurationFile file;
};
