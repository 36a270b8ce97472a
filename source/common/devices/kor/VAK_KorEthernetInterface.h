#pragma once

#include "devices/interfaces/VAK_EthernetInterface.h"
#include "runtime/VAK_Object.h"

class VAK_KorDevice;
class VAK_KorSettingsInterface;
class VAK_SettingItem;

// The Ethernet port of one of the maker's devices that is reached over USB: its configuration is setting items of the
// device and reaches it with its settings. The USB class derives from it and adds the live values. A part of its
// device.
class VAK_KorEthernetInterface : public virtual VAK_EthernetInterface, public virtual VAK_Object
{
public:
    // Ids of the setting items, which the models read and write. Addresses are numbers, the first byte the highest.
    enum ItemId : int { EnableItem = 7, DhcpItem = 8, AddressItem = 9, MaskItem = 10, GatewayItem = 11, MacItem = 12 };

    explicit VAK_KorEthernetInterface(VAK_KorDevice* device);

    // The device model calls it while it builds its settings; the device itself keeps the values.
    void buildSettings(bool withMac);

    bool hasMac() override;
    bool setMac(const std::vector<unsigned char>& mac) override;
    bool canSetAddress() override;
    Capabilities getCapabilities() override;
    bool setConfiguration(const Configuration& configuration) override;
    bool getConfiguration(Configuration& configuration) override;

private:
    VAK_KorSettingsInterface* settings() const;
    // Null when the device has no such item.
    VAK_SettingItem* findItem(ItemId id) const;
    // The same with VAK_NotSupported, also for an item of another type.
    VAK_SettingItem* findAddressItem(ItemId id) const;
    bool readAddress(ItemId id, VAK_HostAddress& address) const;

    VAK_KorDevice* device;
};
