#include "KorDevices/models/kavel9/Kavel9Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"

namespace {

using Model = ModelDescription;

// The oldest supported version lies above the newest. What opens is the embedded version, and firmware from 1.19 on
// that speaks the library's protocol.
constexpr VAK_FirmwareSet VAK_Kavel9A_Firmware = {VAK_Tables::Kavel9A, 0x0119, 0x0111,
                                                  VAK_FirmwareSet::same({0x0111, 1350035491, 12120}), 128};
constexpr VAK_FirmwareSet VAK_Kavel9B_Firmware = {
    VAK_Tables::Kavel9B,
    0x0091,
    0x0121,
    {{{0x0120, 1363679009, 17412}, {0x0120, 1363679009, 17412}, {0x0121, 1418209793, 19656}}},
    128};
constexpr VAK_FirmwareSet VAK_Kavel9C_Firmware = {VAK_Tables::Kavel9C, 0x0091, 0x0111,
                                                  VAK_FirmwareSet::same({0x0111, 1326277497, 10064}), 128};
static_assert(VAK_Kavel9B_Firmware.checkFirmwareTable() && VAK_Kavel9C_Firmware.checkFirmwareTable());

constexpr Model kavel9()
{
    Model model;
    model.picture = DevicePictures::kKavel9;
    model.universes = Model::Universes::alike(1, Model::kInputAndOutput);
    model.parameters.size = 96;
    model.parameters.dmxTimingOffset = 36;
    model.commit.restart = Model::Restart::Never;
    return model;
}

} // namespace

constexpr Model Models::kKavel9A = [] {
    Model model = kavel9();
    model.productType = VAK_Tables::Kavel9A;
    model.firmware = VAK_Kavel9A_Firmware;
    model.standAlone = StandAloneLimits::image(20, 0, 512, 255, 8192);
    model.buttons = {"Next", "Previous", "Dimmer"};
    model.parameters.startingScene = {88, 4, -1};
    model.commit.write = Model::BlockWrite::Always;
    model.settingsFirmwareVersion = 0x0112;
    model.usb = {0x0441, Model::DmxWriteMode::AfterPrevious};
    model.bootloader = {"VAK_Kavel9A_BL", VAK_Tables::Kavel9ABootloader, 0x0440, Model::FlashProtocol::Cipher, 1};
    return model;
}();

constexpr Model Models::kKavel9B = [] {
    Model model = kavel9();
    model.productType = VAK_Tables::Kavel9B;
    model.firmware = VAK_Kavel9B_Firmware;
    model.standAlone = StandAloneLimits::image(255, 0, 256, 255, 28672);
    model.buttons = {"Next", "Previous", "Dimmer", "Func"};
    model.parameters.size = 90;
    model.parameters.startingScene = {84, 2, 0};
    model.commit.write = Model::BlockWrite::Always;
    model.settingsFirmwareVersion = 0x0121;
    model.usb = {0x0511, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Kavel9B_BL", VAK_Tables::Kavel9BBootloader, 0x0510, Model::FlashProtocol::PolledCipher, 2};
    return model;
}();

constexpr Model Models::kKavel9C = [] {
    Model model = kavel9();
    model.productType = VAK_Tables::Kavel9C;
    model.serialNumbers = {750001, 770000};
    model.firmware = VAK_Kavel9C_Firmware;
    model.usb = {0x0451, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Kavel9C_BL", VAK_Tables::Kavel9CBootloader, 0x0450, Model::FlashProtocol::Cipher, 1};
    return model;
}();
