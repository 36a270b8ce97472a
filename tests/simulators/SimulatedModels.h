#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class SimulatedInterface;

// One model of USB interface as the simulator plays it. Deliberately independent of the library's ModelDescription: a
// wrong number in one of the two makes a test fail.
struct SimulatedModel
{
    enum class Bootloader {
        None,
        Plain,
        Cipher,       // wants a header of 128 bytes before an image
        PolledCipher, // and is busy after it: status 0, then 1
        PolledCipher1 // a header of 33 bytes; status 1, then 0
    };
    // Makes the hardware, for families that behave in a way of their own: a class derived from SimulatedInterface.
    using Maker = std::shared_ptr<SimulatedInterface> (*)(const SimulatedModel& model);

    const char* name;
    std::uint16_t productId;
    std::uint32_t serialNumber;
    std::uint16_t firmwareVersion; // the release number in the USB descriptor
    Bootloader bootloader = Bootloader::None;
    std::size_t storageSizeOffset = 0; // in the parameter block; 0 for a model without files
    std::uint32_t storageSizeUnit = 1;
    Maker make = nullptr;
};

const std::vector<SimulatedModel>& simulatedModels();
// Null for an unknown name.
const SimulatedModel* findSimulatedModel(const std::string& name);
// An interface of that model, named "STAGE" where it can have a name. Null for an unknown model.
std::shared_ptr<SimulatedInterface> makeSimulatedInterface(const std::string& model);
