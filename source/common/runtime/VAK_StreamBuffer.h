#pragma once

#include <cstdint>
#include <streambuf>
#include <vector>

// Lets a stream read memory in place. The memory stays the caller's and must last as long as it is read.
class VAK_StreamBuffer : public std::streambuf
{
public:
    VAK_StreamBuffer() = default;
    VAK_StreamBuffer(const void* data, std::size_t size) { setMemory(data, size); }
    VAK_StreamBuffer(const std::uint8_t* begin, const std::uint8_t* end) : VAK_StreamBuffer(begin, end - begin) {}
    explicit VAK_StreamBuffer(const std::vector<std::uint8_t>& bytes) : VAK_StreamBuffer(bytes.data(), bytes.size()) {}

protected:
    void setMemory(const void* data, std::size_t size)
    {
        char* begin = const_cast<char*>(static_cast<const char*>(data));
        setg(begin, begin, begin + size);
    }
};
