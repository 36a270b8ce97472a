/*
 * Plays the device's side of a USB DMX interface from state held in memory, so that a host program
 * can be run against it. The current product id decides which of two request sets is in force: the
 * firmware's, with the file requests behind it, or the boot loader's, which takes flash pages. A
 * request to change sides moves the id by one through restartAs. DMX frames go through onWrite and
 * onRead into a slot per universe, which tests read and fill from outside under the mutex. File
 * transfers and encrypted updates depend on the order of their requests.
 */
#include "simulators/SimulatedInterface.h"

#include "runtime/VAK_ByteOrder.h"
#include "runtime/VAK_Text.h"

#include <algorithm>

namespace {

constexpr std::size_t kPieceSize = 64;
constexpr std::size_t kFlashPageSize = 256;
constexpr std::size_t kNameSize = 32;
constexpr std::size_t kFramePackets = 9;
constexpr std::size_t kLevelsInPacket = 57;
constexpr std::size_t kLevelCount = 512;
constexpr std::uint8_t kInputEndpoints[] = {0x82, 0x85, 0x88};
constexpr std::uint8_t kOutputEndpoints[] = {0x02, 0x05, 0x08};

// What stands in the index of a timing request beside the codes of the timings.
constexpr int kMemorySizeCode = 4;
constexpr int kSentFramesCode = 5;

// A request with its direction, as one number for the cases of a switch.
constexpr int reading(int request)
{
    // The lowest bit is the direction, so request 2 becomes 5 when read and 4 when written.
    return request << 1 | 1;
}
constexpr int writing(int request)
{
    return request << 1;
}

constexpr std::uint32_t kStorageSize = 64 << 20;

// Little-endian, cut or filled up to the length asked for.
void answerNumber(std::vector<std::uint8_t>& data, std::uint64_t number)
{
    // The caller's buffer sets the length; beyond eight bytes the shifted number has run out and
    // zeros follow.
    for (std::uint8_t& byte : data) {
        byte = static_cast<std::uint8_t>(number);
        number >>= 8;
    }
}

// Shortens the answer to what is left and does not lengthen it: from 100 bytes at offset 64, a
// request for 64 gets 36. An offset at or past the end gives an empty answer.
template <class Bytes>
void answerBytes(std::vector<std::uint8_t>& data, const Bytes& bytes, std::size_t offset = 0)
{
    const std::size_t available = offset < bytes.size() ? bytes.size() - offset : 0;
    data.resize(std::min(data.size(), available));
    std::copy_n(bytes.begin() + std::min(offset, bytes.size()), data.size(), data.begin());
}

// Memory grows to fit the data, and a gap before the offset is filled with zeros.
void store(std::vector<std::uint8_t>& memory, std::size_t offset, const std::vector<std::uint8_t>& data)
{
    if (memory.size() < offset + data.size()) memory.resize(offset + data.size());
    std::copy(data.begin(), data.end(), memory.begin() + offset);
}

// CRC-16 with polynomial 0x1021, starting from 0xFFFF, highest bit first. The 16-bit variable
// drops the bit shifted out at the top. No data at all gives 0xFFFF.
std::uint16_t checksum(const std::vector<std::uint8_t>& data)
{
    std::uint16_t crc = 0xFFFF;
    for (const std::uint8_t byte : data) {
        crc ^= byte << 8;
        for (int bit = 0; bit < 8; ++bit)
            crc = crc & 0x8000 ? crc << 1 ^ 0x1021 : crc << 1;
    }
    return crc;
}

template <std::size_t count>
int indexOf(const std::uint8_t (&endpoints)[count], std::uint8_t endpoint)
{
    const auto found = std::find(std::begin(endpoints), std::end(endpoints), endpoint);
    return found == std::end(endpoints) ? -1 : int(found - std::begin(endpoints));
}

} // namespace

