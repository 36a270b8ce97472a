/*
 * Narrows the general Ethernet firmware device to what a Bront3A can do: restart and update first
 * compare a build time or a version with a threshold, and go on to the base class only beyond it.
 */
#include "KorDevices/KorNet/bront3/VAK_Bront3ANet.h"

#include "KorDevices/models/bront3/Bront3Models.h"

namespace {

constexpr std::int64_t kLastBuildWithoutRestart = 1361439941;
constexpr std::uint16_t kFirstFirmware = 0x0100;
constexpr std::uint16_t kFirstWithProtocolVersion = 0x0103;

} // namespace

VAK_Bront3ANet::VAK_Bront3ANet(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Bront3ANet"), KorModel(Models::kBront3A), VAK_KorRtc(this), VAK_KorNetFirmware(bus, record),
      VAK_KorNetRtc(this), remoteControl(*this, RemoteControlProtocol::bront3A())
{
    // Passed on with its busy flag as received, unlike in the Bront1 constructor, which clears it.
    takeFirstAnswer(record);
}

bool VAK_Bront3ANet::hasFirmwareFeature()
{
    return getFirmwareBuildTime() > kLastBuildWithoutRestart;
}

bool VAK_Bront3ANet::restart(bool hotPlugExpected, bool waitForDevice)
{
    return hasFirmwareFeature() ? VAK_KorNetFirmware::restart(hotPlugExpected, waitForDevice) : notSupported();
}

bool VAK_Bront3ANet::canQueryProtocolSupport()
{
    return getFirmwareVersion() >= kFirstWithProtocolVersion;
}

bool VAK_Bront3ANet::updateFirmware(VAK_FirmwareChannel channel)
{
    // The embedded version for the channel decides: 0x0100 is refused with VAK_FirmwareTooOld,
    // 0x0101 goes on.
    if (getEmbeddedFirmwareVersion(channel) <= kFirstFirmware) return refuse(VAK_FirmwareTooOld);
    return VAK_KorNetFirmware::updateFirmware(channel);
}

std::string VAK_Bront3ANet::getFirmwareChannelName(VAK_FirmwareChannel channel)
{
    return VAK_Tables::bront3AFirmwareTypeName(static_cast<int>(channel));
}
