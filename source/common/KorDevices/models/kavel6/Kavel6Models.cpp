#include "KorDevices/models/kavel6/Kavel6Models.h"

#include "KorDevices/models/ModelDescription.h"

namespace {

using Model = ModelDescription;

constexpr Model kavel6(int productType, std::int32_t productId)
{
    Model model;
    model.productType = productType;
    model.firmware = VAK_FirmwareSet::onlyVersion(0x0115);
    model.universes = Model::Universes::alike(1, {128, false, true});
    model.commit.write = Model::BlockWrite::Unsupported;
    model.usb.productId = productId;
    return model;
}

} // namespace

constexpr Model Models::kKavel6A = [] {
    Model model = kavel6(VAK_Tables::Kavel6A, 0x0302);
    model.serialNumbers = {60817000, 60830000};
    model.standAlone = StandAloneLimits::image(20, 0, 60, 15, 3072);
    return model;
}();

constexpr Model Models::kKavel6C = [] {
    Model model = kavel6(VAK_Tables::Kavel6C, 0x0301);
    model.serialNumbers = {61820000, 61900000};
    return model;
}();
