#include "simulators/SimulatedUsbDevice.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

#include <utility>

std::vector<SimulatedUsbDevice::Transfer> SimulatedUsbDevice::takeTransfers()
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return std::exchange(transfers, {});
}

std::int32_t SimulatedUsbDevice::answer(std::uint8_t endpoint, const UsbConnection::Request& request,
                                        std::vector<std::uint8_t>& data)
{
    if (hangs) return UsbPending;
    std::lock_guard<std::recursive_mutex> guard(mutex);
    const bool isRequest = endpoint == 0;
    std::int32_t result = failure;
    if (result == UsbSuccess && isRequest && stalledRequests.count(request.request) != 0) result = UsbStalled;
    if (result == UsbSuccess) {
        if (isRequest)
            result = onRequest(request, data);
        else
            result = endpoint & 0x80 ? onRead(endpoint, data) : onWrite(endpoint, data);
    }
    if (result == UsbPending) return result;

    const auto cut = shortAnswers.find(request.request);
    if (isRequest && request.fromDevice && cut != shortAnswers.end() && cut->second < data.size())
        data.resize(cut->second);
    transfers.push_back({endpoint, request, data, result, currentMicroseconds()});
    return result;
}
