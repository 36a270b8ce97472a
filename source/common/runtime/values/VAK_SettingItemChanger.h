#pragma once

class VAK_Variant;

// Keeps the values of a device's settings. The device models implement it; their setting items ask it by id.
class VAK_SettingItemChanger
{
public:
    virtual ~VAK_SettingItemChanger() = default;

    // Leaves `value` as it is when the id is unknown or the value can't be had.
    virtual void readItemValue(int id, VAK_Variant* value) = 0;

    // Converts the value and keeps what it can store; nothing goes to the device before the settings are committed.
    virtual void writeItemValue(int id, const VAK_Variant& value) = 0;
};
