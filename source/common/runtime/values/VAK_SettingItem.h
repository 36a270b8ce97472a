#pragma once

#include "runtime/VAK_Listener.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_Object.h"
#include "runtime/values/VAK_SettingItemChanger.h"
#include "runtime/values/VAK_Variant.h"

#include <atomic>
#include <memory>
#include <string>
#include <vector>

// Describes one setting of a device: where and how it is shown, its type, and its range or its choices. The value
// itself stays with the device, which is the item's VAK_SettingItemChanger. Range, choices and enabled state tell the
// user interface what makes sense; any value is handed on to the device. Owned by the device's settings interface. One
// thread at a time changes an item; listeners run on that thread. A listener may commit, which can remove the item: it
// lives until its listeners were told.
class VAK_SettingItem : public virtual VAK_Object, public std::enable_shared_from_this<VAK_SettingItem>
{
public:
    class Listener : public VAK_Listener
    {
    public:
        virtual ~Listener() = default;
        virtual void valueChanged(VAK_SettingItem* item, const VAK_Variant& value) = 0;
        virtual void rangeChanged(VAK_SettingItem* item, const VAK_Variant& minimum, const VAK_Variant& maximum) = 0;
        virtual void enabledChanged(VAK_SettingItem* item, bool enabled) = 0;
        virtual void choicesChanged(VAK_SettingItem* item, const std::vector<VAK_Variant>& choices) = 0;
        virtual void itemRemoved(VAK_SettingItem* item) = 0;
    };

    VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group, const std::string& name,
                    const std::string& unit, int type);
    VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group, const std::string& name,
                    const std::string& unit, int type, const VAK_Variant& minimum, const VAK_Variant& maximum);
    VAK_SettingItem(int id, VAK_SettingItemChanger* changer, const std::string& group, const std::string& name,
                    const std::string& unit, int type, const std::vector<VAK_Variant>& choices);
    VAK_SettingItem(const VAK_SettingItem&) = delete;
    VAK_SettingItem& operator=(const VAK_SettingItem&) = delete;

    int getId() const { return id; }
    std::string getGroup() const { return group; }
    std::string getName() const { return name; }
    std::string getUnit() const { return unit; }
    std::string getHelpText() const { return helpText; }
    int getType() const { return type; }
    VAK_Variant getMinimum() const { return minimum; }
    VAK_Variant getMaximum() const { return maximum; }
    const std::vector<VAK_Variant>& getChoices() const { return choices; }
    std::vector<VAK_Variant>& getChoices() { return choices; }
    bool hasChoices() const { return withChoices; }
    bool hasRange() const { return withRange; }
    bool isEnabled() const { return enabled; }

    // Invalid when the device doesn't know the setting or can't read it.
    VAK_Variant getValue() const;

    // With `onlyIfChanged`, a value equal to the current one is neither written nor announced.
    void setValue(const VAK_Variant& value, bool onlyIfChanged);
    void setMinimum(const VAK_Variant& minimum);
    void setMaximum(const VAK_Variant& maximum);
    void setEnabled(bool enabled);
    void setChoices(const std::vector<VAK_Variant>& choices);
    void setHelpText(const std::string& text) { helpText = text; }

    void addListener(Listener* listener);
    void removeListener(Listener* listener);
    void notifyValueChanged(const VAK_Variant& value);
    void notifyRangeChanged(const VAK_Variant& minimum, const VAK_Variant& maximum);
    void notifyEnabledChanged(bool enabled);
    void notifyChoicesChanged(const std::vector<VAK_Variant>& choices);
    void notifyRemoved();

private:
    void tellRemoval();
    template <class Operation>
    void withListeners(Operation operation);
    template <class Callback, class... Arguments>
    void notify(Callback callback, const Arguments&... arguments);

    VAK_ListenerManager<Listener> listeners;
    std::atomic<bool> removalDue{false}; // the listeners are still to be told
    const std::string group;
    const std::string name;
    const std::string unit;
    std::string helpText;
    const int type;
    const int id;
    const bool withChoices = false;
    const bool withRange = false;
    bool enabled = true;
    VAK_Variant minimum;
    VAK_Variant maximum;
    std::vector<VAK_Variant> choices;
    VAK_SettingItemChanger* const changer;
};
