// Gives the application object of a test interfaces without hardware.
#pragma once

#include "app/ORV.h"
#include "simulators/SimulatedBus.h"

// Starts the hardware library anew with an empty USB bus. What is attached to it is found by the next initDmxInterface.
inline SimulatedBus& startWithSimulatedUsb()
{
    VAK_VakLibrary::deleteInstance(); // another test's
    SimulatedBus::install(VAK_UsbBus);
    theApp()->initDmxInterface();
    return SimulatedBus::made(VAK_UsbBus);
}
