#include "KorDevices/KorUsb/bront2/VAK_Bront2B.h"

#include "KorDevices/models/bront2/Bront2Models.h"

namespace {

enum : int { OffModeItem = 13, FirstModeItem = 14 };

} // namespace

VAK_Bront2B::VAK_Bront2B(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront2B"), KorModel(Models::kBront2B),
      VAK_Bront2(std::move(transfert), bus, KeyAgreement::BeforeLiveDmx,
                 {FirstModeItem, /*powerUpSceneOffset*/ 84, /*programOffset*/ 98, /*startTime*/ 100}),
      VAK_UsbKorDhRsaCryptography<512>(*this, getModel().productType)
{
}

void VAK_Bront2B::buildSettings()
{
    if (!hasSettings()) return;
    addNameItem();
    addSettingItem(new VAK_SettingItem(OffModeItem, this, "Mode Enabled", "Off Mode", "", VAK_VariantType::Bool));
    addModeItems();
    getModel().parameters.settings.addItems(*this, this);
    refreshSettingStates();
}

void VAK_Bront2B::readItemValue(int id, VAK_Variant* value)
{
    if (id == OffModeItem)
        *value = getButtonSettings().hasOffState();
    else
        VAK_Bront2::readItemValue(id, value);
}

void VAK_Bront2B::writeItemValue(int id, const VAK_Variant& value)
{
    if (id != OffModeItem) return VAK_Bront2::writeItemValue(id, value);
    ButtonSettings changed = getButtonSettings();
    changed.setOnOffButton(value.toBool() ? Gesture::TouchAndHold : Gesture::Disabled);
    changeSettings(changed, id);
}
