#include "KorDevices/KorNet/kavel7/VAK_Kavel7CNet.h"

#include "KorDevices/models/kavel7/Kavel7Models.h"

VAK_Kavel7CNet::VAK_Kavel7CNet(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Kavel7CNet"), KorModel(Models::kKavel7C), VAK_KorRtc(this), VAK_KorNetFirmware(bus, record),
      VAK_KorNetRtc(this), remoteControl(*this, RemoteControlProtocol::kavel7C())
{
    takeFirstAnswer(record);
}
