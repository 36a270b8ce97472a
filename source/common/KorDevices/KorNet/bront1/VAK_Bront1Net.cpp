#include "KorDevices/KorNet/bront1/VAK_Bront1Net.h"

#include "KorDevices/models/bront1/Bront1Models.h"

VAK_Bront1Net::VAK_Bront1Net(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Bront1Net"), VAK_KorNetSSaDevice(bus, record)
{
    // It is listed although another host has it; the next answer says whether it can be opened.
    KorNetRecord first = record;
    first.answer.busy = false;
    takeFirstAnswer(first);
}

VAK_Bront1ANet::VAK_Bront1ANet(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Bront1ANet"), KorModel(Models::kBront1A), VAK_Bront1Net(bus, record)
{
}

VAK_Bront1BNet::VAK_Bront1BNet(VAK_KorNetBus& bus, const KorNetRecord& record)
    : VAK_Object("VAK_Bront1BNet"), KorModel(Models::kBront1B), VAK_Bront1Net(bus, record)
{
}
