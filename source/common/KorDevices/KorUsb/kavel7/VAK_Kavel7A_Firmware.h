#pragma once

#include "KorDevices/firmware/VAK_ModelFirmware.h"
#include "runtime/VAK_Tables.h"

// One build for all channels. The model's boot loader takes it from here, too.
inline constexpr VAK_FirmwareSet::Image kKavel7AFirmwareImage = {0x0120, 1390898263, 79116}; // version, time, size
inline constexpr VAK_FirmwareSet VAK_Kavel7A_Firmware = {
    VAK_Tables::Kavel7A,
    0x0120, // the oldest version that the library works with
    0x0121, // the newest
    {kKavel7AFirmwareImage, kKavel7AFirmwareImage, kKavel7AFirmwareImage}};
