#include "KorDevices/KorUsb/bront2/VAK_Bront2.h"

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDmxUniverse.h"
#include "runtime/threads/VAK_Thread.h"

namespace {

using Choices = std::vector<VAK_Variant>;

constexpr std::uint8_t kBusyRequest = 38;
constexpr int kBusyPause = 10; // milliseconds
constexpr std::uint64_t kBusyTimeout = 5000;

constexpr char kModes[] = "Mode Enabled";
constexpr char kDefaults[] = "Default Settings";

// From PlayMode::Last on.
constexpr const char* kModeNames[] = {"last Mode",         "Dimmer",           "Scene",           "Color",
                                      "Off (next Dimmer)", "Off (next Scene)", "Off (next Color)"};

VAK_Variant namedMode(PlayMode mode)
{
    if (mode < PlayMode::Last || mode > PlayMode::OffNextColor) return VAK_NamedVariant();
    const int code = static_cast<int>(mode);
    return VAK_NamedVariant(kModeNames[code + 1], code);
}

Choices namedModes(const std::vector<PlayMode>& modes)
{
    Choices choices;
    for (const PlayMode mode : modes)
        choices.push_back(namedMode(mode));
    return choices;
}

// False, with nothing done, for a value that is none of the choices.
bool choose(PlayMode& mode, const std::vector<PlayMode>& choices, const VAK_Variant& value)
{
    bool isNumber = false;
    const auto chosen = static_cast<PlayMode>(value.toInt(&isNumber));
    if (!isNumber || std::find(choices.begin(), choices.end(), chosen) == choices.end()) return false;
    mode = chosen;
    return true;
}

} // namespace

class VAK_Bront2::VAK_Bront2DmxUniverse : public VAK_KorVarnakNxpDmxUniverse
{
public:
    VAK_Bront2DmxUniverse(VAK_Bront2* device, const VAK_DmxCapabilities& capabilities)
        : VAK_Object(device->getProductType() == VAK_Tables::Bront2C ? "VAK_Bront2C" : "VAK_Bront2"),
          VAK_KorVarnakNxpDmxUniverse(0, device, capabilities)
    {
    }
};

VAK_Bront2::VAK_Bront2(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus, KeyAgreement keyAgreement,
                       const Layout& layout)
    : VAK_Object("VAK_Bront2"), VAK_KorVarnakNxpDevice(std::move(transfert), bus, keyAgreement),
      VAK_UsbCsaDevice(this), VAK_UsbIoPortDevice<2>(this), layout(layout)
{
}

std::unique_ptr<VAK_DmxUniverse> VAK_Bront2::makeUniverse(unsigned, const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_Bront2DmxUniverse>(this, capabilities);
}

bool VAK_Bront2::waitWhileBusy()
{
    const VAK_ElapsedTimer timer;
    for (;;) {
        std::uint8_t busy = 0;
        if (!readControlTransfert({kBusyRequest, 0, 0, &busy, sizeof busy})) return false;
        if (busy == 0) return true;
        if (timer.elapsedMilliseconds() >= kBusyTimeout) {
            createError(VAK_TimeOut);
            return false;
        }
        VAK_Thread::sleep(kBusyPause);
    }
}

bool VAK_Bront2::writeParameterBlock(const void* data, std::size_t length)
{
    VAK_MutexLocker locker(this);
    if (!checkTransferReady(false)) return false;
    const std::shared_ptr<VAK_UsbTransfert> channel = getUsbTransfert()->shared_from_this();
    channel->expectRestart();
    if (!VAK_KorVarnakNxpDevice::writeParameterBlock(data, length)) {
        channel->cancelRestart();
        return false;
    }
    close(Restarting);
    return true;
}

bool VAK_Bront2::restartAfterCommit()
{
    VAK_Thread::sleep(getModel().usb.restartDelay);
    if (!reloadUsbTransfert()) return false;
    VAK_Thread::sleep(layout.startTime);
    return true;
}

void VAK_Bront2::onParametersRead()
{
    if (programDecoded && areParametersChanged()) return; // the block was not replaced
    ButtonSettings decoded = settings;
    decodeProgram(decoded);
    programDecoded = true;
    replaceSettings(decoded, -1, false); // not settled: the items show what the device holds
}

void VAK_Bront2::changeSettings(ButtonSettings changed, int id)
{
    changed.settle();
    setParametersChanged();
    replaceSettings(changed, id, true);
}

