// Reads a BMP file from memory. Sizes and offsets in it are checked against the length of the file.
#pragma once

#include <array>
#include <cstdint>
#include <utility>
#include <vector>

class BmpReader
{
public:
    explicit BmpReader(std::vector<std::uint8_t> file) : file(std::move(file)) {}

    bool readHeaders();
    bool readPixels(std::vector<std::uint32_t>& pixels);
    std::uint64_t width = 0, height = 0;
    bool topRowFirst = false;
    std::uint32_t bits = 0; // a pixel

private:
    // What lies beyond the end reads as 0.
    std::uint32_t number(std::uint64_t offset, std::size_t size) const;
    // Whether the format is known and the file long enough for the picture that it announces.
    bool isPlausible() const;
    void readColourTable();
    std::uint32_t plainPixel(const std::uint8_t* row, std::uint64_t x) const;
    // False when a run leaves the picture, or the file ends before the picture does.
    bool readRunLengths(std::vector<std::uint32_t>& pixels) const;

    const std::vector<std::uint8_t> file;
    std::uint32_t dataOffset = 0, headerSize = 0, compression = 0;
    std::array<std::uint32_t, 256> colours{}; // an index that the table lacks is black
};
