#include "KorDevices/models/kavel7/Kavel7Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_KorEthernetInterface.h"
#include "devices/kor/VAK_KorRtc.h"

namespace {

using Form = SettingTable::Form;
using Clock = VAK_KorRtc;
using Ethernet = VAK_KorEthernetInterface;
using Model = ModelDescription;

constexpr SettingTable::Row kKavel7ASettings[] = {
    {Clock::SummerDstItem, 40, Form::DayMonth}, {Clock::WinterDstItem, 42, Form::DayMonth},
    {Clock::TimeZoneItem, 48, Form::Int},       {Clock::LatitudeItem, 56, Form::Double},
    {Clock::LongitudeItem, 64, Form::Double},
};

constexpr SettingTable::Row kKavel7BSettings[] = {
    {Clock::SummerDstItem, 40, Form::DayMonth}, {Clock::WinterDstItem, 42, Form::DayMonth},
    {Clock::TimeZoneItem, 48, Form::Int},       {Clock::LatitudeItem, 56, Form::Double},
    {Clock::LongitudeItem, 64, Form::Double},   {Ethernet::EnableItem, 96, Form::OnOff},
    {Ethernet::DhcpItem, 97, Form::OnOff},      {Ethernet::AddressItem, 98, Form::Address},
    {Ethernet::MaskItem, 102, Form::Address},   {Ethernet::GatewayItem, 106, Form::Address},
};

constexpr SettingTable::Row kKavel7CSettings[] = {
    {Clock::SummerDstItem, 32, Form::DayMonth}, {Clock::WinterDstItem, 34, Form::DayMonth},
    {Clock::TimeZoneItem, 64, Form::Int},       {Clock::LatitudeItem, 72, Form::Double},
    {Clock::LongitudeItem, 80, Form::Double},   {Ethernet::EnableItem, 92, Form::OnOff},
    {Ethernet::DhcpItem, 93, Form::OnOff},      {Ethernet::AddressItem, 94, Form::Address},
    {Ethernet::MaskItem, 98, Form::Address},    {Ethernet::GatewayItem, 102, Form::Address},
};

constexpr VAK_FirmwareSet VAK_Kavel7A_Firmware = {VAK_Tables::Kavel7A, 0x0120, 0x0121,
                                                  VAK_FirmwareSet::same({0x0120, 1390898263, 79116})};
constexpr VAK_FirmwareSet VAK_Kavel7B_Firmware = {
    VAK_Tables::Kavel7B,
    0x0120,
    0x0121,
    {{{0x0121, 1400763868, 78092}, {0x0121, 1400763868, 78092}, {0x0121, 1418024994, 78332}}},
    128};
constexpr VAK_FirmwareSet VAK_Kavel7C_Firmware = {
    VAK_Tables::Kavel7C,
    0x0100,
    0x0100,
    {{{0x0100, 1372411370, 429900}, {0x0100, 1368774503, 428748}, {0x0100, 1371730353, 429140}}},
    128};
static_assert(VAK_Kavel7A_Firmware.checkFirmwareTable() && VAK_Kavel7B_Firmware.checkFirmwareTable() &&
              VAK_Kavel7C_Firmware.checkFirmwareTable());

constexpr Model kavel7()
{
    Model model;
    model.picture = DevicePictures::kKavel;
    model.universes = Model::Universes::alike(3, Model::kInputAndOutput);
    model.buttons = {"Next", "Previous", "Zone"};
    return model;
}

} // namespace

constexpr Model Models::kKavel7A = [] {
    Model model = kavel7();
    model.productType = VAK_Tables::Kavel7A;
    model.firmware = VAK_Kavel7A_Firmware;
    model.parameters.size = 96;
    model.parameters.settings = SettingTable(kKavel7ASettings);
    model.parameters.dmxTimingOffset = 72;
    model.parameters.storageSizeOffset = 36;
    model.parameters.mayBeErased = true;
    model.commit.write = Model::BlockWrite::AfterAnyItem;
    model.standAlone = StandAloneLimits::files(495, 40, 1024, {99, 5, 5, 1, SampledLimits::kAllFrequencies, false, 99});
    model.usb = {0x0411, Model::DmxWriteMode::DropWhileBusy};
    model.bootloader = {"VAK_Kavel7A_BL", VAK_Tables::Kavel7ABootloader, 0x0410, Model::FlashProtocol::Plain};
    return model;
}();

constexpr Model Models::kKavel7B = [] {
    Model model = kavel7();
    model.productType = VAK_Tables::Kavel7B;
    model.serialNumbers = {107001, 115000};
    model.firmware = VAK_Kavel7B_Firmware;
    model.parameters.size = 112;
    model.parameters.settings = SettingTable(kKavel7BSettings);
    model.parameters.dmxTimingOffset = 72;
    model.parameters.storageSizeOffset = 36;
    model.commit.write = Model::BlockWrite::AfterAnyItem;
    model.standAlone = StandAloneLimits::files(250, 40, 1024, {50, 5, 5, 1, SampledLimits::kAllFrequencies, false, 99});
    model.usb = {0x0531, Model::DmxWriteMode::DropWhileBusy};
    model.bootloader = {"VAK_Kavel7B_BL", VAK_Tables::Kavel7BBootloader, 0x0530, Model::FlashProtocol::Cipher, 8};
    return model;
}();

constexpr Model Models::kKavel7C = [] {
    Model model = kavel7();
    model.productType = VAK_Tables::Kavel7C;
    model.serialNumbers = {107001, 115000};
    model.firmware = VAK_Kavel7C_Firmware;
    model.universes.startAsOutputs = true;
    model.parameters.size = 115;
    model.parameters.settings = SettingTable(kKavel7CSettings);
    model.parameters.dmxTimingOffset = 36;
    model.parameters.storageSizeOffset = 106;
    model.parameters.storageSizeUnit = 1024;
    model.commit = {Model::BlockWrite::AfterAnyItem, Model::Restart::Always};
    model.standAlone =
        StandAloneLimits::files(350, 500, 1024, {50, 7, 7, 2, SampledLimits::kAllFrequencies, false, 50});
    model.usb = {0x0551, Model::DmxWriteMode::AfterPrevious};
    model.bootloader = {"VAK_Kavel7C_BL", VAK_Tables::Kavel7CBootloader, 0x0550, Model::FlashProtocol::Cipher, 8};
    return model;
}();
