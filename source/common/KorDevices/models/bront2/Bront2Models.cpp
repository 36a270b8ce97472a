#include "KorDevices/models/bront2/Bront2Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"

namespace {

using Form = SettingTable::Form;
using Row = SettingTable::Row;
using Model = ModelDescription;
using Choices = std::vector<VAK_Variant>;

Choices dimmerRanges()
{
    return SettingTable::numbered({"0->100%", "0->200 % saturate color to white form 100%-200%"});
}

Choices colorModes()
{
    return SettingTable::numbered({"RGB", nullptr, "Temperature"});
}

Choices sceneValues()
{
    return SettingTable::numbered({"Same values for All scenes", "Scpecific values for each scene",
                                   "Reset to default values after selecting a new scene"});
}

Choices portFunctions()
{
    return SettingTable::numbered({"Disabled", "Toggle On/Toggle Off (rising edge)", "Next (rising edge)",
                                   "Next + Off (rising edge)", "Turn On (rising edge)", "Turn Off (rising edge)",
                                   "Port 1"});
}

constexpr Row dimmerRangeRow(int id, std::size_t offset)
{
    return {id, offset, Form::Choice, "Dimmer", "Range", "", 0, 0, dimmerRanges};
}

constexpr Row sceneValuesRow(int id, std::size_t offset)
{
    return {id, offset, Form::Choice, "Parameters", "Color/Dimmer", "", 0, 0, sceneValues};
}

// The Bront2A and the Bront2C have the same fields, six bytes apart.
template <std::size_t first>
constexpr Row kBront2ACSettings[] = {
    {15, first + 185, Form::Word, "ON / OFF / Mode button", "Hold Time", "ms", 60, 10000},
    dimmerRangeRow(23, first),
    {24, first + 1, Form::Choice, "Parameters", "Color Mode", "", 0, 0, colorModes},
    sceneValuesRow(25, first + 2),
    {26, first + 3, Form::Choice, "Port", "Function", "", 0, 0, portFunctions},
};
constexpr Row kBront2BSettings[] = {dimmerRangeRow(21, 91), sceneValuesRow(22, 93)};

constexpr VAK_FirmwareSet VAK_Bront2A_Firmware = {
    VAK_Tables::Bront2A,
    0x0111,
    0x0112,
    {{{0x0111, 1338901848, 13052}, {0x0111, 1338901848, 13052}, {0x0112, 1385653836, 14248}}},
    128};
constexpr VAK_FirmwareSet VAK_Bront2B_Firmware = {VAK_Tables::Bront2B, 0x0091, 0x0092,
                                                  VAK_FirmwareSet::same({0x0092, 1398179192, 26196}), 128};
constexpr VAK_FirmwareSet VAK_Bront2C_Firmware = {VAK_Tables::Bront2C, 0x0091, 0x0091,
                                                  VAK_FirmwareSet::same({0x0091, 1398179505, 23160}), 128};
static_assert(VAK_Bront2A_Firmware.checkFirmwareTable() && VAK_Bront2B_Firmware.checkFirmwareTable() &&
              VAK_Bront2C_Firmware.checkFirmwareTable());

// The two small panels.
constexpr Model bront2AC()
{
    Model model;
    model.universes = Model::Universes::alike(1, {128, false, true});
    model.buttons = {"Right", "Left", "MODE/ON/OFF"};
    model.inputPortMask = 0x01;
    model.standAlone = StandAloneLimits::image(24, 0, 128, 1, 4096);
    model.parameters.dmxTimingOffset = 36;
    return model;
}

} // namespace

constexpr Model Models::kBront2A = [] {
    Model model = bront2AC();
    model.productType = VAK_Tables::Bront2A;
    model.picture = DevicePictures::kBront2A;
    model.firmware = VAK_Bront2A_Firmware;
    model.parameters.size = 432;
    model.parameters.settings = SettingTable(kBront2ACSettings<97>);
    model.commit.write = Model::BlockWrite::Always;
    model.usb = {0x0461, Model::DmxWriteMode::AfterPrevious};
    model.bootloader = {"VAK_Bront2A_BL", VAK_Tables::Bront2ABootloader, 0x0460, Model::FlashProtocol::Cipher, 4};
    return model;
}();

constexpr Model Models::kBront2B = [] {
    Model model;
    model.productType = VAK_Tables::Bront2B;
    model.picture = DevicePictures::kBront2BC;
    model.firmware = VAK_Bront2B_Firmware;
    model.standAlone = StandAloneLimits::image(99, 0, 512, 255, 77824);
    model.universes = Model::Universes::alike(1, Model::kOutputOnly);
    model.buttons = {"Next", "Previous", "Mode", "On/Off"};
    model.parameters.size = 808;
    model.parameters.settings = SettingTable(kBront2BSettings);
    model.parameters.dmxTimingOffset = 36;
    model.commit.write = Model::BlockWrite::Always;
    model.settingsFirmwareVersion = 0x0092;
    model.usb = {0x0501, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Bront2B_BL", VAK_Tables::Bront2BBootloader, 0x0500, Model::FlashProtocol::PolledCipher, 5};
    return model;
}();

constexpr Model Models::kBront2C = [] {
    Model model = bront2AC();
    model.productType = VAK_Tables::Bront2C;
    model.serialNumbers = {454001, 459500};
    model.picture = DevicePictures::kBront2BC;
    model.firmware = VAK_Bront2C_Firmware;
    model.parameters.size = 422;
    model.parameters.settings = SettingTable(kBront2ACSettings<91>);
    model.usb = {0x0521, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Bront2C_BL", VAK_Tables::Bront2CBootloader, 0x0520, Model::FlashProtocol::PolledCipher, 6};
    return model;
}();
