#pragma once

#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedKeyAgreement.h"

#include <array>
#include <memory>
#include <set>

// An interface of the second NXP family: it agrees a key, and deciphers the frames of all its lines with one key
// stream, in the order in which they arrive.
class SimulatedVarnak : public SimulatedInterface
{
public:
    static constexpr std::uint8_t kKeyRequest = 33;
    enum Key { Clear, DiffieHellman512, DiffieHellman1024, EllipticCurve };
    enum KeyState : std::uint8_t { NotReady = 0, NoSession = 1, WaitsForGoAhead = 3, InSession = 4 };

    // For SimulatedModel::make.
    template <Key key>
    static std::shared_ptr<SimulatedInterface> make(const SimulatedModel& model)
    {
        return std::make_shared<SimulatedVarnak>(model, key);
    }

    SimulatedVarnak(const SimulatedModel& model, Key key);

    std::vector<std::uint8_t> levels(int universe) const override;

    std::unique_ptr<SimulatedKeyAgreement> agreement; // null for a model that takes its frames in clear
    std::uint8_t keyState = NoSession;
    bool obeysGoAhead = true;
    std::set<std::uint8_t> blockedEndpoints; // frames for them have to wait
    int framesToLose = 0;                    // the next ones fail on the wire

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override;
    std::int32_t onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data) override;

private:
    std::int32_t answerKeyRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data);

    SimulatedKeyAgreement::KeyStream keyStream;
    std::array<std::vector<std::uint8_t>, 3> deciphered;
};
