#include "KorDevices/KorUsb/bront2/VAK_Bront2AC.h"

namespace {

enum : int {
    OnOffItem = 13,
    ChangeModeItem = 14,
    HoldTimeItem = 15,
    FirstModeItem = 16,
    DimmerRangeItem = 23,
    ColorModeItem = 24,
    SceneValuesItem = 25,
    PortFunctionItem = 26
};

constexpr std::uint16_t kFirstVersionWithColorMode = 0x0112;
constexpr char kButton[] = "ON / OFF / Mode button";

std::vector<VAK_Variant> gestureChoices()
{
    return SettingTable::numbered({"Short Touch", "Touch and Hold", "Disabled"});
}

} // namespace

VAK_Bront2AC::VAK_Bront2AC(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus, KeyAgreement keyAgreement,
                           std::size_t powerUpSceneOffset, std::size_t programOffset)
    : VAK_Object("VAK_Bront2"), VAK_Bront2(std::move(transfert), bus, keyAgreement,
                                           {FirstModeItem, powerUpSceneOffset, programOffset, /*startTime*/ 200})
{
}

PortFunction VAK_Bront2AC::getPortFunction() const
{
    VAK_Variant choice;
    getModel().parameters.settings.read(PortFunctionItem, parameters, choice);
    bool known = false;
    const int code = choice.toInt(&known);
    return known ? static_cast<PortFunction>(code) : PortFunction::Toggle; // which is what the templates do
}

void VAK_Bront2AC::buildSettings()
{
    const auto addField = [this](int id) { getModel().parameters.settings.addItem(id, *this, this); };
    addNameItem();
    addSettingItem(
        new VAK_SettingItem(OnOffItem, this, kButton, "ON To OFF", "", VAK_VariantType::Named, gestureChoices()));
    addSettingItem(
        new VAK_SettingItem(ChangeModeItem, this, kButton, "Change Mode", "", VAK_VariantType::Text, gestureChoices()));
    addField(HoldTimeItem);
    addModeItems();
    addField(DimmerRangeItem);
    addField(SceneValuesItem);
    if (getFirmwareVersion() >= kFirstVersionWithColorMode) addField(ColorModeItem);
    addField(PortFunctionItem);
    refreshSettingStates();
}

void VAK_Bront2AC::refreshSettingStates()
{
    VAK_Bront2::refreshSettingStates();
    const ButtonSettings& current = getButtonSettings();
    const bool holds =
        current.onOffButton == Gesture::TouchAndHold || current.changeModeButton == Gesture::TouchAndHold;
    getSettingItemById(HoldTimeItem)->setEnabled(holds);
}

void VAK_Bront2AC::readItemValue(int id, VAK_Variant* value)
{
    if (id != OnOffItem && id != ChangeModeItem) return VAK_Bront2::readItemValue(id, value);
    const Gesture gesture = id == OnOffItem ? getButtonSettings().onOffButton : getButtonSettings().changeModeButton;
    *value = gestureChoices()[static_cast<std::size_t>(gesture)];
}

void VAK_Bront2AC::writeItemValue(int id, const VAK_Variant& value)
{
    if (id != OnOffItem && id != ChangeModeItem) {
        VAK_Bront2::writeItemValue(id, value);
        if (id == PortFunctionItem && getProgram().isRecognised()) encodeProgram();
        return;
    }
    bool isNumber = false;
    const auto gesture = static_cast<Gesture>(value.toInt(&isNumber));
    if (!isNumber || gesture < Gesture::ShortTouch || gesture > Gesture::Disabled) return;
    ButtonSettings changed = getButtonSettings();
    if (id == OnOffItem)
        changed.setOnOffButton(gesture);
    else
        changed.setChangeModeButton(gesture);
    changeSettings(changed, id);
}
