#include "KorDevices/KorUsb/bront3/VAK_Bront3AUsb.h"

#include "KorDevices/models/bront3/Bront3Models.h"

namespace {

constexpr int kFirstFirmwareButtonCount = 8;
constexpr int kWheelButton = 10;
constexpr std::size_t kWheelByte = 3;
constexpr int kWheelMaximum = 255;

bool isWheelIndex(int index)
{
    if (index != 0) createError(VAK_OutOfBounds);
    return index == 0;
}

} // namespace

VAK_Bront3AUsb::VAK_Bront3AUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus)
    : VAK_Object("VAK_Bront3"), KorModel(Models::kBront3A), VAK_KorRtc(this),
      VAK_KorVarnakNxpDevice(std::move(transfert), bus, KeyAgreement::AfterLiveDmx), VAK_UsbRtc(this),
      VAK_UsbSsaDevice(this), VAK_UsbIoPortDevice<4>(this),
      VAK_UsbEthernetInterface(this), VAK_UsbKorDhRsaCryptography<1024>(*this, VAK_Tables::Bront3A)
{
}

bool VAK_Bront3AUsb::sendBootloaderRequest(bool hotPlugExpected)
{
    return setMode(LiveDmx) && VAK_KorVarnakNxpDevice::sendBootloaderRequest(hotPlugExpected);
}

int VAK_Bront3AUsb::getButtonCount()
{
    return hasFirstFirmware() ? kFirstFirmwareButtonCount : VAK_UsbIoPortDevice::getButtonCount();
}

std::string VAK_Bront3AUsb::getWheelName(int index)
{
    return isWheelIndex(index) ? "Color-Wheel" : "";
}

int VAK_Bront3AUsb::getWheelMax(int index)
{
    return isWheelIndex(index) ? kWheelMaximum : 0;
}

bool VAK_Bront3AUsb::readWheel(int index, bool& pressed, int& position)
{
    std::uint8_t inverted = 0;
    if (!isWheelIndex(index) || !getButtonState(kWheelButton, pressed) || !readActive(kWheelByte, inverted))
        return false;
    position = kWheelMaximum - inverted;
    return true;
}
