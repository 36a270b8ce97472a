#include "KorDevices/models/KorModel.h"

#include "devices/kor/VAK_KorEthernetInterface.h"
#include "devices/kor/VAK_KorRtc.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Error.h"

#include <algorithm>
#include <iterator>

using BlockWrite = ModelDescription::BlockWrite;
using Restart = ModelDescription::Restart;

KorModel::KorModel(const ModelDescription& model)
    : VAK_Object("KorModel"), DescribedDevice(model), parameters(model.parameters.size)
{
}

bool KorModel::updateParameters(bool)
{
    VAK_MutexLocker locker(this);
    if (areParametersRead()) return true;
    if (!loadParameterBlock(parameters.data(), getParameterReadSize())) return false;
    if (getModel().parameters.mayBeErased) clearErasedParameters();
    onParametersRead();
    return true;
}

std::uint64_t KorModel::readStorageSize()
{
    VAK_MutexLocker locker(this);
    if (!updateParameters(true)) return 0;
    const ModelDescription::ParameterBlock& block = getModel().parameters;
    const std::uint64_t units =
        block.storageSizeOffset ? readLowByteFirst(&parameters[block.storageSizeOffset], sizeof(std::uint32_t)) : 0;
    if (units == 0) createError(VAK_NoDeviceMemory);
    return units * block.storageSizeUnit;
}

bool KorModel::commitSettings()
{
    const ModelDescription::Commit& commit = getModel().commit;
    if (commit.write == BlockWrite::Unsupported) {
        createError(VAK_NotSupported);
        return false;
    }
    PendingChanges& pending = getPendingChanges();
    {
        VAK_MutexLocker locker(this);
        if (commit.write == BlockWrite::Always || areParametersChanged()) {
            if (!writeParameters(parameters.data(), parameters.size())) return false;
            pending.restart = true;
        }
        if (!commitFiles(pending.restart)) return false;
    }
    const bool restarts =
        commit.restart == Restart::Always || (commit.restart == Restart::AfterWriting && pending.restart);
    if (restarts && !restartAfterCommit()) return false;
    pending.restart = false;
    return true;
}

bool KorModel::reloadSettings()
{
    VAK_MutexLocker locker(this); // the playback may open the device again, which makes the items anew
    reloadFiles();
    return DescribedDevice::reloadSettings();
}

void KorModel::readItemValue(int id, VAK_Variant* value)
{
    if (id == NameItem)
        *value = getNameParameter();
    else
        getModel().parameters.settings.read(id, parameters, *value);
}

void KorModel::writeItemValue(int id, const VAK_Variant& value)
{
    if (id == NameItem)
        setNameParameter(value.toString());
    else if (getModel().parameters.settings.write(id, parameters, value) ||
             getModel().commit.write == BlockWrite::AfterAnyItem)
        setParametersChanged();
}

void KorModel::addNameItem()
{
    addSettingItem(new VAK_SettingItem(NameItem, this, "Miscellaneous", "Name", "", VAK_VariantType::Text));
}

void KorModel::addClockItems()
{
    if (auto* clock = dynamic_cast<VAK_KorRtc*>(this)) clock->addRtcSettingItems(this);
}

void KorModel::addEthernetItems(bool withMac)
{
    if (auto* port = dynamic_cast<VAK_KorEthernetInterface*>(this)) port->buildSettings(withMac);
}

void KorModel::storeDmxTiming(unsigned universe, const VAK_DmxTimingRecord& timing)
{
    const ModelDescription::ParameterBlock& block = getModel().parameters;
    if (block.dmxTimingOffset == 0 || universe >= getUniverseCount()) return;

    const std::uint16_t values[] = {timing.frameSpacing, timing.breakTime, timing.markAfterBreak, timing.interSlotTime};
    const std::size_t first = block.storesFrameSpacing ? 0 : 1;
    constexpr std::size_t valueSize = sizeof values[0];
    std::uint8_t* field = &parameters[block.dmxTimingOffset + universe * (std::size(values) - first) * valueSize];
    for (std::size_t index = first; index < std::size(values); ++index, field += valueSize)
        writeLowByteFirst(field, valueSize, values[index]);
    setParametersChanged();
}
