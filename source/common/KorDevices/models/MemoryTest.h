#pragma once

class VAK_KorDmxDevice;

// Lets an interface play its stand-alone memory, and takes it back with the modes that its universes had. When that
// fails, the device is closed, in a state in which the host opens it again.
bool startMemoryTest(VAK_KorDmxDevice& device);
bool stopMemoryTest(VAK_KorDmxDevice& device);
