#pragma once

// Make the USB transports and the models on them known to the hardware library. The program calls the first one before
// VAK_VakLibrary::setSoftware; it calls the second.
void registerUsbBuses();
void registerUsbModels();
