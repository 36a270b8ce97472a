#include "simulators/SimulatedUsbDevice.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

#include <utility>

std::vector<SimulatedUsbDevice::Transfer> SimulatedUsbDevice::takeTransfers()
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return std::exchange(transfers, {});
}

void SimulatedUsbDevice::failOnce(int goodRequests, Fault fault)
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    goodRequestsLeft = goodRequests;
    plannedFault = fault;
}

bool SimulatedUsbDevice::isFaultAhead() const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return plannedFault != Fault::None && goodRequestsLeft >= 0;
}

std::int32_t SimulatedUsbDevice::answerWithFault(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    const Fault fault = plannedFault;
    const bool due = fault != Fault::None && goodRequestsLeft-- == 0;
    if (!due) return onRequest(request, data);
    if (fault != Fault::Stall && fault != Fault::LostAnswer && (!request.fromDevice || data.empty()))
        return onRequest(request, data); // there is no answer to spoil
    plannedFault = Fault::None;
    if (fault == Fault::Stall) return UsbFailure;
    if (const std::int32_t result = onRequest(request, data)) return result;
    switch (fault) {
    case Fault::LostAnswer:
        return UsbTimedOut;
    case Fault::EmptyAnswer:
        data.clear();
        break;
    case Fault::ShortAnswer:
        data.resize(data.size() / 2);
        break;
    default:
        for (std::size_t i = 0; i < data.size(); ++i)
            data[i] ^= static_cast<std::uint8_t>(37 * i + 91);
        break;
    }
    return UsbSuccess;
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
            result = answerWithFault(request, data);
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
