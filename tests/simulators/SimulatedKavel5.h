#pragma once

#include "simulators/SimulatedInterface.h"

// An interface of the Kavel5 family. All it knows lies in one memory, whose addresses wrap.
class SimulatedKavel5 : public SimulatedInterface
{
public:
    static constexpr std::size_t kAreaAddress = 0x3200;

    static std::shared_ptr<SimulatedInterface> make(const SimulatedModel& model);
    explicit SimulatedKavel5(const SimulatedModel& model);

    std::vector<std::uint8_t> levels(int universe) const override { return lastFrame(universe); }

    std::vector<std::uint8_t> memory = std::vector<std::uint8_t>(0x20000);

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override;
    std::int32_t onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data) override;
    std::int32_t onRead(std::uint8_t endpoint, std::vector<std::uint8_t>& data) override;
};
