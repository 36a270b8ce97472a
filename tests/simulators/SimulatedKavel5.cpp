/*
 * Answers the USB traffic of a device whose requests read and write one flat byte array and which
 * takes bulk writes of exactly 512 bytes. The constructor puts the serial number into that array,
 * so a host finds it by asking for the address of the area and then reading there. Bulk transfers
 * are only checked here and then handed on to SimulatedInterface.
 */
#include "simulators/SimulatedKavel5.h"

#include "runtime/VAK_ByteOrder.h"

namespace {

enum : std::uint8_t { InputLines = 23, Buttons = 25, Mode = 34, AreaAddress = 35, Memory = 36 };

constexpr std::size_t kLargestRequest = 1024;

} // namespace

std::shared_ptr<SimulatedInterface> SimulatedKavel5::make(const SimulatedModel& model)
{
    return std::make_shared<SimulatedKavel5>(model);
}

SimulatedKavel5::SimulatedKavel5(const SimulatedModel& model) : SimulatedInterface(model)
{
    memory[0] = 0xC2; // the firmware begins here
    writeLowByteFirst(&memory[kAreaAddress + 32], 4, model.serialNumber);
    writeLowByteFirst(&memory[kAreaAddress + 48], 4, 0xFFFFFFFF);
}

std::int32_t SimulatedKavel5::onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    switch (request.request) {
    case InputLines:
    case Buttons:
        // The comparison serves as the index: InputLines reads ports[0] and Buttons ports[1].
        data.assign(1, ports[request.request == Buttons]);
        return UsbSuccess;
    case Mode:
        mode = request.value;
        return UsbSuccess;
    case AreaAddress:
        // High byte first, 0x32 and then 0x00, although the numbers inside the area lie low byte
        // first.
        data = {kAreaAddress >> 8, kAreaAddress & 0xFF};
        return UsbSuccess;
    case Memory:
        if (request.index != 1 || data.size() > kLargestRequest) return UsbStalled;
        for (std::size_t i = 0; i < data.size(); ++i) {
            // The value counts in steps of two bytes: 0x1900 reaches the area at 0x3200. A read
            // that starts at 0x1FFFE goes on at address 0 after two bytes.
            std::uint8_t& cell = memory[(2 * request.value + i) % memory.size()];
            if (request.fromDevice)
                data[i] = cell;
            else
                cell = data[i];
        }
        return UsbSuccess;
    default:
        return UsbStalled;
    }
}

std::int32_t SimulatedKavel5::onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data)
{
    return endpoint == 0x02 && data.size() == 512 ? SimulatedInterface::onWrite(endpoint, data) : UsbStalled;
}

// The second line is the input; the newer families have it at endpoint 0x85.
std::int32_t SimulatedKavel5::onRead(std::uint8_t endpoint, std::vector<std::uint8_t>& data)
{
    return endpoint == 0x86 ? SimulatedInterface::onRead(0x85, data) : UsbStalled;
}
