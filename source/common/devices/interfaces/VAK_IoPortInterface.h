#pragma once

#include "devices/interfaces/VAK_Interface.h"

#include <string>

// The input ports, function buttons, wheel and output ports of a device (interface 4).
class VAK_IoPortInterface : public VAK_Interface
{
public:
    static constexpr int InterfaceId = VAK_IoPortInterfaceId;

    VAK_IoPortInterface() : VAK_Interface(InterfaceId) {}

    std::string getInterfaceName() const override { return "IoPortInterface"; }

    // A bit for each input port, set while the port is active. False when the device does not answer.
    virtual bool getInputPorts(int& ports) = 0;
    // Which of those bits exist.
    virtual int getInputPortMask() = 0;

    virtual int getButtonCount() = 0;
    virtual std::string getButtonName(int index) = 0;
    virtual bool getButtonState(int index, bool& pressed) = 0;

    // Most devices have no wheel: readWheel then fails with VAK_NotSupported.
    virtual bool hasWheel() { return false; }
    virtual std::string getWheelName(int) { return {}; }
    virtual int getWheelMax(int) { return 0; }
    virtual bool readWheel(int index, bool& pressed, int& position);

    virtual int getOutputPortCount() = 0;
    virtual std::string getOutputPortName(int index) = 0;
    virtual int getOutputPortMask(int index) = 0;
    virtual bool setOutputPort(int port, int mask, int value) = 0;

    // Reads the states from the device.
    virtual bool refresh() = 0;
};
