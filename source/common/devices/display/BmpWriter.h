// Builds a BMP file in memory. The caller adds the rows, the bottom one first.
#pragma once

#include <cstdint>
#include <iosfwd>
#include <vector>

class BmpWriter
{
public:
    BmpWriter(int width, int height, int bits);
    void addRow(const std::uint32_t* row);
    bool writeTo(std::ostream& stream) const;

private:
    void add(std::uint32_t value, int size);
    void addHeaders(int height, std::size_t dataOffset);
    // The colour of an index, in a table with that many red, green and blue bits from the lowest up.
    static std::uint32_t tableColour(unsigned index, int redBits, int greenBits, int blueBits);
    // A pixel in the bits that the file has for one; up to 8 bits are an index of the colour table.
    std::uint32_t packed(std::uint32_t colour) const;

    const int width;
    const int bits;
    const std::size_t stride;
    std::vector<char> bytes;
};
