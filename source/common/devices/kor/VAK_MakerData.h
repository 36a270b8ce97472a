#pragma once

#include <vector>

// Data that only the maker of the interfaces has and that is not part of this source: put it into VAK_MakerData.cpp.
// Until then stand-ins of the right form take its place. They serve simulated interfaces; a real one is never given
// them, the operation is refused instead.
namespace VAK_MakerData {

// Simulators accept stand-ins; they say so before they are used.
void acceptStandIns(bool accept);

// The codes of the maker's infrared remote, as the devices keep them in a file: 41 records of 33 bytes.
const std::vector<unsigned char>& infraredTable();
// False while the table is a stand-in that must not be written.
bool mayWriteInfraredTable();

// The firmware of a model for a release channel; how long it is, the model tells.
const unsigned char* firmwareImage(int productType, int channel);
bool mayWriteFirmware();

} // namespace VAK_MakerData
