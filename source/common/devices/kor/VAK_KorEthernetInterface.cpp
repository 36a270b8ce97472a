#include "devices/kor/VAK_KorEthernetInterface.h"

#include "devices/kor/VAK_KorDevice.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr std::size_t kMacSize = 6;

} // namespace

VAK_KorEthernetInterface::VAK_KorEthernetInterface(VAK_KorDevice* device)
    : VAK_Object("VAK_KorEthernetInterface"), device(device)
{
}

void VAK_KorEthernetInterface::buildSettings(bool withMac)
{
    VAK_KorSettingsInterface* target = settings();
    if (!target) return;
    auto* changer = dynamic_cast<VAK_SettingItemChanger*>(device);
    const auto add = [&](ItemId id, const char* name, int type) {
        target->addSettingItem(new VAK_SettingItem(id, changer, "Ethernet", name, "", type));
    };
    add(EnableItem, "Enable Ethernet", VAK_VariantType::Bool);
    add(DhcpItem, "DHCP", VAK_VariantType::Bool);
    add(AddressItem, "Adress", VAK_VariantType::UInt);
    add(MaskItem, "Mask", VAK_VariantType::UInt);
    add(GatewayItem, "Gateway", VAK_VariantType::UInt);
    if (withMac) add(MacItem, "Mac", VAK_VariantType::ByteVector);
}

bool VAK_KorEthernetInterface::hasMac()
{
    return findItem(MacItem);
}

bool VAK_KorEthernetInterface::setMac(const std::vector<unsigned char>& mac)
{
    VAK_SettingItem* item = findItem(MacItem);
    if (!item) return false;
    if (mac.size() != kMacSize) {
        createError(VAK_InvalidArgument);
        return false;
    }
    item->setValue(mac, true);
    item = findItem(MacItem); // a listener may have brought new ones about
    if (item && item->getValue() == VAK_Variant(mac)) return settings()->commitSettings();
    createError(VAK_NotSupported); // the model shows an address, but has no place for another one
    return false;
}

bool VAK_KorEthernetInterface::canSetAddress()
{
    return findItem(AddressItem) && findItem(MaskItem);
}

VAK_EthernetInterface::Capabilities VAK_KorEthernetInterface::getCapabilities()
{
    Capabilities capabilities;
    capabilities.canBeDisabled = findItem(EnableItem);
    capabilities.hasDhcp = findItem(DhcpItem);
    capabilities.hasGateway = findItem(GatewayItem);
    return capabilities;
}

bool VAK_KorEthernetInterface::setConfiguration(const Configuration& configuration)
{
    if (!settings()) return false;
    std::vector<std::pair<ItemId, VAK_HostAddress>> addresses{{AddressItem, configuration.address},
                                                              {MaskItem, configuration.mask}};
    if (findItem(GatewayItem)) addresses.emplace_back(GatewayItem, configuration.gateway);
    // Everything is checked first: the next commit would send half a change.
    for (const auto& [id, address] : addresses) {
        if (findAddressItem(id) && address.isIPv4()) continue;
        createError(VAK_NotSupported);
        return false;
    }
    if (VAK_SettingItem* item = findItem(EnableItem)) item->setValue(configuration.enabled, true);
    if (VAK_SettingItem* item = findItem(DhcpItem)) item->setValue(configuration.dhcp, true);
    for (const auto& [id, address] : addresses)
        findItem(id)->setValue(address.toIPv4Address(), true);
    return settings()->commitSettings();
}

bool VAK_KorEthernetInterface::getConfiguration(Configuration& configuration)
{
    if (!device->updateParameters(true) || !settings()) return false;
    if (const VAK_SettingItem* item = findItem(EnableItem)) configuration.enabled = item->getValue().toBool();
    if (const VAK_SettingItem* item = findItem(DhcpItem)) configuration.dhcp = item->getValue().toBool();
    return readAddress(AddressItem, configuration.address) && readAddress(MaskItem, configuration.mask) &&
           (!findItem(GatewayItem) || readAddress(GatewayItem, configuration.gateway));
}

VAK_KorSettingsInterface* VAK_KorEthernetInterface::settings() const
{
    return device->findInterface<VAK_KorSettingsInterface>();
}

VAK_SettingItem* VAK_KorEthernetInterface::findItem(ItemId id) const
{
    VAK_KorSettingsInterface* source = settings();
    return source ? source->getSettingItemById(id) : nullptr;
}

VAK_SettingItem* VAK_KorEthernetInterface::findAddressItem(ItemId id) const
{
    VAK_SettingItem* item = findItem(id);
    if (item && item->getType() == VAK_VariantType::UInt) return item;
    createError(VAK_NotSupported);
    return nullptr;
}

bool VAK_KorEthernetInterface::readAddress(ItemId id, VAK_HostAddress& address) const
{
    const VAK_SettingItem* item = findAddressItem(id);
    if (item) address.set(item->getValue().toUInt());
    return item;
}
