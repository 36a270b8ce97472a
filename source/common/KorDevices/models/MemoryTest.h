#pragma once

class VAK_KorDmxDevice;

// Lets an interface play its stand-alone memory, and takes it back with the modes that its universes had.
bool startMemoryTest(VAK_KorDmxDevice& device);
bool stopMemoryTest(VAK_KorDmxDevice& device);
