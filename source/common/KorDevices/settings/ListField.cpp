/*
 * Translates between a number in a record and the choice at that place in a list. Neither
 * direction checks the record's length, so it must reach offset + size.
 */
#include "KorDevices/settings/ListField.h"

#include "runtime/VAK_ByteOrder.h"

#include <algorithm>

void ListField::read(const std::vector<std::uint8_t>& record, const std::vector<VAK_Variant>& choices,
                     VAK_Variant& value) const
{
    if (choices.empty()) return;
    // The mask wraps the difference to the field's width: in one byte with firstValue -1, a stored
    // 0xFF gives position 0. The size must stay below 8, since a shift by 64 bits is undefined.
    const std::uint64_t mask = (std::uint64_t{1} << 8 * size) - 1;
    const std::uint64_t position = (readLowByteFirst(record.data() + offset, size) - firstValue) & mask;
    value = choices[position < choices.size() ? position : 0];
}

bool ListField::write(std::vector<std::uint8_t>& record, const std::vector<VAK_Variant>& choices,
                      const VAK_Variant& value) const
{
    const auto choice = std::find(choices.begin(), choices.end(), value);
    if (choice == choices.end()) return false;
    writeLowByteFirst(record.data() + offset, size, choice - choices.begin() + firstValue);
    return true;
}
