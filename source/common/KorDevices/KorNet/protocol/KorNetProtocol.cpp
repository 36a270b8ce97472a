#include "KorDevices/KorNet/protocol/KorNetProtocol.h"

#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>

namespace KorNet {

namespace {

constexpr const char* kFamilyTags[] = {"Corvane_", "Bront_U1", "Bront_3A", "Kavel_7B", "Kavel_7C"};

struct Field
{
    std::size_t offset;
    std::size_t size;
};

std::uint32_t numberAt(const Bytes& record, Field field)
{
    return static_cast<std::uint32_t>(KorNet::numberAt(record, field.offset, field.size));
}

// The forms of a discovery answer, the fullest first. A field that a form lacks has size 0.
struct AnswerForm
{
    Command command;
    std::size_t shortest;
    Field version, hardwareWord, serialNumber, memoryUnits, busy, protocolVersion;
};
constexpr AnswerForm kAnswerForms[] = {
    {Command::Answer, 56, {30, 2}, {32, 4}, {36, 4}, {46, 4}, {50, 1}, {52, 4}},
    {Command::Answer, 51, {30, 2}, {32, 4}, {36, 4}, {46, 4}, {50, 1}, {}},
    {Command::FirstFormAnswer, 42, {30, 1}, {31, 1}, {32, 2}, {40, 2}, {}, {}},
};
constexpr Field kAnswerName{10, 10};
constexpr Field kAnswerPassword{20, 10};

// 123 becomes 0x0123.
std::uint16_t versionWord(std::uint32_t decimal)
{
    return static_cast<std::uint16_t>(decimal / 100 % 10 << 8 | decimal / 10 % 10 << 4 | decimal % 10);
}

// Both forms of a DMX datagram: a word, the number of levels, the levels.
DmxDatagram makeDmx(Family family, Command command, std::size_t offset, unsigned word, const std::uint8_t* levels,
                    std::size_t count)
{
    count = std::min(count, kMostLevels);
    DmxDatagram datagram;
    datagram.size = offset + 4 + kMostLevels;
    std::uint8_t* bytes = datagram.bytes.data();
    std::copy_n(tagOf(family), kTagSize, bytes);
    bytes[kCommandOffset] = static_cast<std::uint8_t>(command);
    writeLowByteFirst(bytes + offset, 2, word);
    writeLowByteFirst(bytes + offset + 2, 2, count);
    std::copy_n(levels, count, bytes + offset + 4);
    return datagram;
}

constexpr std::size_t kFileNameOffset = 9;
constexpr std::size_t kFileSequenceOffset = 41;
constexpr Field kFileDataLength{42, 2};
constexpr std::size_t kFileDataOffset = 44;

Bytes makeFileRecord(Family family, Command command, const std::string& name, std::uint8_t sequence)
{
    Bytes record = makeRecord(family, command, kFileRecordSize);
    putText(record, kFileNameOffset, kFileNameSize, name);
    record[kFileSequenceOffset] = sequence;
    return record;
}

} // namespace

const char* tagOf(Family family)
{
    return kFamilyTags[static_cast<int>(family)];
}

std::string nameOf(Family family)
{
    return VAK_Tables::ethernetModelName(static_cast<int>(family));
}

Bytes makeRecord(Family family, Command command, std::size_t size)
{
    Bytes record(size);
    putText(record, 0, kTagSize, tagOf(family));
    putNumber(record, kCommandOffset, 1, static_cast<std::uint8_t>(command));
    return record;
}

std::optional<Family> familyOf(const Bytes& record)
{
    if (record.size() < kHeaderSize) return {};
    for (const Family family : kFamilies)
        if (std::equal(record.begin(), record.begin() + kTagSize, tagOf(family))) return family;
    return {};
}

bool isRecord(const Bytes& record, Family family, Command command)
{
    return familyOf(record) == family && record[kCommandOffset] == static_cast<std::uint8_t>(command);
}

std::uint64_t numberAt(const Bytes& record, std::size_t offset, std::size_t size)
{
    if (offset >= record.size()) return 0;
    return readLowByteFirst(record.data() + offset, std::min(size, record.size() - offset));
}

void putNumber(Bytes& record, std::size_t offset, std::size_t size, std::uint64_t number)
{
    record.resize(std::max(record.size(), offset + size));
    writeLowByteFirst(record.data() + offset, size, number);
}

std::string textAt(const Bytes& record, std::size_t offset, std::size_t size)
{
    const auto begin = record.begin() + std::min(offset, record.size());
    const auto end = record.begin() + std::min(offset + size, record.size());
    return std::string(begin, std::find(begin, end, 0));
}

void putText(Bytes& record, std::size_t offset, std::size_t size, const std::string& text)
{
    record.resize(std::max(record.size(), offset + size));
    std::fill_n(record.begin() + offset, size, 0);
    std::copy_n(text.begin(), std::min(size, text.size()), record.begin() + offset);
}

std::uint32_t addressAt(const Bytes& record, std::size_t offset)
{
    return numberAt(record, Field{offset, 2}) << 16 | numberAt(record, Field{offset + 2, 2});
}

void putAddress(Bytes& record, std::size_t offset, std::uint32_t address)
{
    putNumber(record, offset, 2, address >> 16);
    putNumber(record, offset + 2, 2, address);
}

Bytes makePoll(Family family)
{
    constexpr std::uint32_t kHostProtocolVersion = 8;
    Bytes poll = makeRecord(family, Command::Poll);
    putNumber(poll, kHeaderSize, 4, kHostProtocolVersion);
    return poll;
}

std::optional<Answer> readAnswer(const Bytes& datagram)
{
    const std::optional<Family> family = familyOf(datagram);
    if (!family) return {};
    for (const AnswerForm& form : kAnswerForms) {
        if (!isRecord(datagram, *family, form.command) || datagram.size() < form.shortest) continue;
        Answer answer;
        answer.family = *family;
        answer.name = textAt(datagram, kAnswerName.offset, kAnswerName.size);
        answer.password = textAt(datagram, kAnswerPassword.offset, kAnswerPassword.size);
        answer.firmwareVersion = versionWord(numberAt(datagram, form.version));
        answer.hardwareWord = numberAt(datagram, form.hardwareWord);
        answer.serialNumber = numberAt(datagram, form.serialNumber);
        answer.memoryUnits = numberAt(datagram, form.memoryUnits);
        answer.busy = numberAt(datagram, form.busy) == 1;
        answer.protocolVersion = numberAt(datagram, form.protocolVersion);
        return answer;
    }
    return {};
}

Bytes makeConnectRequest(Family family, std::uint32_t hostAddress, std::uint16_t port)
{
    Bytes request = makeRecord(family, Command::Connect);
    putAddress(request, 10, hostAddress);
    putNumber(request, 14, 2, port);
    return request;
}

DmxDatagram makeDmxOut(Family family, unsigned universe, const std::uint8_t* levels, std::size_t count)
{
    return makeDmx(family, Command::DmxOut, 12, universe, levels, count);
}

DmxDatagram makeLnk1DmxOut(std::uint16_t sequence, const std::uint8_t* levels, std::size_t count)
{
    return makeDmx(Family::Lnk1, Command::Lnk1DmxOut, 10, sequence, levels, count);
}

std::optional<DmxIn> readDmxIn(const Bytes& datagram)
{
    constexpr std::size_t kLevelsOffset = 16;
    if (datagram.size() < kLevelsOffset + kMostLevels) return {};
    if (numberAt(datagram, Field{kCommandOffset, 2}) != static_cast<std::uint8_t>(Command::DmxIn)) return {};
    return DmxIn{numberAt(datagram, Field{12, 2}), datagram.data() + kLevelsOffset,
                 std::min<std::size_t>(numberAt(datagram, Field{14, 2}), kMostLevels)};
}

Bytes makeFileWrite(Family family, const std::string& name, std::uint64_t chunk, const Bytes& data)
{
    // 0 opens the file; then 3, 5 ... 127, 1, 3 ...
    const auto sequence = static_cast<std::uint8_t>(chunk == 0 ? 0 : chunk % 64 * 2 + 1);
    const std::size_t length = std::min(data.size(), kFileChunkSize);
    Bytes record = makeFileRecord(family, Command::Write, name, sequence);
    putNumber(record, kFileDataLength.offset, kFileDataLength.size, length);
    std::copy_n(data.begin(), length, record.begin() + kFileDataOffset);
    return record;
}

Bytes makeFileClose(Family family, const std::string& name)
{
    return makeFileRecord(family, Command::Write, name, 255);
}

Bytes makeFileRead(Family family, const std::string& name, bool first)
{
    return makeFileRecord(family, Command::Read, name, first ? 0 : 1);
}

std::optional<FileChunk> readFileChunk(const Bytes& record, Family family, bool first)
{
    if (record.size() < kFileRecordSize || !isRecord(record, family, Command::Data)) return {};
    const std::uint8_t sequence = record[kFileSequenceOffset];
    if (first && sequence == 0) return FileChunk{true, false, {}}; // the length means nothing then
    const std::size_t length = numberAt(record, kFileDataLength);
    if (length > kFileChunkSize) return {};
    const auto data = record.begin() + kFileDataOffset;
    return FileChunk{false, sequence == 1, Bytes(data, data + length)};
}

} // namespace KorNet
