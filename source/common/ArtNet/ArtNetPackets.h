// Builds Art-Net packets and takes them apart. Knows no socket. The readers check every length, so any bytes are safe.
#pragma once

#include "host/network/VAK_HostAddress.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace ArtNet {

using Bytes = std::vector<std::uint8_t>;
using Mac = std::array<std::uint8_t, 6>;

constexpr std::uint16_t kUdpPort = 6454;
constexpr std::size_t kPollReplySize = 239;
constexpr std::size_t kShortNameSize = 18;
constexpr std::size_t kLongNameSize = 64;
constexpr unsigned kSlots = 512;
// A packet describes at most four ports.
constexpr unsigned kPortsPerPacket = 4;
// One byte for each of them.
using Universes = std::array<std::uint8_t, kPortsPerPacket>;

enum class OpCode : std::uint16_t {
    None = 0,
    Poll = 0x2000,
    PollReply = 0x2100,
    Dmx = 0x5000,
    Address = 0x6000,
    Input = 0x7000,
    TimeCode = 0x9700,
    IpProg = 0xF800,
    IpProgReply = 0xF900
};

// The type byte of a port.
enum PortType : std::uint8_t { Dmx512 = 0, ProtocolMask = 0x3F, NoProtocol = 0x3F, Inputs = 0x40, Outputs = 0x80 };

struct Port
{
    std::uint8_t type = NoProtocol;
    // Net, sub-net and universe in one number.
    std::uint16_t inputAddress = 0;
    std::uint16_t outputAddress = 0;
};

constexpr std::uint16_t portAddressBase(std::uint8_t net, std::uint8_t subNet)
{
    return static_cast<std::uint16_t>(net << 8 | subNet << 4);
}

// What a node says about itself in an ArtPollReply.
struct NodeInfo
{
    VAK_HostAddress address;
    Mac mac{}; // zeros if it tells none
    // A node with many ports sends a reply for each four of them, or for each one. 0 for the first, then from 2 on.
    std::uint8_t bindIndex = 0;
    std::uint16_t firmwareVersion = 0;
    std::uint16_t oemCode = 0;
    std::string estaCode;
    std::string shortName;
    std::string longName;
    std::string report;
    std::uint8_t net = 0;
    std::uint8_t subNet = 0;
    std::vector<Port> ports;
    int style = 0;
    int generation = 2; // from 3 on, a node has a net
    bool dhcp = false;
};

// The port fields of an ArtPollReply as they stand in it.
struct PortSwitches
{
    std::uint16_t count = 0;
    Universes inputs{};
    Universes outputs{};
};

// An ArtAddress. Net, sub-net and universes change only where their bit kProgram is set.
struct AddressRequest
{
    static constexpr std::uint8_t kProgram = 0x80;

    std::uint8_t bindIndex = 0;
    std::string shortName;
    std::string longName;
    std::uint8_t net = 0;
    std::uint8_t subNet = 0;
    Universes inputs{};
    Universes outputs{};
    std::uint8_t command = 0;
};

// An ArtDmx. The levels point into the packet.
struct DmxFrame
{
    std::uint16_t portAddress;
    const std::uint8_t* levels;
    unsigned count; // at most kSlots
};

struct IpSettings
{
    VAK_HostAddress address;
    VAK_HostAddress mask;
    bool dhcp = false;
};

// None for a datagram that is not Art-Net.
OpCode opCodeOf(const Bytes& packet);
// These return nothing for a packet that is too short. A reply has four ports, whatever its count says.
std::optional<NodeInfo> readPollReply(const Bytes& packet);
std::optional<PortSwitches> readPortSwitches(const Bytes& packet);
std::optional<DmxFrame> readDmx(const Bytes& packet);
std::optional<IpSettings> readIpProgReply(const Bytes& packet);
// Whether two ArtPollReplies are about the same ports of the same node.
bool areFromSamePorts(const Bytes& pollReply, const Bytes& other);

Bytes makePoll(std::uint8_t talkToMe);
Bytes makePollReply(const NodeInfo& node);
// Always has room for 512 levels.
Bytes makeDmx(std::uint8_t sequence, std::uint8_t physicalPort, const DmxFrame& frame);
Bytes makeAddress(const AddressRequest& request);
Bytes makeInput(std::uint8_t bindIndex, std::uint16_t portCount, std::uint32_t inputs);
Bytes makeTimeCode(std::uint32_t time, std::uint8_t type);
Bytes makeIpProg(const IpSettings& settings);

// Puts the address and the DHCP state into a whole ArtPollReply.
void applyIpSettings(Bytes& pollReply, const IpSettings& settings);

} // namespace ArtNet
