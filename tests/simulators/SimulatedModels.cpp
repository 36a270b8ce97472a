#include "simulators/SimulatedModels.h"

#include "simulators/SimulatedInterface.h"
#include "simulators/SimulatedVarnak.h"

#include <algorithm>

const std::vector<SimulatedModel>& simulatedModels()
{
    using Bootloader = SimulatedModel::Bootloader;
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
    };
    return models;
}

const SimulatedModel* findSimulatedModel(const std::string& name)
{
    const std::vector<SimulatedModel>& models = simulatedModels();
    const auto found =
        std::find_if(models.begin(), models.end(), [&](const SimulatedModel& model) { return model.name == name; });
    return found != models.end() ? &*found : nullptr;
}

std::shared_ptr<SimulatedInterface> makeSimulatedInterface(const std::string& name)
{
    const SimulatedModel* model = findSimulatedModel(name);
    if (!model) return nullptr;
    return model->make ? model->make(*model) : std::make_shared<SimulatedInterface>(*model);
}
