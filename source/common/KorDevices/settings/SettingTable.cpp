/*
 * Converts settings between typed values and the raw bytes of a record, guided by a table of rows.
 * Reading and writing look up the row by id, check that its field lies within the record, and then
 * convert by the row's form through one 64-bit number. The same rows also produce the setting
 * items that users see. The table holds no values itself; the record comes from the caller with
 * each call.
 */
#include "KorDevices/settings/SettingTable.h"

#include "devices/kor/VAK_KorSettingsInterface.h"
#include "runtime/VAK_ByteOrder.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

using Form = SettingTable::Form;

constexpr int kDurationUnits = 25; // in a second
// 65535 / 25 gives 2621 whole seconds, stored as 65525, which still fits 16 bits.
constexpr int kLongestDuration = UINT16_MAX / kDurationUnits;

// Field width in bytes, which both the bounds check and the conversions rely on. A new form needs
// its case here, or its fields count as 0 bytes wide.
std::size_t sizeOf(Form form)
{
    switch (form) {
    case Form::OnOff:
    case Form::OffOn:
    case Form::Number:
    case Form::Choice:
        return 1;
    case Form::Word:
    case Form::Duration:
    case Form::DayMonth:
        return 2;
    case Form::OnOffInt:
    case Form::Int:
    case Form::UInt:
    case Form::Address:
        return 4;
    case Form::Mac:
        return 6;
    case Form::Double:
        return 8;
    }
    return 0;
}

std::uint32_t reversed(std::uint32_t bytes)
{
    return bytes << 24 | (bytes & 0xFF00) << 8 | (bytes >> 8 & 0xFF00) | bytes >> 24;
}

// A stored value that matches no choice yields a default-constructed named value. The row's
// choices function is called unchecked, so each Choice row must have one.
VAK_Variant choiceOf(const SettingTable::Row& row, int value)
{
    for (const VAK_Variant& choice : row.choices())
        if (choice.toInt() == value) return choice;
    return VAK_NamedVariant();
}

VAK_SettingItem* makeItem(const SettingTable::Row& row, VAK_SettingItemChanger* changer)
{
    switch (row.form) {
    case Form::OnOff:
    case Form::OnOffInt:
    case Form::OffOn:
        return new VAK_SettingItem(row.id, changer, row.group, row.name, row.unit, VAK_VariantType::Bool);
    case Form::Choice:
        return new VAK_SettingItem(row.id, changer, row.group, row.name, row.unit, VAK_VariantType::Named,
                                   row.choices());
    default:
        // The row's range goes to these number items alone; switches and choices have no use for
        // it.
        return new VAK_SettingItem(row.id, changer, row.group, row.name, row.unit, VAK_VariantType::Int, row.minimum,
                                   row.maximum);
    }
}

} // namespace

std::vector<VAK_Variant> SettingTable::numbered(std::initializer_list<const char*> names)
{
    std::vector<VAK_Variant> choices;
    int value = 0;
    for (const char* name : names) {
        // The value counts on past a null name: {"A", nullptr, "C"} gives A the value 0 and C the
        // value 2.
        if (name) choices.emplace_back(VAK_NamedVariant(name, value));
        ++value;
    }
    return choices;
}

void SettingTable::addItems(VAK_KorSettingsInterface& settings, VAK_SettingItemChanger* changer, int omittedId) const
{
    // addItem() looks the row up again by id, so ids must be unique: with a repeated id the first
    // of its rows would be added twice.
    for (const Row* row = rows; row != rows + rowCount; ++row)
        if (row->id != omittedId) addItem(row->id, settings, changer);
}

void SettingTable::addItem(int id, VAK_KorSettingsInterface& settings, VAK_SettingItemChanger* changer) const
{
    const Row* row = findRow(id);
    // Rows without a group can still be read and written; they just get no item here.
    if (!row || !row->group) return;
    VAK_SettingItem* item = makeItem(*row, changer);
    item->setHelpText(row->helpText);
    settings.addSettingItem(item);
}

const SettingTable::Row* SettingTable::findRow(int id) const
{
    const Row* row = std::find_if(rows, rows + rowCount, [id](const Row& candidate) { return candidate.id == id; });
    return row != rows + rowCount ? row : nullptr;
}

const SettingTable::Row* SettingTable::findField(int id, const Record& record) const
{
    const Row* row = findRow(id);
    // The whole field must fit: a 32-bit field at offset 84 needs a record of at least 88 bytes.
    return row && row->offset + sizeOf(row->form) <= record.size() ? row : nullptr;
}

