/*
 * Builds one model's description as a compile-time constant: a lambda starts from the struct's
 * default values, sets the fields in which this model differs, and returns the result.
 */
#include "KorDevices/models/mokki1/MokkiModels.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"

namespace {

using Model = ModelDescription;

constexpr VAK_FirmwareSet VAK_Mokki1A_Firmware = {VAK_Tables::Mokki1A, 0x0000, 0x0004,
                                                  VAK_FirmwareSet::same({0x0004, 1415889292, 19200}), 33};
// A firmware row that fails its own table check stops the build here.
static_assert(VAK_Mokki1A_Firmware.checkFirmwareTable());

} // namespace

// The extern declaration in the header must come first: it gives the constant external linkage,
// which constexpr alone would not.
constexpr Model Models::kMokki1A = [] {
    Model model;
    model.productType = VAK_Tables::Mokki1A;
    model.serialNumbers = {800001, 825000};
    model.picture = DevicePictures::kKavel9;
    model.firmware = VAK_Mokki1A_Firmware;
    // 255 scenes, no time triggers, 256 channels, ports up to 255 and 28672 bytes; the byte order
    // stays at its default, high byte first.
    model.standAlone = StandAloneLimits::image(255, 0, 256, 255, 28672);
    model.universes = Model::Universes::alike(1, Model::kInputAndOutput);
    model.buttons = {"Next"};
    model.inputPortMask = 0x07;
    model.parameters.size = 90;
    model.parameters.startingScene = {84, 2, -1};
    model.parameters.dmxTimingOffset = 36;
    model.commit.restart = Model::Restart::Never;
    model.settingsFirmwareVersion = 0x0121;
    model.usb = {0x0541, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Mokki1A_BL", VAK_Tables::Mokki1ABootloader, 0x0540, Model::FlashProtocol::PolledCipher1,
                        9};
    return model;
}();
