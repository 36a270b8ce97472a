/*
 * Turns Art-Net packets into structures and structures into packets, by fixed byte offsets. A
 * builder gets a zeroed packet with its header from makePacket() and then fills in fields, so what
 * it leaves out is sent as zero. A reader first compares the size with what it is going to touch
 * and returns nothing if the packet is too short. The small helpers for words, addresses and texts
 * check no bounds themselves and rely on that. Readers don't look at the OpCode, so the caller
 * asks opCodeOf() first.
 */
#include "ArtNet/ArtNetPackets.h"

#include "runtime/VAK_ByteOrder.h"

#include <algorithm>
#include <cstring>

namespace ArtNet {
namespace {

// With its closing zero the text takes eight bytes, which is why the OpCode stands at 8.
constexpr char kIdentifier[] = "Art-Net";
constexpr std::uint16_t kProtocolVersion = 14;

// Where the packets have their fields.
namespace Header {
// An ArtPollReply carries no version, so its own fields begin at 10 already.
enum : std::size_t { OpCode = 8, Version = 10 };
}
namespace Poll {
enum : std::size_t { TalkToMe = 12, Size = 14 };
}
namespace Reply {
// The texts fill the gaps exactly: 26 + 18 = 44, 44 + 64 = 108 and 108 + 64 = 172. Changing a size
// constant in the header without these offsets would make fields overlap.
enum : std::size_t {
    Address = 10,
    UdpPort = 14,
    Firmware = 16,
    Net = 18,
    SubNet = 19,
    Oem = 20,
    // The second letter of the code stands before the first.
    EstaLow = 24,
    EstaHigh = 25,
    ShortName = 26,
    LongName = 44,
    Report = 108,
    PortCount = 172,
    PortTypes = 174,
    Inputs = 186,
    Outputs = 190,
    Style = 200,
    Mac = 201,
    BindIndex = 211,
    Status2 = 212
};
enum : std::uint8_t { UsesDhcp = 0x02, HasNet = 0x08 }; // in Status2
} // namespace Reply
namespace Dmx {
enum : std::size_t { Sequence = 12, Physical = 13, PortAddress = 14, Length = 16, Levels = 18 };
}
namespace Address {
// Again without gaps: 14 + 18 = 32, 32 + 64 = 96, and then four bytes each for inputs and outputs.
enum : std::size_t {
    Net = 12,
    BindIndex = 13,
    ShortName = 14,
    LongName = 32,
    Inputs = 96,
    Outputs = 100,
    SubNet = 104,
    Command = 106,
    Size = 107
};
}
namespace Input {
enum : std::size_t { BindIndex = 13, PortCount = 14, Inputs = 16, Size = 20 };
}
namespace TimeCode {
enum : std::size_t { Time = 14, Type = 18, Size = 19 };
}
namespace IpProg {
enum : std::size_t { Command = 14, Address = 16, Mask = 20, ReplyStatus = 26, Size = 34 };
// Bits of the command byte. The DHCP bit is also the one that readIpProgReply() tests in the
// status of a reply.
enum : std::uint8_t { Program = 0x80, Dhcp = 0x40, SetAddress = 0x04, SetMask = 0x02 };
} // namespace IpProg

// Words have their high byte first, except for the OpCode, the UDP port and port addresses.
std::uint16_t wordAt(const Bytes& packet, std::size_t offset, int order = HighByteFirst)
{
    return wordFromBytes(packet[offset], packet[offset + 1], order);
}

void putWord(Bytes& packet, std::size_t offset, std::uint16_t value, int order = HighByteFirst)
{
    packet[offset] = firstByteOf(value, order);
    packet[offset + 1] = secondByteOf(value, order);
}

VAK_HostAddress addressAt(const Bytes& packet, std::size_t offset)
{
    return {packet[offset], packet[offset + 1], packet[offset + 2], packet[offset + 3]};
}

void putAddress(Bytes& packet, std::size_t offset, const VAK_HostAddress& address)
{
    const std::uint32_t number = address.isIPv4() ? address.toIPv4Address() : 0;
    putWord(packet, offset, static_cast<std::uint16_t>(number >> 16));
    putWord(packet, offset + 2, static_cast<std::uint16_t>(number));
}

// A text that fills its field has no closing zero.
std::string textAt(const Bytes& packet, std::size_t offset, std::size_t size)
{
    const std::uint8_t* field = packet.data() + offset;
    return {field, std::find(field, field + size, 0)};
}

// Nodes give their first ports the index 0 or 1.
std::uint8_t bindIndexOf(const Bytes& pollReply)
{
    const std::uint8_t index = pollReply[Reply::BindIndex];
    return index == 1 ? 0 : index;
}

// Cuts content that is too long and does not clear the rest of the field, so it relies on the
// zeros of a new packet. A text of exactly the field's size ends without a zero.
template <class Range>
void put(Bytes& packet, std::size_t offset, std::size_t size, const Range& content)
{
    std::copy_n(content.begin(), std::min(size, content.size()), packet.data() + offset);
}

// The size must cover the header: 12 bytes, or 10 for an ArtPollReply.
Bytes makePacket(OpCode opCode, std::size_t size)
{
    // The vector starts with zeros, which the builders count on for unused fields and for the
    // padding of texts.
    Bytes packet(size);
    std::memcpy(packet.data(), kIdentifier, sizeof kIdentifier);
    putWord(packet, Header::OpCode, static_cast<std::uint16_t>(opCode), LowByteFirst);
    if (opCode != OpCode::PollReply) putWord(packet, Header::Version, kProtocolVersion);
    return packet;
}

} // namespace

OpCode opCodeOf(const Bytes& packet)
{
    // Ten bytes are needed to read the OpCode at 8 and 9. The comparison covers the seven letters
    // and not the zero after them.
    if (packet.size() < Header::Version || std::memcmp(packet.data(), kIdentifier, std::strlen(kIdentifier)) != 0)
        return OpCode::None;
    return static_cast<OpCode>(wordAt(packet, Header::OpCode, LowByteFirst));
}

// The count is passed on as the node sent it and may exceed four; the arrays hold four entries
// regardless.
std::optional<PortSwitches> readPortSwitches(const Bytes& packet)
{
    if (packet.size() < kPollReplySize) return {};
    PortSwitches switches;
    switches.count = wordAt(packet, Reply::PortCount);
    std::copy_n(&packet[Reply::Inputs], kPortsPerPacket, switches.inputs.begin());
    std::copy_n(&packet[Reply::Outputs], kPortsPerPacket, switches.outputs.begin());
    return switches;
}

std::optional<NodeInfo> readPollReply(const Bytes& packet)
{
    if (packet.size() < kPollReplySize) return {};
    NodeInfo node;
    node.address = addressAt(packet, Reply::Address);
    std::copy_n(&packet[Reply::Mac], node.mac.size(), node.mac.begin());
    node.bindIndex = bindIndexOf(packet);
    node.firmwareVersion = wordAt(packet, Reply::Firmware);
    node.oemCode = wordAt(packet, Reply::Oem);
    // Puts the two letters in reading order first. A zero ends the text here too, so an unset code
    // becomes empty.
    node.estaCode = textAt({packet[Reply::EstaHigh], packet[Reply::EstaLow]}, 0, 2);
    node.shortName = textAt(packet, Reply::ShortName, kShortNameSize);
    node.longName = textAt(packet, Reply::LongName, kLongNameSize);
    node.report = textAt(packet, Reply::Report, kLongNameSize);
    node.net = packet[Reply::Net];
    node.subNet = packet[Reply::SubNet];
    // Net 1 and sub-net 2 give 0x120; a port with universe 3 then has the address 0x123.
    const std::uint16_t base = portAddressBase(node.net, node.subNet);
    for (unsigned i = 0; i < kPortsPerPacket; ++i)
        node.ports.push_back({packet[Reply::PortTypes + i],
                              static_cast<std::uint16_t>(base | packet[Reply::Inputs + i]),
                              static_cast<std::uint16_t>(base | packet[Reply::Outputs + i])});
    node.style = packet[Reply::Style];
    node.generation = packet[Reply::Status2] & Reply::HasNet ? 3 : 2;
    node.dhcp = packet[Reply::Status2] & Reply::UsesDhcp;
    return node;
}

// Two checks are needed: one before the length can be read, and one that the levels it promises
// have really arrived.
std::optional<DmxFrame> readDmx(const Bytes& packet)
{
    if (packet.size() < Dmx::Levels) return {};
    const unsigned length = wordAt(packet, Dmx::Length);
    if (packet.size() < Dmx::Levels + length) return {};
    // The length is cut to 512 only after the check. The frame points into the packet, so it is
    // valid just as long as the packet lives unchanged.
    return DmxFrame{wordAt(packet, Dmx::PortAddress, LowByteFirst), packet.data() + Dmx::Levels,
                    std::min(length, kSlots)};
}

bool areFromSamePorts(const Bytes& pollReply, const Bytes& other)
{
    // The shorter of the two decides, so that neither is read beyond its end.
    if (std::min(pollReply.size(), other.size()) < kPollReplySize) return false;
    const auto mac = pollReply.begin() + Reply::Mac;
    return std::equal(mac, mac + sizeof(Mac), other.begin() + Reply::Mac) &&
           bindIndexOf(pollReply) == bindIndexOf(other);
}

std::optional<IpSettings> readIpProgReply(const Bytes& packet)
{
    // Only the bytes up to the status are needed, so a reply shorter than a full packet of 34
    // bytes is accepted.
    if (packet.size() <= IpProg::ReplyStatus) return {};
    return IpSettings{addressAt(packet, IpProg::Address), addressAt(packet, IpProg::Mask),
                      (packet[IpProg::ReplyStatus] & IpProg::Dhcp) != 0};
}

Bytes makePoll(std::uint8_t talkToMe)
{
    Bytes packet = makePacket(OpCode::Poll, Poll::Size);
    packet[Poll::TalkToMe] = talkToMe;
    return packet;
}

Bytes makePollReply(const NodeInfo& node)
{
    Bytes packet = makePacket(OpCode::PollReply, kPollReplySize);
    // The reply has no field for a mask, so an empty one is passed.
    applyIpSettings(packet, {node.address, {}, node.dhcp});
    putWord(packet, Reply::UdpPort, kUdpPort, LowByteFirst);
    putWord(packet, Reply::Firmware, node.firmwareVersion);
    packet[Reply::Net] = node.net;
    packet[Reply::SubNet] = node.subNet;
    putWord(packet, Reply::Oem, node.oemCode);
    put(packet, Reply::EstaHigh, 1, node.estaCode);
    // The first letter of an empty code is skipped by put(), but substr(1) on an empty string
    // would throw, hence the test.
    if (node.estaCode.size() > 1) put(packet, Reply::EstaLow, 1, node.estaCode.substr(1));
    put(packet, Reply::ShortName, kShortNameSize, node.shortName);
    put(packet, Reply::LongName, kLongNameSize, node.longName);
    put(packet, Reply::Report, kLongNameSize, node.report);
    // Ports beyond the fourth are left out; they need a reply of their own.
    const std::size_t count = std::min<std::size_t>(node.ports.size(), kPortsPerPacket);
    putWord(packet, Reply::PortCount, static_cast<std::uint16_t>(count));
    for (std::size_t i = 0; i < count; ++i) {
        packet[Reply::PortTypes + i] = node.ports[i].type;
        // Only the universe goes here, as net and sub-net stand once for the whole packet: 0x123
        // is sent as 3.
        packet[Reply::Inputs + i] = node.ports[i].inputAddress & 0x0F;
        packet[Reply::Outputs + i] = node.ports[i].outputAddress & 0x0F;
    }
    packet[Reply::Style] = static_cast<std::uint8_t>(node.style);
    put(packet, Reply::Mac, node.mac.size(), node.mac);
    // Added with an OR, because the DHCP bit is already in this byte.
    if (node.generation == 3) packet[Reply::Status2] |= Reply::HasNet;
    return packet;
}

Bytes makeDmx(std::uint8_t sequence, std::uint8_t physicalPort, const DmxFrame& frame)
{
    // The packet is 530 bytes long whatever the count. With 24 levels the length field says 24 and
    // the other 488 bytes are zero.
    Bytes packet = makePacket(OpCode::Dmx, Dmx::Levels + kSlots);
    // Cut before the copy, which would otherwise write past the end of the packet.
    const unsigned count = std::min(frame.count, kSlots);
    packet[Dmx::Sequence] = sequence;
    packet[Dmx::Physical] = physicalPort;
    putWord(packet, Dmx::PortAddress, frame.portAddress, LowByteFirst);
    putWord(packet, Dmx::Length, static_cast<std::uint16_t>(count));
    std::copy_n(frame.levels, count, &packet[Dmx::Levels]);
    return packet;
}

// Sets no kProgram bit itself. The caller puts it into net, sub-net and the universes that are to
// change.
Bytes makeAddress(const AddressRequest& request)
{
    Bytes packet = makePacket(OpCode::Address, Address::Size);
    packet[Address::Net] = request.net;
    packet[Address::BindIndex] = request.bindIndex;
    put(packet, Address::ShortName, kShortNameSize, request.shortName);
    put(packet, Address::LongName, kLongNameSize, request.longName);
    put(packet, Address::Inputs, kPortsPerPacket, request.inputs);
    put(packet, Address::Outputs, kPortsPerPacket, request.outputs);
    packet[Address::SubNet] = request.subNet;
    packet[Address::Command] = request.command;
    return packet;
}

Bytes makeInput(std::uint8_t bindIndex, std::uint16_t portCount, std::uint32_t inputs)
{
    Bytes packet = makePacket(OpCode::Input, Input::Size);
    packet[Input::BindIndex] = bindIndex;
    putWord(packet, Input::PortCount, portCount);
    // The lowest byte of the number comes first, so it belongs to the first port.
    writeLowByteFirst(&packet[Input::Inputs], sizeof inputs, inputs);
    return packet;
}

Bytes makeTimeCode(std::uint32_t time, std::uint8_t type)
{
    Bytes packet = makePacket(OpCode::TimeCode, TimeCode::Size);
    // The four bytes of the time go to 14 up to 17, the lowest one first.
    writeLowByteFirst(&packet[TimeCode::Time], sizeof time, time);
    packet[TimeCode::Type] = type;
    return packet;
}

Bytes makeIpProg(const IpSettings& settings)
{
    Bytes packet = makePacket(OpCode::IpProg, IpProg::Size);
    // An empty address or mask is left as it is: programmed as 0.0.0.0, it would put the node out of reach.
    packet[IpProg::Command] = IpProg::Program | (settings.dhcp ? IpProg::Dhcp : 0) |
                              (settings.address.isIPv4() ? IpProg::SetAddress : 0) |
                              (settings.mask.isIPv4() ? IpProg::SetMask : 0);
    putAddress(packet, IpProg::Address, settings.address);
    putAddress(packet, IpProg::Mask, settings.mask);
    return packet;
}

// Checks no size, so the packet must be a whole reply. The mask is not used.
void applyIpSettings(Bytes& pollReply, const IpSettings& settings)
{
    putAddress(pollReply, Reply::Address, settings.address);
    // Replaces the DHCP bit alone: 0x0A without DHCP becomes 0x08, and the node keeps its net.
    pollReply[Reply::Status2] = (pollReply[Reply::Status2] & ~Reply::UsesDhcp) | (settings.dhcp ? Reply::UsesDhcp : 0);
}

} // namespace ArtNet
