#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

// Data that only the maker of the interfaces has and that is not part of this source: put it into VAK_MakerData.cpp.
// Without it, stand-ins of the right form take its place. They serve simulated interfaces; a real one is never given
// them, the operation is refused instead.
namespace VAK_MakerData {

// Simulators accept stand-ins, and declare that before they are used.
void acceptStandIns(bool accept);

// The codes of the maker's infrared remote, as the devices keep them in a file: 41 records of 33 bytes.
const std::vector<unsigned char>& infraredTable();
// False while the table is a stand-in that must not be written.
bool mayWriteInfraredTable();

// The numbers of the Diffie-Hellman key agreement, each as 32-bit words with the least significant first.
using KeyNumber = std::vector<std::uint32_t>;
struct KeyGroup
{
    KeyNumber prime;
    KeyNumber generator;
    KeyNumber exponent; // with which the host transforms its public value
};
// For keys of 512 or 1024 bits.
KeyGroup keyGroup(unsigned bits);
// The modulus of that transform, which differs by model.
KeyNumber keyModulus(int productType, unsigned bits);
// The public key of a model with the elliptic-curve agreement: a compressed point of P-256.
const std::array<std::uint8_t, 33>& publicKey(int productType);
// False while these are stand-ins: a real interface would decipher the frames into noise.
bool mayUseKeys();

// The firmware of a model for a release channel, and the header that an enciphered image needs. The product type is
// that of the model's VAK_FirmwareSet. A stand-in has the expected size; callers check that of real data.
const std::vector<unsigned char>& firmwareImage(int productType, int channel, std::size_t expectedSize);
const std::vector<unsigned char>& firmwareHeader(int productType, int channel, std::size_t expectedSize);
bool mayWriteFirmware();

} // namespace VAK_MakerData