SimulatedInterface::SimulatedInterface(const SimulatedModel& model) : model(model)
{
    vendorId = kVendorId;
    productId = model.productId;
    revision = model.firmwareVersion;
    productName = "DMX Interface";
    // Twelve hexadecimal digits for USB, while the parameters hold the same number as four bytes:
    // 100123 becomes "00000001871B" here and 1B 87 01 00 there.
    serialNumber = formatString("%012X", model.serialNumber);
    writeLowByteFirst(parameters.data(), 4, model.serialNumber);
    store(parameters, kNameOffset, {'S', 'T', 'A', 'G', 'E'});
    // The size is stored in the model's own unit; an offset of 0 marks a model without this field.
    if (model.storageSizeOffset != 0)
        writeLowByteFirst(&parameters[model.storageSizeOffset], 4, kStorageSize / model.storageSizeUnit);
}

SimulatedInterface::SimulatedInterface(std::uint16_t product, std::uint32_t number, std::uint16_t firmwareVersion)
    : SimulatedInterface({"", product, number, firmwareVersion, SimulatedModel::Bootloader::Plain, 36})
{
    // The delegated constructor has already written a name, so it is wiped here.
    std::fill_n(&parameters[kNameOffset], 10, 0);
}

bool SimulatedInterface::isBootloader() const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // From 0x0400 on, an even id is a boot loader and the odd id above it is its firmware, such as
    // 0x0410 and 0x0411.
    return productId >= 0x0400 && productId % 2 == 0;
}

void SimulatedInterface::startAnew()
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // The mutex is recursive, so isBootloader can lock it again here. Stored files, parameters and
    // flash outlast the power cut.
    if (isBootloader()) ++productId;
    mode = 3;
}

std::int32_t SimulatedInterface::onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    // The sets must be kept apart because their numbers overlap: request 1 enters the boot loader
    // in one and leaves it in the other.
    return isBootloader() ? answerBootloader(request, data) : answerApplication(request, data);
}

std::int32_t SimulatedInterface::answerApplication(const UsbConnection::Request& request,
                                                   std::vector<std::uint8_t>& data)
{
    const int universe = request.index >> 8;
    const int code = request.index & 0xFF;
    // The index holds the upper 16 bits: index 2 with value 0x0100 is address 0x20100.
    const std::size_t address = request.index << 16 | request.value;
    switch (request.fromDevice ? reading(request.request) : writing(request.request)) {
    case writing(EnterBootloader):
        restartAs(productId - 1, restartTime);
        // The restart is under way in both cases; only the host's view of the request differs.
        return answersRestart ? UsbSuccess : UsbFailure;
    case writing(RestartHardware):
        ++restarts;
        restartAs(productId, restartTime);
        return UsbSuccess;
    // Values 3 and 192 both read from byte 192, since numbers below 64 count pieces.
    case reading(ParameterBlock):
        // Pieces are asked for by number or by their place in the block.
        answerBytes(data, parameters, request.value < kPieceSize ? request.value * kPieceSize : request.value);
        return UsbSuccess;
    // Here the value is a byte offset even when it is below 64, unlike in reading.
    case writing(ParameterBlock):
        store(parameters, request.value, data);
        return UsbSuccess;
    case writing(WorkingMode):
        mode = request.value;
        return UsbSuccess;
    case reading(Clock):
        answerBytes(data, clock);
        return UsbSuccess;
    case writing(Clock):
        std::copy_n(data.begin(), std::min(data.size(), clock.size()), clock.begin());
        return UsbSuccess;
    case reading(Ports):
        answerBytes(data, ports);
        return UsbSuccess;
    case writing(LineDirection): // 1 and 2 are the directions of the first universe, 3 and 4 of the second
        // Value 3 gives universe 1 mode 1, and value 4 gives universe 1 mode 0.
        universeModes[(request.value - 1) / 2] = request.value % 2;
        return UsbSuccess;
    case writing(DmxInput):
        return UsbSuccess;
    case reading(ShowMemory): // what was never written reads 0xFF
        for (std::size_t i = 0; i < data.size(); ++i)
            data[i] = address + i < showImage.size() ? showImage[address + i] : 0xFF;
        return UsbSuccess;
    case writing(ShowMemory):
        store(showImage, address, data);
        return UsbSuccess;
    case reading(Timing):
        // The memory size needs the whole index to be 4, while the frame count looks at the low
        // byte alone: 0x0105 asks for the count of universe 1. A timing that was not set before
        // reads 0.
        if (request.index == kMemorySizeCode)
            answerNumber(data, memorySize);
        else if (code == kSentFramesCode)
            answerNumber(data, universe < int(universes.size()) ? universes[universe].sentCount : 0);
        else
            answerNumber(data, timings[request.index]);
        return UsbSuccess;
    case writing(Timing):
        timings[request.index] = request.value;
        return UsbSuccess;
    case reading(BuildTime):
        answerNumber(data, buildTime);
        return UsbSuccess;
    case reading(BusyStatus):
        answerNumber(data, 0);
        return UsbSuccess;
    case reading(MacAddress):
        answerBytes(data, macAddress);
        return UsbSuccess;
    case writing(LineMode):
        // The value is the universe and the index its mode. 0xFFFF is accepted without changing
        // anything.
        if (request.value != 0xFFFF) universeModes[request.value] = request.index;
        return UsbSuccess;
    case reading(ProtocolVersion):
        answerNumber(data, acceptsProtocol);
        return UsbSuccess;
    default:
        return answerFileRequest(request, data);
    }
}

