#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"
#include "devices/interfaces/VAK_EthernetInterface.h"
#include "devices/interfaces/VAK_RtcDateTime.h"

// The parameter block of the Lnk1. It holds more than is known here, so a change always starts from a block that was
// just read.
struct Lnk1Parameters
{
    static constexpr std::size_t kSize = 62;
    // The interface gives only the low part of its serial number, here and in its discovery answers.
    static constexpr std::uint32_t kSerialNumberBase = 0x370000;

    std::uint32_t getSerialNumber() const;
    std::string getPassword() const;
    void setNameAndPassword(const std::string& name, const std::string& password);

    VAK_RtcDateTime getDateTime() const;
    // The day of the week stays as it is.
    void setDateTime(const VAK_RtcDateTime& dateTime);

    VAK_EthernetInterface::Configuration getConfiguration() const;
    void setAddresses(const VAK_EthernetInterface::Configuration& configuration);

    KorNet::Bytes bytes = KorNet::Bytes(kSize);
};
