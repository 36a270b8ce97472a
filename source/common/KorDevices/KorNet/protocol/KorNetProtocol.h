#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The datagrams and records that the maker's Ethernet interfaces exchange with a host. Each begins with the tag of a
// family and a command byte; numbers have their lowest byte first. Nothing here knows a socket, and every reader checks
// the length of what it is given.
namespace KorNet {

using Bytes = std::vector<std::uint8_t>;

constexpr std::uint16_t kPort = 2430;       // datagrams both ways, and the host's end of the command link
constexpr std::uint16_t kRemotePort = 2431; // the interface's end of the remote-control link

// In the order in which they are polled.
enum class Family { Lnk1, Bront1, Bront3A, Kavel7B, Kavel7C };
constexpr Family kFamilies[] = {Family::Lnk1, Family::Bront1, Family::Bront3A, Family::Kavel7B, Family::Kavel7C};

// "Bront_U1", and "BRONT1" for people.
const char* tagOf(Family family);
std::string nameOf(Family family);

enum class Command : std::uint8_t {
    Poll = 0, // on the command link: the keep-alive
    FirstFormAnswer = 1,
    SetMode = 5,
    Connect = 7,
    Hello = 9,
    WriteParameters = 10,
    ReadParameters = 11,
    Parameters = 12,
    Lnk1DmxOut = 20,
    DmxIn = 21,
    DmxOut = 23,
    UniverseMode = 24,
    Write = 30,
    Read = 31,
    Data = 32, // also acknowledges a Write
    Erase = 33,
    FirstFormStatus = 34,
    Status = 35,
    Restart = 45,
    BuildTime = 46,
    Disconnect = 60,
    StartSession = 70,
    KeyEvent = 101,
    StateCommand = 109,
    Answer = 201
};

constexpr std::size_t kTagSize = 8;
constexpr std::size_t kCommandOffset = 8;
constexpr std::size_t kHeaderSize = 10; // tag, command and one more byte

// Tag and command, filled with zeros to the size.
Bytes makeRecord(Family family, Command command, std::size_t size = kHeaderSize);
// Nothing for an unknown tag, and for less than a header.
std::optional<Family> familyOf(const Bytes& record);
bool isRecord(const Bytes& record, Family family, Command command);

// A field of a record. What lies beyond the record reads as zeros; writing there extends it.
std::uint64_t numberAt(const Bytes& record, std::size_t offset, std::size_t size);
void putNumber(Bytes& record, std::size_t offset, std::size_t size, std::uint64_t number);
// A text ends at its first zero byte or fills its field.
std::string textAt(const Bytes& record, std::size_t offset, std::size_t size);
void putText(Bytes& record, std::size_t offset, std::size_t size, const std::string& text);
// An IPv4 address travels as two words, the high one first.
std::uint32_t addressAt(const Bytes& record, std::size_t offset);
void putAddress(Bytes& record, std::size_t offset, std::uint32_t address);

// Discovery.

// What an interface says about itself when it is polled.
struct Answer
{
    Family family = Family::Lnk1;
    std::string name;
    std::string password;
    std::uint16_t firmwareVersion = 0; // one decimal digit in each half byte: 0x0123 is 1.23
    std::uint32_t hardwareWord = 0;
    std::uint32_t serialNumber = 0;
    std::uint32_t memoryUnits = 0; // the size of the stand-alone memory; the unit is the model's
    bool busy = false;             // a host has a session with it
    std::uint32_t protocolVersion = 0;

    bool isFromSameInterface(const Answer& other) const
    {
        return family == other.family && serialNumber == other.serialNumber;
    }
};

Bytes makePoll(Family family);
std::optional<Answer> readAnswer(const Bytes& datagram);
// Asks an interface to open the command link to this address and port.
Bytes makeConnectRequest(Family family, std::uint32_t hostAddress, std::uint16_t port);

// DMX. Frames are built in place: they are sent forty times a second.

constexpr std::size_t kMostLevels = 512;

struct DmxDatagram
{
    std::array<std::uint8_t, 528> bytes{};
    std::size_t size = 0;
};

// Both send at most kMostLevels.
DmxDatagram makeDmxOut(Family family, unsigned universe, const std::uint8_t* levels, std::size_t count);
DmxDatagram makeLnk1DmxOut(std::uint16_t sequence, const std::uint8_t* levels, std::size_t count);

struct DmxIn
{
    unsigned universe;
    const std::uint8_t* levels; // in the datagram
    std::size_t count;
};
std::optional<DmxIn> readDmxIn(const Bytes& datagram);

// Files, on the command link and on the remote-control link.

constexpr std::size_t kFileRecordSize = 556;
constexpr std::size_t kFileNameSize = 32;
constexpr std::size_t kFileChunkSize = 512;

// `chunk` counts from 0.
Bytes makeFileWrite(Family family, const std::string& name, std::uint64_t chunk, const Bytes& data);
Bytes makeFileClose(Family family, const std::string& name);
Bytes makeFileRead(Family family, const std::string& name, bool first);

struct FileChunk
{
    bool missing;     // there is no such file; only the first chunk can say so
    bool moreFollows; // as the interface says; a file may still end with an empty chunk
    Bytes data;
};
// Nothing for another record, and for one that claims more data than it can hold.
std::optional<FileChunk> readFileChunk(const Bytes& record, Family family, bool first);

} // namespace KorNet