// A write opens with value 0 and the name, appends chunks under values in between, and ends with
// 0xFFFF, the name again and the checksum in the index. Reading shares fileData with it, so one
// transfer has to be finished before the next is opened.
std::int32_t SimulatedInterface::answerFileRequest(const UsbConnection::Request& request,
                                                   std::vector<std::uint8_t>& data)
{
    const auto name = [&data] {
        const std::string text(data.begin(), data.end());
        // Only a field of exactly 32 bytes counts as a name, cut at its first zero; any other
        // length gives an empty name.
        return data.size() == kNameSize ? text.substr(0, text.find('\0')) : std::string();
    };
    const bool begins = request.value == 0;
    const bool ends = request.value == 0xFFFF;
    switch (request.request) {
    case FileToWrite:
        if (begins) {
            openFile = name();
            fileData.clear();
            return openFile.empty() ? UsbStalled : UsbSuccess;
        }
        if (!ends) {
            fileData.insert(fileData.end(), data.begin(), data.end());
            return openFile.empty() ? UsbStalled : UsbSuccess;
        }
        // The stored file is replaced only after name and checksum match, so a failed transfer
        // leaves the old content. An empty file needs 0xFFFF as its checksum.
        if (openFile != name() || request.index != checksum(fileData)) return UsbStalled;
        files[openFile] = fileData;
        openFile.clear();
        return UsbSuccess;
    case FileToRead:
        // Sending the name opens the file; the reads that follow continue from filePosition.
        if (!request.fromDevice) {
            const auto found = files.find(name());
            if (found == files.end()) return UsbStalled;
            fileData = found->second;
            filePosition = 0;
            return UsbSuccess;
        }
        answerBytes(data, fileData, filePosition);
        // answerBytes has cut data to what was delivered, so 150 bytes read in pieces of 64 come
        // as 64, 64, 22 and then nothing.
        filePosition += data.size();
        return UsbSuccess;
    case EraseFiles:
        files.clear();
        return UsbSuccess;
    case CommandOfNoEffect:
        return UsbSuccess;
    default:
        return UsbStalled;
    }
}