void VAK_Bront2::replaceSettings(const ButtonSettings& next, int silentId, bool withProgram)
{
    std::vector<VAK_Variant> before(getSettingItemCountIfBuilt());
    for (std::size_t index = 0; index < before.size(); ++index)
        before[index] = getSettingItem(index)->getValue();

    settings = next;
    if (withProgram) encodeProgram();

    // A listener may commit, after which there are other items.
    for (std::size_t index = 0; index < before.size() && index < getSettingItemCountIfBuilt(); ++index) {
        VAK_SettingItem& item = *getSettingItem(index);
        const VAK_Variant value = item.getValue();
        if (value != before[index] && item.getId() != silentId) item.notifyValueChanged(value);
    }
    if (getSettingItemCountIfBuilt() != 0) refreshSettingStates();
}

void VAK_Bront2::addModeItems()
{
    const auto add = [this](ModeItem item, const char* group, const char* name, int type, const auto&... choices) {
        addSettingItem(new VAK_SettingItem(layout.firstModeItem + item, this, group, name, "", type, choices...));
    };
    add(SceneMode, kModes, "Scene Mode", VAK_VariantType::Bool);
    add(DimmerMode, kModes, "Dimmer Mode", VAK_VariantType::Bool);
    add(ColorMode, kModes, "Color Mode", VAK_VariantType::Bool);
    add(SwitchOnMode, kDefaults, "Default Mode After Switch On", VAK_VariantType::Named, Choices());
    add(SwitchOnScene, kDefaults, "Starting Scene After Switch On", VAK_VariantType::Text, sceneChoices(SwitchOnScene));
    add(PowerUpMode, kDefaults, "Default Mode After Power Up", VAK_VariantType::Named, Choices());
    add(PowerUpScene, kDefaults, "Starting Scene After Power Up", VAK_VariantType::Text, sceneChoices(PowerUpScene));
}

void VAK_Bront2::refreshSettingStates()
{
    modeItem(SwitchOnMode).setChoices(namedModes(settings.switchOnChoices()));
    modeItem(PowerUpMode).setChoices(namedModes(settings.powerUpChoices()));
    modeItem(SwitchOnMode).setEnabled(settings.hasOffState());
    modeItem(SwitchOnScene).setEnabled(settings.hasOffState());

    // The last mode can't be switched off.
    const bool single = settings.enabledModes().size() == 1;
    modeItem(SceneMode).setEnabled(!single || !settings.sceneModeEnabled);
    modeItem(DimmerMode).setEnabled(!single || !settings.dimmerModeEnabled);
    modeItem(ColorMode).setEnabled(!single || !settings.colorModeEnabled);
}

ListField VAK_Bront2::sceneField(ModeItem item) const
{
    if (item == PowerUpScene) return {layout.powerUpSceneOffset, 2, 0};
    return {layout.programOffset + ModeProgram::kSwitchOnSceneOffset, 2, -1};
}

Choices VAK_Bront2::sceneChoices(ModeItem item) const
{
    Choices choices;
    if (item == SwitchOnScene) choices.emplace_back("last Scene played");
    for (unsigned scene = 1; scene <= getMaxScenes(); ++scene)
        choices.emplace_back(std::to_string(scene));
    return choices;
}

void VAK_Bront2::readItemValue(int id, VAK_Variant* value)
{
    switch (const auto item = static_cast<ModeItem>(id - layout.firstModeItem)) {
    case SceneMode:
        *value = settings.sceneModeEnabled;
        break;
    case DimmerMode:
        *value = settings.dimmerModeEnabled;
        break;
    case ColorMode:
        *value = settings.colorModeEnabled;
        break;
    case SwitchOnMode:
        *value = namedMode(settings.switchOnMode);
        break;
    case PowerUpMode:
        *value = namedMode(settings.powerUpMode);
        break;
    case SwitchOnScene:
    case PowerUpScene:
        sceneField(item).read(parameters, sceneChoices(item), *value);
        break;
    default:
        VAK_KorVarnakNxpDevice::readItemValue(id, value);
        break;
    }
}

void VAK_Bront2::writeItemValue(int id, const VAK_Variant& value)
{
    ButtonSettings changed = settings;
    switch (const auto item = static_cast<ModeItem>(id - layout.firstModeItem)) {
    case SceneMode:
        changed.setModeEnabled(PlayMode::Scene, value.toBool());
        break;
    case DimmerMode:
        changed.setModeEnabled(PlayMode::Dimmer, value.toBool());
        break;
    case ColorMode:
        changed.setModeEnabled(PlayMode::Color, value.toBool());
        break;
    case SwitchOnMode:
        if (!choose(changed.switchOnMode, settings.switchOnChoices(), value)) return;
        break;
    case PowerUpMode:
        if (!choose(changed.powerUpMode, settings.powerUpChoices(), value)) return;
        break;
    case SwitchOnScene:
    case PowerUpScene:
        if (sceneField(item).write(parameters, sceneChoices(item), value)) setParametersChanged();
        return;
    default:
        return VAK_KorVarnakNxpDevice::writeItemValue(id, value);
    }
    changeSettings(changed, id);
}
