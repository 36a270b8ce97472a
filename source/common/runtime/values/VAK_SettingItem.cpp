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
    const std::shared_ptr<VAK_SettingItem> kept = weak_from_this().lock(); // see notify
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

// Whatever takes the listeners' lock may have kept another thread from telling them of the item's removal.
template <class Operation>
void VAK_SettingItem::withListeners(Operation operation)
{
    const std::shared_ptr<VAK_SettingItem> kept = weak_from_this().lock();
    operation();
    tellRemoval();
}

void VAK_SettingItem::addListener(Listener* listener)
{
    withListeners([&] { listeners.addListener(listener); });
}

void VAK_SettingItem::removeListener(Listener* listener)
{
    withListeners([&] { listeners.removeListener(listener); });
}

template <class Callback, class... Arguments>
void VAK_SettingItem::notify(Callback callback, const Arguments&... arguments)
{
    withListeners([&] { listeners.notify(callback, this, arguments...); });
}

void VAK_SettingItem::notifyValueChanged(const VAK_Variant& value)
{
    notify(&Listener::valueChanged, value);
}

void VAK_SettingItem::notifyRangeChanged(const VAK_Variant& newMinimum, const VAK_Variant& newMaximum)
{
    notify(&Listener::rangeChanged, newMinimum, newMaximum);
}

void VAK_SettingItem::notifyEnabledChanged(bool newEnabled)
{
    notify(&Listener::enabledChanged, newEnabled);
}

void VAK_SettingItem::notifyChoicesChanged(const std::vector<VAK_Variant>& newChoices)
{
    notify(&Listener::choicesChanged, newChoices);
}

void VAK_SettingItem::notifyRemoved()
{
    removalDue = true;
    tellRemoval();
}

// A device removes its items with its lock held, for which a listener on another thread may wait. That thread then
// tells of the removal when the listener has returned.
void VAK_SettingItem::tellRemoval()
{
    while (removalDue && listeners.tryLock()) {
        if (removalDue.exchange(false)) listeners.notify(&Listener::itemRemoved, this);
        listeners.unlock();
    }
}
