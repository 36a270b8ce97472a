#pragma once

#include "simulators/SimulatedVarnak.h"

// A Bront2 wall panel: it restarts by itself when its parameter block was written, and can be busy with a command.
class SimulatedBront2 : public SimulatedVarnak
{
public:
    // For SimulatedModel::make.
    template <Key key, std::size_t blockSize>
    static std::shared_ptr<SimulatedInterface> make(const SimulatedModel& model)
    {
        return std::make_shared<SimulatedBront2>(model, key, blockSize);
    }

    SimulatedBront2(const SimulatedModel& model, Key key, std::size_t blockSize) : SimulatedVarnak(model, key)
    {
        parameters.resize(blockSize);
    }

    int busyPolls = 0; // how many more questions it answers with "busy"

protected:
    std::int32_t onRequest(const UsbConnection::Request& request, std::vector<std::uint8_t>& data) override
    {
        if (!isBootloader() && request.request == BusyStatus && busyPolls > 0) {
            --busyPolls;
            data.assign(1, 1);
            return UsbSuccess;
        }
        if (!isBootloader() && request.request == ParameterBlock && !request.fromDevice) {
            if (data.size() != parameters.size()) return UsbStalled;
            ++restarts;
            restartAs(productId, restartTime);
        }
        return SimulatedVarnak::onRequest(request, data);
    }
};
