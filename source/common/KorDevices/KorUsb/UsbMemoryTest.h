#pragma once

class VAK_KorUsbDevice;

// Lets a USB interface play its stand-alone memory, and takes it back with the modes that its universes had.
bool startMemoryTest(VAK_KorUsbDevice& device);
bool stopMemoryTest(VAK_KorUsbDevice& device);
