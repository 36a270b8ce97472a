/*
 * Plays the device's side of a key agreement and deciphers the frames that follow it. A host reads
 * the public value in pieces, writes its own, then writes to the state index as go-ahead; only
 * after that does onWrite run frames through the key stream.
 */
#include "simulators/SimulatedVarnak.h"

#include <algorithm>

namespace {

constexpr std::size_t kPieceSize = 64;
constexpr std::uint16_t kStateIndex = 1;

} // namespace

SimulatedVarnak::SimulatedVarnak(const SimulatedModel& model, Key key) : SimulatedInterface(model)
{
    // Clear leaves the agreement null, so onRequest hands key requests to the base class.
    if (key == EllipticCurve)
        agreement = SimulatedKeyAgreement::ellipticCurve();
    else if (key != Clear)
        agreement = SimulatedKeyAgreement::diffieHellman(key == DiffieHellman512 ? 512 : 1024);
}

std::vector<std::uint8_t> SimulatedVarnak::levels(int universe) const
{
    std::lock_guard<std::recursive_mutex> guard(mutex);
    return deciphered[universe];
}

std::int32_t SimulatedVarnak::onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    if (request.request == kKeyRequest && agreement && !isBootloader()) return answerKeyRequest(request, data);
    return SimulatedInterface::onRequest(request, data);
}

std::int32_t SimulatedVarnak::answerKeyRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data)
{
    if (request.index == kStateIndex) {
        if (data.size() != 1) return UsbStalled;
        // A go-ahead in another state succeeds too, but changes nothing.
        if (request.fromDevice)
            data[0] = keyState;
        else if (keyState == WaitsForGoAhead && obeysGoAhead)
            keyState = InSession;
        return UsbSuccess;
    }
    if (request.fromDevice) {
        const std::vector<std::uint8_t> value = agreement->publicValue();
        // The request's value picks the piece: of 128 bytes, 0 and 1 give offsets 0 and 64, and 2
        // stalls.
        const std::size_t offset = request.value * kPieceSize;
        if (data.size() != kPieceSize || offset >= value.size()) return UsbStalled;
        std::copy_n(&value[offset], kPieceSize, data.begin());
        return UsbSuccess;
    }
    // A refused value also ends a running session, as the state falls back to NoSession.
    keyStream = agreement->agree(data);
    keyState = keyStream ? WaitsForGoAhead : NoSession;
    return keyStream ? UsbSuccess : UsbStalled;
}

std::int32_t SimulatedVarnak::onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data)
{
    // A blocked frame returns first, so it doesn't count as one of those to lose. Neither kind
    // moves the key stream on.
    if (blockedEndpoints.count(endpoint) != 0) return UsbPending;
    if (framesToLose > 0) {
        --framesToLose;
        return UsbCancelled;
    }
    if (const std::int32_t result = SimulatedInterface::onWrite(endpoint, data)) return result;

    std::vector<std::uint8_t>& frame = deciphered[endpoint / 3]; // 0x02, 0x05, 0x08
    frame = data;
    // Each word covers four bytes, lowest first: 0x04030201 changes them by 1, 2, 3 and 4. A rest
    // of under four bytes stays as it came.
    for (std::size_t first = 0; keyState == InSession && first + 4 <= frame.size(); first += 4) {
        const std::uint32_t word = keyStream();
        for (std::size_t byte = 0; byte < 4; ++byte)
            frame[first + byte] ^= static_cast<std::uint8_t>(word >> 8 * byte);
    }
    return UsbSuccess;
}
