#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"

namespace KorNet {

// How a family's firmware uses the command link.
struct LinkRules
{
    Family family;
    std::uint16_t fromFirmware;
    std::size_t commandSize; // of every record but the start of the session
    int ackTries;            // how many time-outs the acknowledgement of a chunk may take
    int firstAckTries;       // the same for the chunk that opens a file
    std::size_t answerSize;  // of the answer to a keep-alive
    bool answersKeepAlive;
    bool acknowledgesCommands; // a change of mode, erasing, and the closing of a file
};

// The latest firmware of a family first.
constexpr LinkRules kLinkRules[] = {
    {Family::Lnk1, 0, 1022, 10, 10, 42, false, false},    {Family::Bront1, 0, 1460, 10, 10, 51, false, false},
    {Family::Bront3A, 0x0103, 600, 1, 3, 56, true, true}, {Family::Bront3A, 0x0099, 600, 1, 3, 51, true, true},
    {Family::Bront3A, 0, 600, 1, 3, 51, true, false},     {Family::Kavel7B, 0, 1460, 10, 10, 51, false, false},
    {Family::Kavel7C, 0, 600, 1, 3, 56, true, true},
};

constexpr const LinkRules& linkRulesOf(Family family, std::uint16_t firmwareVersion)
{
    const LinkRules* rules = kLinkRules;
    while (rules->family != family || firmwareVersion < rules->fromFirmware)
        ++rules;
    return *rules;
}

} // namespace KorNet
