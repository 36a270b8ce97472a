#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"
#include "host/network/VAK_HostAddress.h"

// A discovery answer as it was received.
struct KorNetRecord
{
    KorNet::Answer answer;
    VAK_HostAddress address;
    std::uint64_t arrival = 0; // in currentMicroseconds
};
