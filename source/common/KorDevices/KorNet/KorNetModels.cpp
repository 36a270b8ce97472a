#include "KorDevices/KorNet/KorNetModels.h"

#include "KorDevices/KorNet/bront1/VAK_Bront1Net.h"
#include "KorDevices/KorNet/bront3/VAK_Bront3ANet.h"
#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"
#include "KorDevices/KorNet/kavel7/VAK_Kavel7BNet.h"
#include "KorDevices/KorNet/kavel7/VAK_Kavel7CNet.h"
#include "KorDevices/KorNet/lnk1/VAK_Lnk1.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"

namespace {

using KorNet::Family;

template <class Model>
std::unique_ptr<VAK_KorNetDevice> construct(VAK_KorNetBus& bus, const KorNetRecord& record)
{
    return std::make_unique<Model>(bus, record);
}

struct Row
{
    Family family;
    std::uint32_t firstSerialNumber;
    decltype(&construct<VAK_Lnk1>) constructor;
};

// The first row that fits counts.
constexpr Row kModels[] = {
    {Family::Lnk1, 0, construct<VAK_Lnk1>},
    {Family::Bront1, 20001, construct<VAK_Bront1BNet>},
    {Family::Bront1, 1001, construct<VAK_Bront1ANet>},
    {Family::Bront3A, 0, construct<VAK_Bront3ANet>},
    {Family::Kavel7B, 0, construct<VAK_Kavel7BNet>},
    {Family::Kavel7C, 0, construct<VAK_Kavel7CNet>},
};

} // namespace

void registerEthernetBus()
{
    VAK_VakLibrary::registerBus(VAK_EthernetBus, [] { return std::make_unique<VAK_KorNetBus>(); });
}

std::unique_ptr<VAK_KorNetDevice> makeKorNetDevice(VAK_KorNetBus& bus, const KorNetRecord& record)
{
    for (const Row& row : kModels)
        if (row.family == record.answer.family && record.answer.serialNumber >= row.firstSerialNumber)
            return row.constructor(bus, record);
    createError(VAK_InvalidSerialNumber);
    return nullptr;
}
