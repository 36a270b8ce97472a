#pragma once

#include "devices/interfaces/VAK_Interface.h"
#include "runtime/threads/VAK_Mutex.h"
#include "runtime/values/VAK_SettingItem.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

// The settings of one of the maker's devices (interface id 15): a list of setting items, built by the device model on
// first use and owned here, and the operations that bring changes to the device and read them back.
// A device that is opened again after a failure makes its items anew, on the thread that opens it: hold the device's
// lock while you look items up and work with them.
class VAK_KorSettingsInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_KorSettingsInterfaceId;

    VAK_KorSettingsInterface();
    // Tells the items' listeners that they go.
    ~VAK_KorSettingsInterface() override;

    std::string getInterfaceName() const override;

    // Name and password as they are known to the device: at most 10 characters.
    virtual std::string getNameParameter() = 0;
    virtual void setNameParameter(const std::string& name) = 0;
    virtual std::string getPasswordParameter() = 0;
    virtual void setPasswordParameter(const std::string& password) = 0;

    // Writes what was changed to the device.
    virtual bool commitSettings() = 0;
    // Drops what was changed and reads the device again.
    virtual bool reloadSettings() = 0;

    // The device's parameter block, as one piece.
    virtual bool writeParameterBlock(const void* data, std::size_t length) = 0;
    virtual bool readParameterBlock(void* buffer, std::size_t length) = 0;

    // These build the items when there are none. An index must be below the count.
    virtual std::size_t getSettingItemCount();
    virtual VAK_SettingItem* getSettingItem(std::size_t index);
    virtual VAK_SettingItem* getSettingItemById(std::uint32_t id);
    // Of several items with this name, the one with the lowest id.
    virtual VAK_SettingItem* getSettingItemByName(const std::string& name);

    // These build nothing: 0 and null while the items are not built.
    virtual std::size_t getSettingItemCountIfBuilt();
    virtual VAK_SettingItem* getSettingItemIfBuilt(std::size_t index);

    virtual void ensureSettingItems();
    virtual void removeAllSettingItems();
    // Takes the item over. An id added twice leads to the second item.
    virtual void addSettingItem(VAK_SettingItem* item);

protected:
    // The device model creates its items here and adds them.
    virtual void buildSettings() = 0;

private:
    VAK_Mutex mutex;
    bool built = false;
    bool building = false;
    std::vector<std::shared_ptr<VAK_SettingItem>> items;
    std::map<std::uint32_t, VAK_SettingItem*> itemsById;
};
