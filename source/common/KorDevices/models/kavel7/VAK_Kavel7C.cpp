#include "KorDevices/models/kavel7/VAK_Kavel7C.h"

#include "KorDevices/models/NameIndex.h"

VAK_Kavel7C::VAK_Kavel7C() : VAK_Object("VAK_Kavel7C") {}

const std::map<std::string, int>& VAK_Kavel7C::remoteEventIndexMap()
{
    static const auto& indexes = *new std::map<std::string, int>(indexByName(VAK_Tables::kavel7CKeyNames()));
    return indexes;
}

void VAK_Kavel7C::buildSettings()
{
    addClockItems();
    addEthernetItems(true);
}
