/*
 * Plays a device that takes frames and a show through the same endpoint and tells them apart by
 * how full showImage is. PrepareMemory empties the image, then blocks of 64 bytes are appended
 * until it holds 3072 bytes again. Only a full image lets blocks of 128 bytes through to
 * SimulatedInterface as frames.
 */
#include "simulators/SimulatedKavel6.h"

namespace {

enum : std::uint8_t { ReadShow = 35, Information = 63, PrepareMemory = 255 };

constexpr std::size_t kMemorySize = 3072;

} // namespace

std::shared_ptr<SimulatedInterface> SimulatedKavel6::make(const SimulatedModel& model)
{
    return std::make_shared<SimulatedKavel6>(model);
}

SimulatedKavel6::SimulatedKavel6(const SimulatedModel& model) : SimulatedInterface(model)
{
    showImage.resize(kMemorySize);
    mode = 3; // it is never told a mode: without frames it plays its memory
}

void SimulatedKavel6::startAnew()
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // An image that was cut off halfway is filled up with zeros, so that the device takes frames
    // again.
    showImage.resize(kMemorySize);
}

std::int32_t SimulatedKavel6::onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    switch (request.request) {
    case ReadShow:
        if (data.size() != showImage.size()) return UsbStalled;
        data = showImage;
        return UsbSuccess;
    case Information:
        if (data.size() != 64) return UsbStalled;
        // The highest byte comes first: the number fills bytes 32 to 35, with its lowest byte at
        // 35.
        for (int byte = 0; byte < 4; ++byte)
            data[35 - byte] = static_cast<std::uint8_t>(model.serialNumber >> 8 * byte);
        return UsbSuccess;
    case PrepareMemory:
        showImage.clear();
        return UsbSuccess;
    default:
        return UsbStalled;
    }
}

std::int32_t SimulatedKavel6::onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data)
{
    // Exactly 48 blocks of 64 bytes fill the image, so the block after them must already be a
    // frame.
    const bool takesShow = showImage.size() < kMemorySize;
    if (endpoint != 0x02 || data.size() != (takesShow ? 64 : 128)) return UsbStalled;
    if (!takesShow) return SimulatedInterface::onWrite(endpoint, data);
    showImage.insert(showImage.end(), data.begin(), data.end());
    return UsbSuccess;
}
