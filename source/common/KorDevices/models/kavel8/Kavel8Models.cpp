#include "KorDevices/models/kavel8/Kavel8Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_KorRtc.h"

namespace {

using Form = SettingTable::Form;
using Clock = VAK_KorRtc;
using Model = ModelDescription;

constexpr SettingTable::Row kInvertLines = [] {
    SettingTable::Row row = {14, 92, Form::OnOffInt, "Patch", "Invert DMX1/DMX2"};
    row.helpText = "Used for compatibility with old software that need to have DMX1 as output, and DMX2 as Input";
    return row;
}();

constexpr SettingTable::Row kKavel8ASettings[] = {
    {Clock::SummerDstItem, 32, Form::DayMonth}, {Clock::WinterDstItem, 34, Form::DayMonth},
    {Clock::TimeZoneItem, 64, Form::Int},       {Clock::LatitudeItem, 72, Form::Double},
    {Clock::LongitudeItem, 80, Form::Double},   kInvertLines,
};
constexpr SettingTable::Row kKavel8CSettings[] = {kInvertLines};

constexpr VAK_FirmwareSet VAK_Kavel8A_Firmware = {
    VAK_Tables::Kavel8A,
    0x0108,
    0x0109,
    {{{0x0109, 1398180057, 27980}, {0x0109, 1398180057, 27980}, {0x0109, 1413539004, 29236}}},
    128};
constexpr VAK_FirmwareSet VAK_Kavel8C_Firmware = {VAK_Tables::Kavel8C, 0x0108, 0x0108,
                                                  VAK_FirmwareSet::same({0x0108, 1392031045, 14868}), 128};
static_assert(VAK_Kavel8A_Firmware.checkFirmwareTable() && VAK_Kavel8C_Firmware.checkFirmwareTable());

constexpr Model kavel8()
{
    Model model;
    model.universes = Model::Universes::alike(2, Model::kInputAndOutput);
    model.parameters.size = 96;
    model.parameters.dmxTimingOffset = 36;
    return model;
}

} // namespace

constexpr Model Models::kKavel8A = [] {
    Model model = kavel8();
    model.productType = VAK_Tables::Kavel8A;
    model.picture = DevicePictures::kKavel8A;
    model.firmware = VAK_Kavel8A_Firmware;
    model.standAlone = StandAloneLimits::image(99, 100, 512, 255, 131072);
    model.buttons = {"Next", "Previous", "Dimmer"};
    model.parameters.settings = SettingTable(kKavel8ASettings);
    model.parameters.startingScene = {88, 4, -1};
    model.commit = {Model::BlockWrite::Always, Model::Restart::Always};
    model.usb = {0x0421, Model::DmxWriteMode::AfterPrevious};
    model.bootloader = {"VAK_Kavel8A_BL", VAK_Tables::Kavel8ABootloader, 0x0420, Model::FlashProtocol::Cipher, 0};
    return model;
}();

constexpr Model Models::kKavel8C = [] {
    Model model = kavel8();
    model.productType = VAK_Tables::Kavel8C;
    model.serialNumbers = {150001, 172000};
    model.picture = DevicePictures::kKavel8C;
    model.firmware = VAK_Kavel8C_Firmware;
    model.parameters.settings = SettingTable(kKavel8CSettings);
    model.commit.restart = Model::Restart::Never;
    model.usb = {0x0431, Model::DmxWriteMode::AfterPrevious};
    model.bootloader = {"VAK_Kavel8C_BL", VAK_Tables::Kavel8CBootloader, 0x0430, Model::FlashProtocol::Cipher, 0};
    return model;
}();
