#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDevice.h"

#include "KorDevices/KorUsb/varnak/VAK_KorVarnakNxpDmxUniverse.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "cryptography/VAK_KorCryptography.h"
#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_Error.h"

namespace {

constexpr std::uint64_t kLastBuildWithoutProtocolQuery = 1384942220; // 2013-11-20
constexpr std::uint16_t kNoUniverse = 0xFFFF;

} // namespace

VAK_KorVarnakNxpDevice::VAK_KorVarnakNxpDevice(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus,
                                               KeyAgreement keyAgreement)
    : VAK_Object("VAK_KorVarnakNxpDevice"), VAK_KorUsbDevice(std::move(transfert), bus), keyAgreement(keyAgreement)
{
}

bool VAK_KorVarnakNxpDevice::hasRecentBuild()
{
    return static_cast<std::uint64_t>(getFirmwareBuildTime()) > kLastBuildWithoutProtocolQuery;
}

bool VAK_KorVarnakNxpDevice::readParameterBlock(void* buffer, std::size_t length)
{
    VAK_MutexLocker locker(this);
    if (readControlData(kParametersRequest, 0, static_cast<std::uint32_t>(length), buffer)) return true;
    handleLastUsbError();
    return false;
}

bool VAK_KorVarnakNxpDevice::supportsUniverseModeRequest()
{
    VAK_MutexLocker locker(this);
    if (hasUniverseModeRequest) return *hasUniverseModeRequest;
    if (writeControlTransfert({VAK_KorVarnakNxpDmxUniverse::kModeRequest, kNoUniverse, 0, nullptr, 0})) {
        hasUniverseModeRequest = true;
    } else if (lastError() == VAK_UsbPipeError || lastError() == VAK_NoError) {
        createError(VAK_NoError);
        hasUniverseModeRequest = false;
    } else {
        handleLastUsbError();
    }
    return hasUniverseModeRequest.value_or(false);
}

bool VAK_KorVarnakNxpDevice::initialize(bool full)
{
    VAK_MutexLocker locker(this);
    hasUniverseModeRequest.reset(); // the firmware may be another one now
    if (!identify(full)) return false;
    // Before the device is told anything, so that it goes on playing its own show.
    if (full && keyAgreement != KeyAgreement::Never && !VAK_MakerData::mayUseKeys()) {
        logError("[VAK_KorVarnakNxpDevice::initialize]this program does not carry the interface's keys");
        createError(VAK_MakerDataMissing);
        return false;
    }
    return (!full || agreeSessionKey(KeyAgreement::BeforeChecks)) && VAK_KorUsbDevice::initialize(full);
}

bool VAK_KorVarnakNxpDevice::startOutput()
{
    frameLost = false;
    return agreeSessionKey(KeyAgreement::BeforeLiveDmx) && setMode(LiveDmx) &&
           agreeSessionKey(KeyAgreement::AfterLiveDmx);
}

bool VAK_KorVarnakNxpDevice::agreeSessionKey(KeyAgreement moment)
{
    if (moment != keyAgreement || getCipher().negotiateSessionKey()) return true;
    handleLastUsbError();
    return false;
}

std::unique_ptr<VAK_DmxUniverse> VAK_KorVarnakNxpDevice::makeUniverse(unsigned index,
                                                                      const VAK_DmxCapabilities& capabilities)
{
    return std::make_unique<VAK_KorVarnakNxpDmxUniverse>(index, this, capabilities);
}

bool VAK_KorVarnakNxpDevice::onAsynchonousTransfertDone(std::uint8_t endpoint, std::int32_t status, std::uint32_t count)
{
    for (unsigned index = 0; index < getUniverseCount(); ++index)
        if (!static_cast<VAK_KorVarnakNxpDmxUniverse*>(getUniverse(index))->onTransfertDone(endpoint, status, count))
            status = VAK_InputOutputError;
    return VAK_KorUsbDevice::onAsynchonousTransfertDone(endpoint, status, count);
}

std::vector<VAK_Variant> VAK_KorVarnakNxpDevice::getStartingSceneChoices()
{
    std::vector<VAK_Variant> choices;
    if (hasInterface(VAK_RtcInterfaceId)) choices.emplace_back("Last scene played");
    if (hasInterface(VAK_ComputedStandAloneInterfaceId))
        for (const auto scenes = createSceneIndex(); scenes->hasNext(); scenes->advance())
            choices.emplace_back(scenes->currentName().toStdString());
    return choices;
}

void VAK_KorVarnakNxpDevice::addStartingSceneSettings()
{
    if (getModel().parameters.startingScene.offset == 0) return;
    addSettingItem(new VAK_SettingItem(StartingSceneItem, this, "Starting parameter", "Starting Scene", "",
                                       VAK_VariantType::Text, getStartingSceneChoices()));
}

void VAK_KorVarnakNxpDevice::readItemValue(int id, VAK_Variant* value)
{
    const ListField& scene = getModel().parameters.startingScene;
    if (id == StartingSceneItem && scene.offset != 0)
        scene.read(parameters, getStartingSceneChoices(), *value);
    else
        VAK_KorUsbDevice::readItemValue(id, value);
}

void VAK_KorVarnakNxpDevice::writeItemValue(int id, const VAK_Variant& value)
{
    const ListField& scene = getModel().parameters.startingScene;
    if (id != StartingSceneItem || scene.offset == 0)
        VAK_KorUsbDevice::writeItemValue(id, value);
    else if (scene.write(parameters, getStartingSceneChoices(), value))
        setParametersChanged();
}
