#pragma once

#include "KorDevices/KorUsb/bront1/VAK_Bront1Usb.h"
#include "KorDevices/models/bront1/VAK_Bront1.h"

class VAK_Bront1AUsb : public VAK_Bront1Usb, public VAK_Bront1A
{
public:
    // The Bront1A and the Bront1A1K have one product id; the serial number tells them apart. Null when it can't be
    // read.
    static std::unique_ptr<VAK_UsbDevice> create(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
    // The same for their boot loaders. One that tells no serial number counts as a Bront1A's.
    static std::unique_ptr<VAK_UsbDevice> createBootloader(std::shared_ptr<VAK_UsbTransfert> transfert);

    VAK_Bront1AUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};

// The first thousand of the model: one universe, a smaller memory, no settings but its name.
class VAK_Bront1A1KUsb : public VAK_Bront1Usb, public VAK_Bront1A1K
{
public:
    VAK_Bront1A1KUsb(std::shared_ptr<VAK_UsbTransfert> transfert, VAK_KorUsbBus* bus);
};
