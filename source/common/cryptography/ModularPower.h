#pragma once

#include <cstddef>
#include <cstdint>

// y = x^e mod m, on numbers of wordCount 32-bit words, least significant word first.
// An exponent of 0 gives 1 and an exponent of 1 gives x as it is, not reduced. False, and y zero, when the modulus is
// 0. y may be one of the operands.
bool bigModPow(std::uint32_t* y, const std::uint32_t* x, const std::uint32_t* e, const std::uint32_t* m,
               std::size_t wordCount);
