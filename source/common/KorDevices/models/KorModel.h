#pragma once

#include "KorDevices/models/DescribedDevice.h"
#include "runtime/values/VAK_SettingItemChanger.h"

#include <cstdint>
#include <vector>

// What every model does with its settings, however the device is reached: it keeps a copy of the parameter block, lets
// the setting items read and write that copy, and commits and reloads it as the model's description says.
//
// A virtual base of the transports (VAK_KorUsbDevice, ...) and of the models' own classes, so the class that joins the
// two passes the description. One thread at a time works with the settings.
class KorModel : public DescribedDevice, public VAK_SettingItemChanger
{
public:
    enum ItemId : int { NameItem = 0, PasswordItem = 1 };

    // The size of the device's file storage in bytes, from the parameter block. 0 when that can't be read, and with
    // VAK_NoDeviceMemory when the device reports none.
    std::uint64_t readStorageSize();

    // VAK_KorDevice
    bool updateParameters(bool full) override;

    // VAK_KorSettingsInterface. Call commitSettings without the device's lock: it may wait for a restart.
    bool commitSettings() override;
    bool reloadSettings() override;

    // VAK_SettingItemChanger: the name and the items of the parameter block.
    void readItemValue(int id, VAK_Variant* value) override;
    void writeItemValue(int id, const VAK_Variant& value) override;

protected:
    explicit KorModel(const ModelDescription& model);

    // For buildSettings. The clock and the Ethernet items are added only where the device has that part.
    void addNameItem();
    void addClockItems();
    void addEthernetItems(bool withMac);

    // Called under the device's lock when the parameter block was read.
    virtual void onParametersRead() {}
    // For models whose older firmware has a shorter block.
    virtual std::size_t getParameterReadSize() { return parameters.size(); }
    // For models that keep settings in files as well. commitFiles runs under the device's lock and sets `written` when
    // it wrote something.
    virtual bool commitFiles(bool& /*written*/) { return true; }
    virtual void reloadFiles() {}
    virtual bool restartAfterCommit() { return restart(false, true); }

    void storeDmxTiming(unsigned universe, const VAK_DmxTimingRecord& timing) override;

    std::vector<std::uint8_t> parameters; // the copy of the block
};
