#include "KorDevices/models/kavel7/VAK_Kavel7Model.h"

namespace {

using Form = SettingTable::Form;

enum : int { InfraredItem = 18, ForcedFadeItem = 24, FadeDurationItem = 25 };

constexpr char kStart[] = "Staring Parameters";
constexpr char kTriggering[] = "Triggering";
constexpr char kFunctions[] = "Function Enable";

// Three pairs of items share a field; byte 9 belongs to none.
constexpr SettingTable::Row kConfigurationRows[] = {
    {13, 0, Form::OnOff, kStart, "Scene"},
    {14, 0, Form::Number, kStart, "Scene Number", "", 1, 40},
    {15, 12, Form::OnOff, kStart, "Last Scene"},
    {16, 8, Form::OnOff, kStart, "Simulate the last date/time trigger"},
    {17, 3, Form::OnOff, kTriggering, "Time/Calendar"},
    {InfraredItem, 4, Form::Choice, kTriggering, "IR", "", 0, 0, VAK_TobrinSettings::getIrModeChoices},
    {19, 5, Form::OnOff, kTriggering, "Ports"},
    {20, 8, Form::OnOff, kTriggering, "Ports Replay"},
    {21, 10, Form::OnOff, kTriggering, "Ports Binary"},
    {22, 11, Form::Choice, "Pages Priority", "Pages Priority", "", 0, 0, VAK_TobrinSettings::getPagesPriorityChoices},
    {23, 1, Form::OnOff, kFunctions, "Scene Fade"},
    {ForcedFadeItem, 6, Form::OnOff, kFunctions, "Force Scene fade Time"},
    {FadeDurationItem, 6, Form::Duration, kFunctions, "Force Scene fade Time duration", " sec", 1, 24000},
    {26, 2, Form::OnOff, kFunctions, "Dimmer"},
};

} // namespace

VAK_Kavel7Model::VAK_Kavel7Model()
    : VAK_Object("VAK_Kavel7Model"), TobrinModel({SettingTable(kConfigurationRows),
                                                  {1, 1, 1, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0},
                                                  InfraredItem,
                                                  ForcedFadeItem,
                                                  FadeDurationItem})
{
}

void VAK_Kavel7Model::buildSettings()
{
    addClockItems();
    addEthernetItems(false);
    addNameItem();
    addConfigurationItems();
}
