#pragma once

#include "runtime/VAK_ByteOrder.h"

#include <string>
#include <vector>

// The bytes of a record, an image or a file of a stand-alone memory.
using VAK_ByteArray = std::vector<std::uint8_t>;

// Whether `count` bytes lie at `position`, whatever the two numbers are.
inline bool hasBytes(const VAK_ByteArray& bytes, std::size_t position, std::size_t count)
{
    return position <= bytes.size() && count <= bytes.size() - position;
}

inline std::uint16_t wordAt(const VAK_ByteArray& bytes, std::size_t position, int order)
{
    return wordFromBytes(bytes[position], bytes[position + 1], order);
}

inline void setWord(VAK_ByteArray& bytes, std::size_t position, std::uint16_t word, int order)
{
    bytes[position] = firstByteOf(word, order);
    bytes[position + 1] = secondByteOf(word, order);
}

inline void appendWord(VAK_ByteArray& bytes, std::uint16_t word, int order)
{
    bytes.push_back(firstByteOf(word, order));
    bytes.push_back(secondByteOf(word, order));
}

inline void appendLowByteFirst(VAK_ByteArray& bytes, std::size_t size, std::uint64_t number)
{
    for (std::size_t i = 0; i < size; ++i)
        bytes.push_back(static_cast<std::uint8_t>(number >> 8 * i));
}

// Appends a field of `size` bytes: the text is cut to it or filled up with zeros.
inline void appendText(VAK_ByteArray& bytes, std::size_t size, std::string text)
{
    text.resize(size);
    bytes.insert(bytes.end(), text.begin(), text.end());
}
