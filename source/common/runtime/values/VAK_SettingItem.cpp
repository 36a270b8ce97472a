#include "runtime/values/VAK_SettingItem.h"

VAK_SettingItem::VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group,
                                 const std::string& name, const std::string& unit, int type)
    : VAK_Object("VAK_SettingItem"), group(group), name(name), unit(unit), type(type), id(id), changer(changer)
{
}

VAK_SettingItem::VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group,
                                 const std::string& name, const std::string& unit, int type, const VAK_Variant& minimum,
                                 const VAK_Variant& maximum)
    : VAK_Object("VAK_SettingItem"), group(group), name(name), unit(unit), type(type), id(id), withRange(true),
      minimum(minimum), maximum(maximum), changer(changer)
{
}

VAK_SettingItem::VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group,
                                 const std::string& name, const std::string& unit, int type,
                                 const std::vector<VAK_Variant>& choices)
    : VAK_Object("VAK_SettingItem"), group(group), name(name), unit(unit), type(type), id(id), withChoices(true),
      choices(choices), changer(changer)
{
}

VAK_Variant VAK_SettingItem::getValue() const
{
    VAK_Variant value;
    changer->readItemValue(id, &value);
    return value;
}

void VAK_SettingItem::setValue(const VAK_Variant& value, bool onlyIfChanged)
{
    if (onlyIfChanged && getValue() == value) return;
    changer->writeItemValue(id, value);
    notifyValueChanged(value);
}

void VAK_SettingItem::setMinimum(const VAK_Variant& newMinimum)
{
    if (minimum == newMinimum) return;
    minimum = newMinimum;
    notifyRangeChanged(minimum, maximum);
}

void VAK_SettingItem::setMaximum(const VAK_Variant& newMaximum)
{
    if (maximum == newMaximum) return;
    maximum = newMaximum;
    notifyRangeChanged(minimum, maximum);
}

void VAK_SettingItem::setEnabled(bool newEnabled)
{
    if (enabled == newEnabled) return;
    enabled = newEnabled;
    notifyEnabledChanged(enabled);
}

void VAK_SettingItem::setChoices(const std::vector<VAK_Variant>& newChoices)
{
    if (choices == newChoices) return;
    choices = newChoices;
    notifyChoicesChanged(choices);
}

void VAK_SettingItem::notifyValueChanged(const VAK_Variant& value)
{
    listeners.notify(&Listener::valueChanged, this, value);
}

void VAK_SettingItem::notifyRangeChanged(const VAK_Variant& newMinimum, const VAK_Variant& newMaximum)
{
    listeners.notify(&Listener::rangeChanged, this, newMinimum, newMaximum);
}

void VAK_SettingItem::notifyEnabledChanged(bool newEnabled)
{
    listeners.notify(&Listener::enabledChanged, this, newEnabled);
}

void VAK_SettingItem::notifyChoicesChanged(const std::vector<VAK_Variant>& newChoices)
{
    listeners.notify(&Listener::choicesChanged, this, newChoices);
}

void VAK_SettingItem::notifyRemoved()
{
    listeners.notify(&Listener::itemRemoved, this);
}