std::int32_t SimulatedInterface::answerBootloader(const UsbConnection::Request& request,
                                                  std::vector<std::uint8_t>& data)
{
    const bool plain = model.bootloader == SimulatedModel::Bootloader::Plain;
    const bool secondAlgorithm = model.bootloader == SimulatedModel::Bootloader::PolledCipher1;
    switch (request.request) {
    case StartFirmware:
        ++restarts;
        restartAs(productId + 1, restartTime);
        return answersRestart ? UsbSuccess : UsbFailure;
    case FlashPage:
    case ProductionPage:
        // Models with a cipher refuse pages until a header has been accepted.
        return plain || !cipherHeader.empty() ? takePage(request, data) : UsbStalled;
    case CipherHeader:
        if (plain || data.size() != (secondAlgorithm ? 33 : 128)) return UsbStalled;
        cipherHeader = data;
        // The polled models must be asked for their status until this count runs out, or takePage
        // refuses their pages.
        busyLeft = model.bootloader == SimulatedModel::Bootloader::Cipher ? 0 : busyAnswers;
        return UsbSuccess;
    case ChipId:
        answerBytes(data, chipId);
        return plain ? UsbStalled : UsbSuccess;
    case SerialNumber:
        answerBytes(data, parameters);
        return plain ? UsbStalled : UsbSuccess;
    case ImageStatus: {
        const bool busy = busyLeft > 0;
        if (busy) --busyLeft;
        // The two polled algorithms report with opposite meaning. With two busy answers,
        // PolledCipher1 reads 1, 1, 0 and the other 0, 0, 1. Each poll uses up one.
        answerNumber(data, secondAlgorithm ? busy : !busy);
        return plain ? UsbStalled : UsbSuccess;
    }
    default:
        return UsbStalled;
    }
}

std::int32_t SimulatedInterface::takePage(const UsbConnection::Request& request, const std::vector<std::uint8_t>& data)
{
    // Counted before any refusal, so stalled pages count too. A 2 lets two requests through and
    // pulls the plug at the third; the initial -1 only moves further from 0.
    if (pagesUntilPlugIsPulled-- == 0) return pullPlug();
    if (stalledPages > 0) {
        --stalledPages;
        return UsbStalled;
    }
    if (busyLeft > 0 || data.size() != kFlashPageSize) return UsbStalled;
    // A page sent again to the same address replaces the earlier one.
    flash[request.index << 16 | request.value] = data;
    return UsbSuccess;
}

std::vector<std::uint8_t> SimulatedInterface::flashContent() const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    std::vector<std::uint8_t> content;
    // The map is sorted by address, and content starts at address 0, so unwritten ranges before or
    // between pages appear as zeros.
    for (const auto& [address, page] : flash)
        store(content, address, page);
    return content;
}

std::int32_t SimulatedInterface::onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data)
{
    const int index = indexOf(kOutputEndpoints, endpoint);
    if (index < 0 || isBootloader()) return UsbStalled;
    universes[index].sent = data;
    ++universes[index].sentCount;
    return UsbSuccess;
}

std::int32_t SimulatedInterface::onRead(std::uint8_t endpoint, std::vector<std::uint8_t>& data)
{
    const int index = indexOf(kInputEndpoints, endpoint);
    if (index < 0 || isBootloader()) return UsbStalled;
    Universe& universe = universes[index];
    // Pending means no input has arrived since the last read. Each input is delivered once, and
    // whatever exceeds the host's buffer is dropped with it.
    if (!universe.hasInput) return UsbPending;
    universe.hasInput = false;
    answerBytes(data, universe.received);
    return UsbSuccess;
}

std::vector<std::uint8_t> SimulatedInterface::lastFrame(int universe) const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return universes[universe].sent;
}

unsigned SimulatedInterface::frameCount(int universe) const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return universes[universe].sentCount;
}

std::vector<std::uint8_t> SimulatedInterface::levels(int universe) const
{
    // lastFrame locks and returns a copy, so the unpacking needs no lock.
    const std::vector<std::uint8_t> frame = lastFrame(universe);
    std::vector<std::uint8_t> levels;
    if (frame.size() != kFramePackets * kPieceSize) return levels;
    for (std::size_t packet = 0; packet < kFramePackets; ++packet) {
        const auto first = frame.begin() + packet * kPieceSize + 1;
        // The first byte of each packet is skipped. Eight packets give 456 levels and the ninth is
        // limited to the remaining 56, making 512.
        levels.insert(levels.end(), first, first + std::min(kLevelsInPacket, kLevelCount - levels.size()));
    }
    return levels;
}

void SimulatedInterface::receiveDmx(int universe, const std::vector<std::uint8_t>& levels)
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // Input that was not yet read is overwritten, so the host sees the latest.
    universes[universe].received = levels;
    universes[universe].hasInput = true;
}
