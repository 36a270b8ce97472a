#include "KorDevices/KorNet/session/VAK_KorNetDmxUniverse.h"

#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "runtime/VAK_Error.h"

#include <algorithm>

namespace {

bool isInput(int mode)
{
    return mode == VAK_DmxUniverse::Input || mode == VAK_DmxUniverse::InputEvents;
}

bool refuseInThisMode()
{
    createError(VAK_UsageError);
    return false;
}

} // namespace

VAK_KorNetDmxUniverse::VAK_KorNetDmxUniverse(unsigned index, VAK_KorNetDevice& device,
                                             const VAK_DmxCapabilities& capabilities)
    : VAK_Object("VAK_KorNetDmxUniverse"), VAK_DmxUniverse(capabilities), device(device), index(index)
{
}

bool VAK_KorNetDmxUniverse::sendDmx(const VAK_DmxSecurisedBuffer& frame)
{
    if (!device.checkLive()) return false;
    if (getMode() != Output) return refuseInThisMode();
    if (device.isTransferringFile()) {
        createError(VAK_TryAgain);
        ++skippedCount;
        return true;
    }
    std::uint8_t levels[KorNet::kMostLevels];
    const unsigned count = frame.getValues(levels, std::min(getChannelCount(), frame.size()));
    if (!device.sendDatagram(makeDatagram(levels, count))) return false;
    ++frameCount;
    return true;
}

KorNet::DmxDatagram VAK_KorNetDmxUniverse::makeDatagram(const std::uint8_t* levels, std::size_t count)
{
    return KorNet::makeDmxOut(device.getFamily(), index, levels, count);
}

bool VAK_KorNetDmxUniverse::getDmxIn(VAK_DmxSecurisedBuffer& frame)
{
    if (!device.checkLive()) return false;
    if (getMode() != Input) return refuseInThisMode();
    VAK_MutexLocker locker(inputMutex);
    frame = dmxIn;
    return true;
}

bool VAK_KorNetDmxUniverse::setMode(int wanted)
{
    VAK_MutexLocker locker(device);
    if (!device.checkLive()) return false;
    // Whether listeners hear of the input is the host's own affair.
    if (wanted != mode && !(isInput(wanted) && isInput(mode))) {
        KorNet::Bytes record = KorNet::makeRecord(device.getFamily(), KorNet::Command::UniverseMode);
        KorNet::putNumber(record, 10, 2, index);
        KorNet::putNumber(record, 12, 2, isInput(wanted) ? Input : wanted);
        if (!device.sendCommand(record)) return false;
    }
    mode = wanted;
    return true;
}

void VAK_KorNetDmxUniverse::onDmxIn(const KorNet::DmxIn& input)
{
    const int present = getMode();
    if (!device.isOpen() || device.getMode() != VAK_KorNetDevice::LiveDmx || !isInput(present)) return;
    {
        VAK_MutexLocker locker(inputMutex);
        dmxIn.setValues(input.levels, input.count);
    }
    ++frameCount;
    // Only this thread writes the frame.
    if (present == InputEvents) dispatchDmxIn(&device, static_cast<int>(index), 0, dmxIn);
}

KorNetOutputUniverse::KorNetOutputUniverse(unsigned index, VAK_KorNetDevice& device,
                                           const VAK_DmxCapabilities& capabilities)
    : VAK_Object("KorNetOutputUniverse"), VAK_KorNetDmxUniverse(index, device, capabilities)
{
}

bool KorNetOutputUniverse::getDmxIn(VAK_DmxSecurisedBuffer&)
{
    return refuseInThisMode();
}
