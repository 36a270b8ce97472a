#pragma once

#include "StandAlone/show/VAK_ByteArray.h"

// What the files of a sampled show have in common. Their numbers stand with the low byte first.
namespace SampledRecord {

inline void appendWord(VAK_ByteArray& bytes, std::uint16_t word)
{
    ::appendWord(bytes, word, LowByteFirst);
}

// Every ".sdp2" file begins with the number of header bytes that follow that number, and the version of its layout.
inline void appendHeader(VAK_ByteArray& bytes, std::uint16_t headerSize, std::uint16_t layout = 1)
{
    appendWord(bytes, headerSize);
    appendWord(bytes, layout);
}

// With its closing zero, which the length in the header counts too.
inline void appendName(VAK_ByteArray& bytes, const std::string& name)
{
    appendText(bytes, name.size() + 1, name);
}

} // namespace SampledRecord
