#include "KorDevices/models/bront3/Bront3Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_KorEthernetInterface.h"
#include "devices/kor/VAK_KorRtc.h"

namespace {

using Form = SettingTable::Form;
using Clock = VAK_KorRtc;
using Ethernet = VAK_KorEthernetInterface;
using Model = ModelDescription;

constexpr SettingTable::Row kBront3ASettings[] = {
    {Clock::SummerDstItem, 32, Form::DayMonth}, {Clock::WinterDstItem, 34, Form::DayMonth},
    {Clock::TimeZoneItem, 64, Form::Int},       {Clock::LatitudeItem, 72, Form::Double},
    {Clock::LongitudeItem, 80, Form::Double},   {Ethernet::EnableItem, 104, Form::OnOff},
    {Ethernet::DhcpItem, 105, Form::OnOff},     {Ethernet::AddressItem, 106, Form::Address},
    {Ethernet::MaskItem, 110, Form::Address},   {Ethernet::GatewayItem, 114, Form::Address},
    {Ethernet::MacItem, 118, Form::Mac},
};

constexpr VAK_FirmwareSet VAK_Bront3A_Firmware = {
    VAK_Tables::Bront3A,
    0x0100,
    0x0103,
    {{{0x0103, 1407143640, 470152}, {0x0103, 1407143640, 470152}, {0x0103, 1418225907, 435696}}},
    128};
static_assert(VAK_Bront3A_Firmware.checkFirmwareTable());

} // namespace

constexpr Model Models::kBront3A = [] {
    Model model;
    model.productType = VAK_Tables::Bront3A;
    model.serialNumbers = {650001, 655000};
    model.picture = DevicePictures::kBront3A;
    model.firmware = VAK_Bront3A_Firmware;
    model.universes = Model::Universes::alike(2, Model::kOutputOnly);
    model.universes.startAsOutputs = true;
    model.buttons = {"OK", "On/Off", "Right", "Scene", "Speed", "Undo", "cancel", "left", "Dimmer", "Color"};
    model.parameters.size = 140;
    model.parameters.settings = SettingTable(kBront3ASettings);
    model.parameters.dmxTimingOffset = 36;
    model.parameters.storageSizeOffset = 128;
    model.parameters.storageSizeUnit = 1024;
    model.standAlone =
        StandAloneLimits::files(500, 500, 1024, {50, 10, 10, 2, SampledLimits::kAllFrequencies, false, 50});
    model.usb = {0x0481, Model::DmxWriteMode::AfterPrevious, 1200};
    model.bootloader = {"VAK_Bront3A_BL",
                        VAK_Tables::Bront3ABootloader,
                        0x0480,
                        Model::FlashProtocol::Cipher,
                        7,
                        VAK_Tables::bront3AFirmwareTypeName};
    return model;
}();
