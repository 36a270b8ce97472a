#include "KorDevices/models/bront1/VAK_Bront1.h"

#include "devices/VAK_Bus.h"

#include <utility>

namespace {

using Form = SettingTable::Form;

enum : int {
    StartBlackOutItem = 13,
    LastSceneItem = 16,
    InfraredItem = 19,
    LockItem = 26,
    LockCodeItem = 27,
    BlackOutItem = 29,
    PauseItem = 30,
    PauseDelayItem = 31,
    StopItem = 32,
    StopDelayItem = 33,
    ResetItem = 34,
    ResetDelayItem = 35,
    ForcedFadeItem = 37,
    FadeDurationItem = 38
};

constexpr char kStart[] = "Staring Parameters";
constexpr char kTriggering[] = "Triggering";
constexpr char kFunctions[] = "Function Enable";
constexpr char kTenths[] = " x0.1 sec";

constexpr SettingTable::Row kConfigurationRows[] = {
    {StartBlackOutItem, 0, Form::OnOff, kStart, "BlackOut"},
    {14, 1, Form::OnOff, kStart, "Scene"},
    {15, 1, Form::Number, kStart, "Scene Number", "", 1, 40},
    {LastSceneItem, 30, Form::OnOff, kStart, "Last Scene"},
    {17, 26, Form::OnOff, kStart, "Simulate the last date/time trigger"},
    {18, 13, Form::OnOff, kTriggering, "Time/Calendar"},
    {InfraredItem, 14, Form::Choice, kTriggering, "IR", "", 0, 0, VAK_TobrinSettings::getIrModeChoices},
    {20, 15, Form::OnOff, kTriggering, "Ports"},
    {21, 27, Form::OnOff, kTriggering, "Ports Replay"},
    {22, 28, Form::OnOff, kTriggering, "Ports Binary"},
    {23, 16, Form::OnOff, kTriggering, "RS-232"},
    {24, 17, Form::OnOff, kTriggering, "Ethernet"},
    {25, 31, Form::OnOff, kTriggering, "BlackOut on port 1"},
    {LockItem, 24, Form::OnOff, "Lock", "Lock Enable"},
    {LockCodeItem, 22, Form::Word, "Lock", "Lock Code", "", 0, 65535},
    {28, 29, Form::Choice, "Pages Priority", "Pages Priority", "", 0, 0, VAK_TobrinSettings::getPagesPriorityChoices},
    {BlackOutItem, 2, Form::OnOff, kFunctions, "BlackOut"},
    {PauseItem, 4, Form::OnOff, kFunctions, "Scene Pause"},
    {PauseDelayItem, 3, Form::Number, kFunctions, "Scene Pause Delay", kTenths, 1, 40},
    {StopItem, 6, Form::OnOff, kFunctions, "Scene Stop"},
    {StopDelayItem, 5, Form::Number, kFunctions, "Scene Stop Delay", kTenths, 1, 40},
    {ResetItem, 8, Form::OnOff, kFunctions, "Scene Reset"},
    {ResetDelayItem, 7, Form::Number, kFunctions, "Scene Reset Delay", kTenths, 1, 40},
    {36, 9, Form::OnOff, kFunctions, "Scene Fade"},
    {ForcedFadeItem, 20, Form::OnOff, kFunctions, "Force Scene fade Time"},
    {FadeDurationItem, 20, Form::Duration, kFunctions, "Force Scene fade Time duration", " sec", 1, 24000},
    {39, 10, Form::OnOff, kFunctions, "Dimmer"},
    {40, 25, Form::OffOn, kFunctions, "100% in the middle"},
    {41, 11, Form::OnOff, kFunctions, "Speed"},
    {42, 12, Form::OnOff, kFunctions, "Color"},
    {43, 18, Form::OnOff, kFunctions, "Set Time/Date"},
    {44, 19, Form::OnOff, kFunctions, "Set IR keys"},
    {45, 32, Form::OnOff, kFunctions, "Savedimmer/speed/color change"},
    {46, 33, Form::OnOff, kFunctions, "Disable \"SELECT functions\""},
};

// The firmware's own values while it has no file.
std::vector<std::uint8_t> defaultConfiguration()
{
    return {0, 0, 1, 5, 1, 20,          1,         5, 1, 1, 1, 1, 1, 1, 0, 1, 1,
            1, 1, 1, 0, 0, 8162 & 0xFF, 8162 >> 8, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0};
}

// The second item can be used only while the first is on.
constexpr std::pair<int, int> kDependentItems[] = {
    {LockItem, LockCodeItem},  {BlackOutItem, StartBlackOutItem}, {PauseItem, PauseDelayItem},
    {StopItem, StopDelayItem}, {ResetItem, ResetDelayItem},
};

} // namespace

VAK_Bront1::VAK_Bront1(bool startsWithLastScene)
    : VAK_Object("VAK_Bront1"), TobrinModel({SettingTable(kConfigurationRows), defaultConfiguration(), InfraredItem,
                                             ForcedFadeItem, FadeDurationItem}),
      startsWithLastScene(startsWithLastScene)
{
}

void VAK_Bront1::buildSettings()
{
    addClockItems();
    addEthernetItems(false);
    addNameItem();
    addSettingItem(new VAK_SettingItem(PasswordItem, this, "Miscellaneous", "Password", "", VAK_VariantType::Text));
    addConfigurationItems(startsWithLastScene ? -1 : LastSceneItem);
    if (getBusType() == VAK_UsbBus) return;
    enableItem(NameItem, false);
    for (const SettingTable::Row& row : kConfigurationRows)
        enableItem(row.id, false);
}

void VAK_Bront1::enableItem(int id, bool enabled)
{
    TobrinModel::enableItem(id, enabled && getBusType() == VAK_UsbBus);
}

void VAK_Bront1::readItemValue(int id, VAK_Variant* value)
{
    if (!updateParameters(true) && !getModel().parameters.settings.contains(id)) return;
    if (id == PasswordItem)
        *value = getPasswordParameter();
    else
        TobrinModel::readItemValue(id, value);
}

void VAK_Bront1::writeItemValue(int id, const VAK_Variant& value)
{
    if (id == PasswordItem) return setPasswordParameter(value.toString());

    TobrinModel::writeItemValue(id, value);
    for (const auto& [master, dependent] : kDependentItems)
        if (id == master) enableItem(dependent, value.toBool());
    if (id == BlackOutItem && !value.toBool()) getSettingItemById(StartBlackOutItem)->setValue(false, true);
}
