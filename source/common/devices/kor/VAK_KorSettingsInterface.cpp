#include "devices/kor/VAK_KorSettingsInterface.h"

VAK_KorSettingsInterface::VAK_KorSettingsInterface() : VAK_Interface(VAK_KorSettingsInterfaceId) {}

VAK_KorSettingsInterface::~VAK_KorSettingsInterface()
{
    VAK_KorSettingsInterface::removeAllSettingItems();
}

std::string VAK_KorSettingsInterface::getInterfaceName() const
{
    return "Kor Settings";
}

std::size_t VAK_KorSettingsInterface::getSettingItemCount()
{
    ensureSettingItems();
    return items.size();
}

VAK_SettingItem* VAK_KorSettingsInterface::getSettingItem(std::size_t index)
{
    ensureSettingItems();
    return items.at(index).get();
}

VAK_SettingItem* VAK_KorSettingsInterface::getSettingItemById(std::uint32_t id)
{
    ensureSettingItems();
    const auto entry = itemsById.find(id);
    return entry != itemsById.end() ? entry->second : nullptr;
}

VAK_SettingItem* VAK_KorSettingsInterface::getSettingItemByName(const std::string& name)
{
    ensureSettingItems();
    for (const auto& entry : itemsById)
        if (entry.second->getName() == name) return entry.second;
    return nullptr;
}

std::size_t VAK_KorSettingsInterface::getSettingItemCountIfBuilt()
{
    return built ? items.size() : 0;
}

VAK_SettingItem* VAK_KorSettingsInterface::getSettingItemIfBuilt(std::size_t index)
{
    return built ? items.at(index).get() : nullptr;
}

void VAK_KorSettingsInterface::ensureSettingItems()
{
    VAK_MutexLocker locker(mutex);
    // A model that asks for its items while it builds them sees those added so far.
    if (built || building) return;
    building = true;
    buildSettings();
    built = true;
    building = false;
}

void VAK_KorSettingsInterface::removeAllSettingItems()
{
    VAK_MutexLocker locker(mutex);
    // A listener may ask for items, and gets new ones.
    const std::vector<std::shared_ptr<VAK_SettingItem>> removed = std::move(items);
    items.clear();
    itemsById.clear();
    built = false;
    for (const auto& item : removed)
        item->notifyRemoved();
}

void VAK_KorSettingsInterface::addSettingItem(VAK_SettingItem* item)
{
    VAK_MutexLocker locker(mutex);
    items.emplace_back(item);
    itemsById[item->getId()] = item;
}
