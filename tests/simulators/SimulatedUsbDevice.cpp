/*
 * Decides how a device answers one transfer, including the errors planned for it. answer() applies
 * the lasting conditions first, then serveWithFault() the single planned fault, and serve() passes
 * the rest to the handlers for requests, reads and writes. Transfers that end are logged for
 * takeTransfers(); a pending one is not, because it will be asked again.
 */
#include "simulators/SimulatedUsbDevice.h"

#include "runtime/threads/VAK_ElapsedTimer.h"

#include <utility>

namespace {

bool isInput(std::uint8_t endpoint)
{
    return endpoint & 0x80;
}

} // namespace

std::vector<SimulatedUsbDevice::Transfer> SimulatedUsbDevice::takeTransfers()
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return std::exchange(transfers, {});
}

void SimulatedUsbDevice::failOnce(int goodRequests, Fault fault)
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // With 2, two transfers pass and the third meets the fault. Reads from input endpoints do not
    // count.
    goodRequestsLeft = goodRequests;
    plannedFault = fault;
}

bool SimulatedUsbDevice::isFaultAhead() const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    // The count falls below 0 when the fault's turn has come, even if there was no answer to
    // spoil.
    return plannedFault != Fault::None && goodRequestsLeft >= 0;
}

std::int32_t SimulatedUsbDevice::pullPlug()
{
    // The negative time means no return by itself; SimulatedUsb does the unplugging once this
    // answer is given.
    restartAs(productId, -1);
    return UsbDisconnected;
}

std::int32_t SimulatedUsbDevice::serve(std::uint8_t endpoint, const UsbConnection::Request& request,
                                       std::vector<std::uint8_t>& data)
{
    if (endpoint == 0) return onRequest(request, data);
    return isInput(endpoint) ? onRead(endpoint, data) : onWrite(endpoint, data);
}

std::int32_t SimulatedUsbDevice::serveWithFault(std::uint8_t endpoint, const UsbConnection::Request& request,
                                                std::vector<std::uint8_t>& data)
{
    const Fault fault = plannedFault;
    // The decrement stands last, so transfers that do not count leave the number alone.
    const bool due = fault != Fault::None && !isInput(endpoint) && goodRequestsLeft-- == 0;
    if (!due) return serve(endpoint, request, data);
    const bool spoilsAnswer = fault != Fault::Stall && fault != Fault::LostAnswer && fault != Fault::PulledPlug;
    if (spoilsAnswer && (!request.fromDevice || data.empty())) return serve(endpoint, request, data); // there is none
    plannedFault = Fault::None;
    // These two end before serve(), so the device does nothing. A lost answer comes after it: the
    // request has taken effect, but the host sees a timeout.
    if (fault == Fault::PulledPlug) return pullPlug();
    if (fault == Fault::Stall) return UsbFailure;
    if (const std::int32_t result = serve(endpoint, request, data)) return result;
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
        // The length stays and the bytes change by a fixed pattern, the same in each run: the
        // first is combined with 91, the second with 128.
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
    if (result == UsbSuccess) result = serveWithFault(endpoint, request, data);
    if (result == UsbPending) return result;

    // Cutting comes before logging, so the log holds what the host received.
    const auto cut = shortAnswers.find(request.request);
    if (isRequest && request.fromDevice && cut != shortAnswers.end() && cut->second < data.size())
        data.resize(cut->second);
    transfers.push_back({endpoint, request, data, result, currentMicroseconds()});
    return result;
}
