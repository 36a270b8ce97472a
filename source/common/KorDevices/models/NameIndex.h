#pragma once

#include <map>
#include <string>
#include <vector>

// The place of each name in the list.
inline std::map<std::string, int> indexByName(const std::vector<std::string>& names)
{
    std::map<std::string, int> indexes;
    for (std::size_t index = 0; index < names.size(); ++index)
        indexes.emplace(names[index], static_cast<int>(index));
    return indexes;
}
