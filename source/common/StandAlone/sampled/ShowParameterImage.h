#pragma once

#include "StandAlone/show/VAK_ByteArray.h"

class VAK_SsaShow;

// The file that tells an interface how to play a sampled show: frequency, channel options, the zone of each page, the
// ports. The file-set versions 0 and 1 have fixed places and hold the time triggers too; 2 and 3 grow with the show.
namespace ShowParameterImage {

const char* fileName(int fileSetVersion);
// Replaces the bytes. False with the thread's error code when the show doesn't fit the version.
bool exportToByteArray(const VAK_SsaShow& show, int fileSetVersion, VAK_ByteArray& image);

} // namespace ShowParameterImage
