#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"

#include <map>

// What differs between the remote-control links of the models, and the records that a host sends on them.
struct RemoteControlProtocol
{
    struct Field
    {
        const char* name;
        std::size_t size = 1;
        bool isText = false;
    };
    // One kind of record from the interface. The fields follow each other, from the end of the header on.
    struct Layout
    {
        KorNet::Command command;
        int subType;               // the last byte of the header; kNoSubType where that is data already
        std::vector<Field> fields; // of a status
        std::size_t otherSize = 0; // of any other record

        std::size_t getFirstOffset() const { return KorNet::kHeaderSize - (subType == kNoSubType); }
        std::size_t getSize() const;
    };
    static constexpr int kNoSubType = -1;

    static const RemoteControlProtocol& bront3A();
    static const RemoteControlProtocol& kavel7C();

    // Null for a header that begins no record of this model.
    const Layout* findLayout(const KorNet::Bytes& header) const;

    KorNet::Bytes makeHello(std::uint32_t hostProtocolVersion) const;
    KorNet::Bytes makeKeyEvent(int key, std::uint8_t event, int value) const;
    KorNet::Bytes makeStateCommand(int first, int second, int third, int fourth, int fifth) const;

    KorNet::Family family;
    std::string className; // for the log
    bool expectsHello;
    const std::vector<std::string>& variableNames;
    const std::vector<std::string>& keyNames;
    const std::map<std::string, int>& keyNumbers;
    std::vector<Layout> layouts;
};
