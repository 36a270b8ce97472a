#include "KorDevices/KorUsb/kavel7/VAK_Kavel7Model.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/settings/SettingTable.h"
#include "devices/kor/VAK_KorRtc.h"

#include <cstring>
#include <utility>

namespace {

using Form = SettingTable::Form;

enum ItemId : int { NameItem = 0, InfraredItem = 18, ForcedFadeItem = 24, FadeDurationItem = 25 };

constexpr std::size_t kDmxTimingOffset = 72; // in the parameter block, a record for each universe
constexpr std::size_t kInfraredOffset = 4;   // in the configuration
constexpr std::size_t kFadeTimeOffset = 6;

constexpr SettingTable::Row kParameterRows[] = {
    {VAK_KorRtc::SummerDstItem, 40, Form::DayMonth}, {VAK_KorRtc::WinterDstItem, 42, Form::DayMonth},
    {VAK_KorRtc::TimeZoneItem, 48, Form::Int},       {VAK_KorRtc::LatitudeItem, 56, Form::Double},
    {VAK_KorRtc::LongitudeItem, 64, Form::Double},
};
constexpr SettingTable kParameterTable(kParameterRows);

constexpr char kStart[] = "Staring Parameters";
constexpr char kTriggering[] = "Triggering";
constexpr char kFunctions[] = "Function Enable";

// Two pairs of items share a byte; byte 9 belongs to none.
constexpr SettingTable::Row kConfigurationRows[] = {
    {13, 0, Form::OnOff, kStart, "Scene"},
    {14, 0, Form::Number, kStart, "Scene Number", "", 1, 40},
    {15, 12, Form::OnOff, kStart, "Last Scene"},
    {16, 8, Form::OnOff, kStart, "Simulate the last date/time trigger"},
    {17, 3, Form::OnOff, kTriggering, "Time/Calendar"},
    {InfraredItem, kInfraredOffset, Form::Choice, kTriggering, "IR", "", 0, 0, VAK_TobrinSettings::getIrModeChoices},
    {19, 5, Form::OnOff, kTriggering, "Ports"},
    {20, 8, Form::OnOff, kTriggering, "Ports Replay"},
    {21, 10, Form::OnOff, kTriggering, "Ports Binary"},
    {22, 11, Form::Choice, "Pages Priority", "Pages Priority", "", 0, 0, VAK_TobrinSettings::getPagesPriorityChoices},
    {23, 1, Form::OnOff, kFunctions, "Scene Fade"},
    {ForcedFadeItem, kFadeTimeOffset, Form::OnOff, kFunctions, "Force Scene fade Time"},
    {FadeDurationItem, kFadeTimeOffset, Form::Duration, kFunctions, "Force Scene fade Time duration", " sec", 1, 24000},
    {26, 2, Form::OnOff, kFunctions, "Dimmer"},
};
constexpr SettingTable kConfigurationTable(kConfigurationRows);

} // namespace

VAK_Kavel7Model::VAK_Kavel7Model(std::size_t parameterBlockSize)
    : VAK_Object("VAK_Kavel7Model"), VAK_TobrinSettings(this), parameters(parameterBlockSize),
      configuration(this, {1, 1, 1, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0})
{
}

std::string VAK_Kavel7Model::getSvgPicture()
{
    return DevicePictures::kKavel;
}

void VAK_Kavel7Model::buildSettings()
{
    if (auto* clock = dynamic_cast<VAK_KorRtc*>(this)) clock->addRtcSettingItems(this);
    addSettingItem(new VAK_SettingItem(NameItem, this, "Miscellaneous", "Name", "", VAK_VariantType::Text));
    kConfigurationTable.addItems(*this, this);
    if (configuration.isLoaded()) showForcedFade();
}

bool VAK_Kavel7Model::updateParameters(bool)
{
    VAK_MutexLocker locker(this);
    if (areParametersRead()) return true;
    if (!loadParameterBlock(parameters.data(), parameters.size())) return false;
    clearErasedParameters();
    return true;
}

bool VAK_Kavel7Model::commitSettings()
{
    bool written = false;
    {
        VAK_MutexLocker locker(this);
        if (areParametersChanged()) {
            if (!writeParameters(parameters.data(), parameters.size())) return false;
            restartDue = true;
        }
        if (!configuration.commit(restartDue) || !commitIrFile(restartDue)) return false;
        written = std::exchange(restartDue, false);
    }
    // Nobody waits for the device's lock meanwhile.
    return !written || restart(false, true);
}

bool VAK_Kavel7Model::reloadSettings()
{
    configuration.forget();
    forgetIrFile();
    ensureConfigurationLoaded();
    return VAK_KorDmxDevice::reloadSettings();
}

void VAK_Kavel7Model::storeDmxTiming(unsigned universe, const VAK_DmxTimingRecord& timing)
{
    std::memcpy(parameters.data() + kDmxTimingOffset + universe * sizeof timing, &timing, sizeof timing);
    setParametersChanged();
}

void VAK_Kavel7Model::ensureConfigurationLoaded()
{
    if (configuration.load()) showForcedFade();
}

void VAK_Kavel7Model::showForcedFade()
{
    getSettingItemById(FadeDurationItem)->setEnabled(isFadeForced());
}

bool VAK_Kavel7Model::isFadeForced() const
{
    const std::vector<std::uint8_t>& bytes = configuration.getBytes();
    return bytes[kFadeTimeOffset] != 0 || bytes[kFadeTimeOffset + 1] != 0;
}

void VAK_Kavel7Model::readItemValue(int id, VAK_Variant* value)
{
    if (id == NameItem) {
        *value = getNameParameter();
        return;
    }
    if (kParameterTable.read(id, parameters, *value)) return;

    ensureConfigurationLoaded();
    switch (id) {
    case InfraredItem:
        if (configuration.getBytes()[kInfraredOffset] == 0)
            *value = getIrModeChoice(IrDisabled);
        else
            *value = getIrModeChoice(isDefaultIrFileInstalled() ? IrDefault : IrCustom);
        break;
    case ForcedFadeItem:
        *value = isFadeForced();
        break;
    default:
        kConfigurationTable.read(id, configuration.getBytes(), *value);
        break;
    }
}

void VAK_Kavel7Model::writeItemValue(int id, const VAK_Variant& value)
{
    if (id == NameItem)
        setNameParameter(value.toString());
    else if (!kParameterTable.write(id, parameters, value))
        writeConfiguration(id, value);
    setParametersChanged();
}

void VAK_Kavel7Model::writeConfiguration(int id, const VAK_Variant& value)
{
    ensureConfigurationLoaded();
    switch (id) {
    case InfraredItem: {
        const int irMode = value.toInt();
        if (irMode < IrDisabled || irMode > IrCustom) return;
        configuration.getBytes()[kInfraredOffset] = irMode != IrDisabled;
        setDefaultIrFile(irMode == IrDefault);
        configuration.setChanged();
        break;
    }
    case ForcedFadeItem:
        forceFade(value.toBool());
        break;
    default:
        if (kConfigurationTable.write(id, configuration.getBytes(), value)) configuration.setChanged();
        break;
    }
}

void VAK_Kavel7Model::forceFade(bool forced)
{
    if (forced) {
        getSettingItemById(FadeDurationItem)->setValue(1, true);
    } else {
        kConfigurationTable.write(FadeDurationItem, configuration.getBytes(), 0);
        configuration.setChanged();
    }
    getSettingItemById(FadeDurationItem)->setEnabled(forced);
}
