#pragma once

#include "runtime/values/VAK_Variant.h"

#include <cstddef>
#include <cstdint>
#include <vector>

class VAK_KorSettingsInterface;
class VAK_SettingItemChanger;

// How the settings of a model lie in a record that its devices store, and how users see them. The models give their
// settings as rows; reading, writing and the setting items follow from them.
class SettingTable
{
public:
    // What a field holds. Numbers have their low byte first.
    enum class Form {
        OnOff,    // a byte, 0 for off
        OnOffInt, // 32 bits, 0 for off
        OffOn,    // a byte, 0 for on
        Number,   // a byte
        Choice,   // a byte: the value of one of the row's choices
        Word,     // 16 bits
        Duration, // whole seconds, stored as a 16-bit number of 1/25 seconds
        Int,      // 32 bits
        UInt,     // 32 bits
        Double,
        DayMonth, // a byte each
        Address,  // IPv4, the high byte first
        Mac       // six bytes
    };

    struct Row
    {
        int id;
        std::size_t offset;
        Form form;
        // The item; none where a clock or an Ethernet port makes it.
        const char* group = nullptr;
        const char* name = nullptr;
        const char* unit = "";
        int minimum = 0;
        int maximum = 0;
        std::vector<VAK_Variant> (*choices)() = nullptr;
        const char* helpText = "";
    };
    using Record = std::vector<std::uint8_t>;

    // Choices whose value is their place in the list; null keeps a value free.
    static std::vector<VAK_Variant> numbered(std::initializer_list<const char*> names);

    constexpr SettingTable() = default;
    // The rows stay the caller's and outlive the table.
    template <std::size_t size>
    explicit constexpr SettingTable(const Row (&rows)[size]) : rows(rows), rowCount(size)
    {
    }

    // Adds the items in the order of the rows.
    void addItems(VAK_KorSettingsInterface& settings, VAK_SettingItemChanger* changer, int omittedId = -1) const;
    // Adds one, for models that put items of their own between those of the table.
    void addItem(int id, VAK_KorSettingsInterface& settings, VAK_SettingItemChanger* changer) const;

    bool contains(int id) const { return findRow(id) != nullptr; }
    // Whether the item's field holds nothing but zero bytes.
    bool isZero(int id, const Record& record) const;
    // False, with nothing done, for an id that isn't in the table and for a field beyond the record's end.
    bool read(int id, const Record& record, VAK_Variant& value) const;
    bool write(int id, Record& record, const VAK_Variant& value) const;

private:
    const Row* findRow(int id) const;
    const Row* findField(int id, const Record& record) const;

    const Row* rows = nullptr;
    std::size_t rowCount = 0;
};
