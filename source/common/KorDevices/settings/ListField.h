#pragma once

#include "runtime/values/VAK_Variant.h"

#include <cstddef>
#include <cstdint>
#include <vector>

// A field of a device's record that holds a position in a list of choices, such as the scene to start with.
struct ListField
{
    std::size_t offset = 0;
    std::size_t size = 0; // bytes, the lowest first
    int firstValue = 0;   // what is stored for the first choice

    // A position beyond the list reads as the first choice; an empty list leaves `value` as it is.
    void read(const std::vector<std::uint8_t>& record, const std::vector<VAK_Variant>& choices,
              VAK_Variant& value) const;
    // False, with nothing stored, for a value that is not in the list.
    bool write(std::vector<std::uint8_t>& record, const std::vector<VAK_Variant>& choices,
               const VAK_Variant& value) const;
};
