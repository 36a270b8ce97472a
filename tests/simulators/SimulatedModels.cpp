#include "simulators/SimulatedModels.h"

#include "simulators/SimulatedInterface.h"

#include <algorithm>

const std::vector<SimulatedModel>& simulatedModels()
{
    using Bootloader = SimulatedModel::Bootloader;
    static const std::vector<SimulatedModel> models = {
        // Models that keep their shows as files
        {"Kavel7A", 0x0411, 100123, 0x0120, Bootloader::Plain, 36},
        {"Kavel7B", 0x0531, 107123, 0x0121, Bootloader::Cipher, 36},
        {"Bront1A", 0x0401, 1000, 0x0119, Bootloader::Plain, 36},
        {"Bront1A1K", 0x0401, 999, 0x0119, Bootloader::Plain, 36},
        {"Bront1B", 0x0471, 20123, 0x0119, Bootloader::Cipher, 36},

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
