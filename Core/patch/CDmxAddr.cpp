/*
 * Splits running channel numbers; taking 1 off before dividing keeps 512 at address 512 of
 * universe 1.
 */
#include "Core/patch/CDmxAddr.h"

CDmxAddr::CDmxAddr(int channelNumber)
    : address_(static_cast<quint16>((channelNumber - 1) % kChannelsPerUniverse + 1)),
      universe_(static_cast<quint8>((channelNumber - 1) / kChannelsPerUniverse + 1))
{
}

QString CDmxAddr::ToString() const
{
    return QStringLiteral("%1 - %2").arg(address_).arg(universe_);
}