bool SettingTable::isZero(int id, const Record& record) const
{
    const Row* row = findField(id, record);
    // An unknown id or a field beyond the record's end counts as zero too.
    return !row || readLowByteFirst(record.data() + row->offset, sizeOf(row->form)) == 0;
}

bool SettingTable::read(int id, const Record& record, VAK_Variant& value) const
{
    const Row* row = findField(id, record);
    if (!row) return false;
    const std::uint8_t* field = record.data() + row->offset;
    // The widest form has 8 bytes, so each field fits this number. Mac and DayMonth take their
    // bytes straight from the field instead.
    const std::uint64_t number = readLowByteFirst(field, sizeOf(row->form));
    switch (row->form) {
    case Form::OnOff:
    case Form::OnOffInt:
        value = VAK_Variant(number != 0);
        break;
    case Form::OffOn:
        value = VAK_Variant(number == 0);
        break;
    case Form::UInt:
        value = VAK_Variant(static_cast<unsigned>(number));
        break;
    case Form::Address:
        value = VAK_Variant(reversed(static_cast<std::uint32_t>(number)));
        break;
    case Form::Mac:
        value = VAK_Variant(std::vector<unsigned char>(field, field + sizeOf(Form::Mac)));
        break;
    case Form::Number:
    case Form::Word:
    case Form::Int:
        // Going through 32 bits lets a stored 0xFFFFFFFF come back as -1 for Int; bytes and words
        // stay positive.
        value = VAK_Variant(static_cast<int>(static_cast<std::uint32_t>(number)));
        break;
    case Form::Choice:
        value = choiceOf(*row, static_cast<int>(number));
        break;
    case Form::Duration:
        // Drops the fraction of a second: a stored 60 reads as 2 seconds, and writing that back
        // stores 50.
        value = VAK_Variant(static_cast<int>(number) / kDurationUnits);
        break;
    case Form::Double: {
        double real = 0;
        // Copies the bit pattern; a cast would convert the integer's value instead.
        std::memcpy(&real, &number, sizeof real);
        value = VAK_Variant(std::isfinite(real) ? real : 0); // erased memory holds no number
        break;
    }
    case Form::DayMonth:
        value = VAK_Variant(VAK_DayMonth{field[0], field[1]});
        break;
    }
    return true;
}

bool SettingTable::write(int id, Record& record, const VAK_Variant& value) const
{
    const Row* row = findField(id, record);
    if (!row) return false;
    // Each form first builds its number, and the record is touched at the very end, so a refused
    // value leaves it unchanged.
    std::uint64_t number = 0;
    switch (row->form) {
    case Form::OnOff:
    case Form::OnOffInt:
        number = value.toBool();
        break;
    case Form::OffOn:
        number = !value.toBool();
        break;
    case Form::UInt:
        // makeItem() gives this form an item of type Int, so values can arrive signed or unsigned.
        number = value.getType() == VAK_VariantType::UInt ? value.toUInt() : static_cast<std::uint32_t>(value.toInt());
        break;
    case Form::Address:
        number = reversed(value.toUInt());
        break;
    case Form::Mac: {
        const std::vector<unsigned char> bytes = value.toByteVector();
        if (bytes.size() != sizeOf(Form::Mac)) return false;
        // Read low byte first here and written the same way below, the six bytes keep their order.
        number = readLowByteFirst(bytes.data(), bytes.size());
        break;
    }
    case Form::Number:
    case Form::Word:
    case Form::Int:
    case Form::Choice:
        number = static_cast<std::uint32_t>(value.toInt());
        break;
    case Form::Duration:
        // Clamped before scaling so that the product fits 16 bits: 3000 seconds becomes 2621, and
        // a negative value becomes 0.
        number = std::clamp(value.toInt(), 0, kLongestDuration) * kDurationUnits;
        break;
    case Form::Double: {
        const double real = value.toDouble();
        std::memcpy(&number, &real, sizeof number);
        break;
    }
    case Form::DayMonth:
        // The day goes to the first byte and the month to the second: 24 December is 24 + 12 * 256
        // = 3096, stored as 18 0C.
        number = (value.toDayMonth().day & 0xFF) | value.toDayMonth().month << 8;
        break;
    }
    writeLowByteFirst(record.data() + row->offset, sizeOf(row->form), number);
    return true;
}
