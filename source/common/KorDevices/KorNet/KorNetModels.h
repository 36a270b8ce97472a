#pragma once

#include <memory>

class VAK_KorNetBus;
class VAK_KorNetDevice;
struct KorNetRecord;

// Makes the Ethernet bus known to the hardware library. The program calls it before VAK_VakLibrary::setSoftware.
void registerEthernetBus();

// The device for a discovery answer; null with VAK_InvalidSerialNumber when no model has that number.
std::unique_ptr<VAK_KorNetDevice> makeKorNetDevice(VAK_KorNetBus& bus, const KorNetRecord& record);
