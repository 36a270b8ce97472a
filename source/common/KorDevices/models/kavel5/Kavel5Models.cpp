#include "KorDevices/models/kavel5/Kavel5Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"

namespace {

using Model = ModelDescription;

constexpr Model kavel5(int productType, std::int32_t productId, std::uint16_t firmwareVersion)
{
    Model model;
    model.productType = productType;
    model.picture = DevicePictures::kKavel;
    model.firmware = VAK_FirmwareSet::onlyVersion(firmwareVersion);
    model.universes = {2, {Model::kOutputOnly, {512, true, false}}};
    model.buttons = {"Next", "Previous", "Zone"};
    model.commit.write = Model::BlockWrite::Unsupported;
    model.usb.productId = productId;
    return model;
}

} // namespace

constexpr Model Models::kKavel5A = [] {
    Model model = kavel5(VAK_Tables::Kavel5A, 0x0101, 0x0136);
    model.serialNumbers = {293738000, 293780000};
    model.standAlone = StandAloneLimits::image(99, 40, 512, 255, StandAloneLimits::kCardSize);
    return model;
}();

constexpr Model Models::kKavel5C = [] {
    Model model = kavel5(VAK_Tables::Kavel5C, 0x0201, 0x0136);
    model.serialNumbers = {562173000, 562190000};
    return model;
}();

// Its unique ids have always named it a Kavel6D.
constexpr Model Models::kKavel5D = [] {
    Model model = kavel5(VAK_Tables::Kavel6D, 0x0303, 0x0137);
    model.serialNumbers = {61900001, 61901500};
    return model;
}();
