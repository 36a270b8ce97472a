#include "KorDevices/models/bront1/Bront1Models.h"

#include "KorDevices/DevicePictures.h"
#include "KorDevices/models/ModelDescription.h"
#include "devices/kor/VAK_KorEthernetInterface.h"
#include "devices/kor/VAK_KorRtc.h"

namespace {

using Form = SettingTable::Form;
using Clock = VAK_KorRtc;
using Ethernet = VAK_KorEthernetInterface;
using Model = ModelDescription;

constexpr SettingTable::Row kBront1ASettings[] = {
    {Clock::SummerDstItem, 40, Form::DayMonth}, {Clock::WinterDstItem, 42, Form::DayMonth},
    {Ethernet::EnableItem, 44, Form::OnOff},    {Ethernet::DhcpItem, 45, Form::OnOff},
    {Ethernet::AddressItem, 46, Form::Address}, {Ethernet::MaskItem, 50, Form::Address},
    {Ethernet::GatewayItem, 54, Form::Address}, {Clock::TimeZoneItem, 58, Form::Int},
    {Clock::LatitudeItem, 66, Form::Double},    {Clock::LongitudeItem, 74, Form::Double},
};

constexpr SettingTable::Row kBront1BSettings[] = {
    {Clock::SummerDstItem, 40, Form::DayMonth}, {Clock::WinterDstItem, 42, Form::DayMonth},
    {Ethernet::EnableItem, 44, Form::OnOff},    {Ethernet::DhcpItem, 45, Form::OnOff},
    {Ethernet::AddressItem, 46, Form::Address}, {Ethernet::MaskItem, 50, Form::Address},
    {Ethernet::GatewayItem, 54, Form::Address}, {Clock::TimeZoneItem, 64, Form::Int},
    {Clock::LatitudeItem, 72, Form::Double},    {Clock::LongitudeItem, 80, Form::Double},
};

constexpr std::uint16_t kVersion = 0x0119;
constexpr VAK_FirmwareSet VAK_Bront1A_Firmware = {VAK_Tables::Bront1A, kVersion, kVersion,
                                                  VAK_FirmwareSet::same({kVersion, 1390898588, 113972})};
constexpr VAK_FirmwareSet VAK_Bront1A1K_Firmware = {VAK_Tables::Bront1A1K, kVersion, kVersion,
                                                    VAK_FirmwareSet::same({kVersion, 1373623095, 69784})};
constexpr VAK_FirmwareSet VAK_Bront1B_Firmware = {
    VAK_Tables::Bront1B,
    kVersion,
    kVersion,
    {{{kVersion, 1391417613, 86032}, {kVersion, 1391417613, 86032}, {kVersion, 1418025333, 86152}}},
    128};
static_assert(VAK_Bront1A_Firmware.checkFirmwareTable() && VAK_Bront1A1K_Firmware.checkFirmwareTable() &&
              VAK_Bront1B_Firmware.checkFirmwareTable());

constexpr Model bront1()
{
    Model model;
    model.picture = DevicePictures::kBront1;
    model.universes = Model::Universes::alike(2, Model::kOutputOnly);
    model.parameters.storageSizeOffset = 36;
    model.parameters.mayBeErased = true;
    return model;
}

} // namespace

constexpr Model Models::kBront1A = [] {
    Model model = bront1();
    model.productType = VAK_Tables::Bront1A;
    model.serialNumbers = {1, 7000};
    model.firmware = VAK_Bront1A_Firmware;
    model.parameters.size = 96;
    model.parameters.settings = SettingTable(kBront1ASettings);
    model.commit.write = Model::BlockWrite::AfterAnyItem;
    model.standAlone = StandAloneLimits::files(200, 40, 1024, {8, 25, 5, 1, SampledLimits::kAllFrequencies, true, 99});
    model.usb = {0x0401, Model::DmxWriteMode::Synchronous};
    model.bootloader = {"VAK_Bront1A_BL", VAK_Tables::Bront1ABootloader, 0x0400, Model::FlashProtocol::Plain};
    return model;
}();

// It goes by the product type and the USB ids of the Bront1A, whose firmware it must never be given.
constexpr Model Models::kBront1A1K = [] {
    Model model = bront1();
    model.productType = VAK_Tables::Bront1A;
    model.serialNumbers = {1, 1001};
    model.firmware = VAK_Bront1A1K_Firmware;
    model.universes.count = 1;
    model.parameters.size = 72;
    model.commit.restart = Model::Restart::Never;
    model.standAlone = StandAloneLimits::files(40, 40, 512, {8, 25, 5, 0, {25}, true, 8});
    model.usb = kBront1A.usb;
    model.bootloader = {"VAK_Bront1A_BL", VAK_Tables::Bront1ABootloader, kBront1A.bootloader.productId,
                        Model::FlashProtocol::None};
    return model;
}();

constexpr Model Models::kBront1B = [] {
    Model model = bront1();
    model.productType = VAK_Tables::Bront1B;
    model.serialNumbers = {20001, 27000};
    model.firmware = VAK_Bront1B_Firmware;
    model.parameters.size = 104;
    model.parameters.settings = SettingTable(kBront1BSettings);
    model.parameters.dmxTimingOffset = 92;
    model.parameters.storesFrameSpacing = false;
    model.standAlone = kBront1A.standAlone;
    model.usb = {0x0471, Model::DmxWriteMode::DropWhileBusy};
    model.bootloader = {"VAK_Bront1B_BL", VAK_Tables::Bront1BBootloader, 0x0470, Model::FlashProtocol::Cipher, 3};
    return model;
}();
