/*
 * Holds the table of the simulated models and turns a name into a device. makeSimulatedInterface()
 * finds the entry and hands it to the entry's own maker, so that one class can play several models
 * that differ in their numbers. An entry without a maker becomes a plain SimulatedInterface.
 */
#include "simulators/SimulatedModels.h"

#include "simulators/SimulatedBront2.h"
#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedKavel5.h"
#include "simulators/SimulatedKavel6.h"
#include "simulators/SimulatedVarnak.h"

#include <algorithm>

const std::vector<SimulatedModel>& simulatedModels()
{
    using Bootloader = SimulatedModel::Bootloader;
    // Naming an instance of the template gives the address of a function, which fits the plain
    // pointer type Maker.
    constexpr auto key512 = SimulatedVarnak::make<SimulatedVarnak::DiffieHellman512>;
    constexpr auto key1024 = SimulatedVarnak::make<SimulatedVarnak::DiffieHellman1024>;
    // Built at the first call and never changed afterwards, so pointers to its entries stay valid
    // while the program runs. The order of the values is that of the fields in SimulatedModel, and
    // values left out at the end of a row take the defaults there: Kavel7A has a storage unit of 1
    // and no maker. A row that names a maker must therefore spell out the offset and the unit
    // before it, as in the 0 and 1 of Kavel5A.
    static const std::vector<SimulatedModel> models = {
        // Models that keep their shows as files
        {"Kavel7A", 0x0411, 100123, 0x0120, Bootloader::Plain, 36},
        {"Kavel7B", 0x0531, 107123, 0x0121, Bootloader::Cipher, 36},
        {"Kavel7C", 0x0551, 107124, 0x0100, Bootloader::Cipher, 106, 1024,
         SimulatedVarnak::make<SimulatedVarnak::EllipticCurve>},
        {"Bront1A", 0x0401, 1000, 0x0119, Bootloader::Plain, 36},
        {"Bront1A1K", 0x0401, 999, 0x0119, Bootloader::Plain, 36},
        {"Bront1B", 0x0471, 20123, 0x0119, Bootloader::Cipher, 36},
        {"Bront3A", 0x0481, 650123, 0x0103, Bootloader::Cipher, 128, 1024,
         SimulatedVarnak::make<SimulatedVarnak::DiffieHellman1024>},

        // Models that keep one image of a show, or none
        {"Kavel5A", 0x0101, 293738123, 136, Bootloader::None, 0, 1, SimulatedKavel5::make},
        {"Kavel5C", 0x0201, 562173000, 136, Bootloader::None, 0, 1, SimulatedKavel5::make},
        {"Kavel5D", 0x0303, 61901500, 137, Bootloader::None, 0, 1, SimulatedKavel5::make},
        {"Kavel6A", 0x0302, 60817123, 115, Bootloader::None, 0, 1, SimulatedKavel6::make},
        {"Kavel6C", 0x0301, 61820123, 115, Bootloader::None, 0, 1, SimulatedKavel6::make},
        {"Kavel8A", 0x0421, 120123, 0x0109, Bootloader::Cipher, 0, 1, key1024},
        {"Kavel8C", 0x0431, 150123, 0x0108, Bootloader::Cipher, 0, 1, key1024},
        {"Kavel9A", 0x0441, 700123, 0x0111, Bootloader::Cipher, 0, 1, key1024},
        {"Kavel9B", 0x0511, 720123, 0x0121, Bootloader::PolledCipher, 0, 1, key512},
        {"Kavel9C", 0x0451, 750123, 0x0111, Bootloader::Cipher, 0, 1, key1024},
        {"Mokki1A", 0x0541, 800123, 0x0004, Bootloader::PolledCipher1, 0, 1,
         SimulatedVarnak::make<SimulatedVarnak::EllipticCurve>},
        {"Bront2A", 0x0461, 400123, 0x0112, Bootloader::Cipher, 0, 1,
         SimulatedBront2::make<SimulatedVarnak::Clear, 432>},
        {"Bront2B", 0x0501, 450123, 0x0092, Bootloader::PolledCipher, 0, 1,
         SimulatedBront2::make<SimulatedVarnak::DiffieHellman512, 808>},
        {"Bront2C", 0x0521, 454123, 0x0091, Bootloader::PolledCipher, 0, 1,
         SimulatedBront2::make<SimulatedVarnak::DiffieHellman512, 422>},
    };
    return models;
}

const SimulatedModel* findSimulatedModel(const std::string& name)
{
    const std::vector<SimulatedModel>& models = simulatedModels();
    // The name in the table is a pointer, but comparing it with a std::string compares the
    // characters. The case counts, and the first match wins, so names must be unique.
    const auto found =
        std::find_if(models.begin(), models.end(), [&](const SimulatedModel& model) { return model.name == name; });
    // The pointer leads into the table itself; the caller must not delete it.
    return found != models.end() ? &*found : nullptr;
}

std::shared_ptr<SimulatedInterface> makeSimulatedInterface(const std::string& name)
{
    const SimulatedModel* model = findSimulatedModel(name);
    if (!model) return nullptr;
    // Nothing is kept between calls: asking twice for Kavel5A gives two devices with the same
    // serial number, which are told apart only by their sockets.
    return model->make ? model->make(*model) : std::make_shared<SimulatedInterface>(*model);
}
