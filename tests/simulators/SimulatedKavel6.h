#pragma once

#include "simulators/SimulatedInterface.h"

// An interface of the Kavel6 family. A show comes in through the endpoint of the frames.
class SimulatedKavel6 : public SimulatedInterface
{
public:
    static std::shared_ptr<SimulatedInterface> make(const SimulatedModel& model);
    explicit SimulatedKavel6(const SimulatedModel& model);

    std::vector<std::uint8_t> levels(int universe) const override { return lastFrame(universe); }
    void startAnew() override;

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override;
    std::int32_t onWrite(std::uint8_t endpoint, const std::vector<std::uint8_t>& data) override;
};
