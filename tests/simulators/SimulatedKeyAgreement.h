#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

// A device's side of the key agreement. It knows the secrets that belong to the stand-ins of VAK_MakerData, and works
// with no other keys.
class SimulatedKeyAgreement
{
public:
    using Bytes = std::vector<std::uint8_t>;
    using KeyStream = std::function<std::uint32_t()>;

    // The device's private number. With 0 its public value is 1, and so is the key.
    static std::unique_ptr<SimulatedKeyAgreement> diffieHellman(unsigned bits, std::uint32_t secret = 0x2545F491);
    static std::unique_ptr<SimulatedKeyAgreement> ellipticCurve();

    virtual ~SimulatedKeyAgreement() = default;
    virtual Bytes publicValue() const = 0;
    // Empty when the host's value makes no sense.
    virtual KeyStream agree(const Bytes& hostValue) const = 0;
};
