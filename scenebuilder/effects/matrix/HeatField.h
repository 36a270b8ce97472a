// The heat of a fire in 100 rows of 100 cells, from the bottom up. Row 0 stays cold and row 1 is where flames are lit.
#pragma once

#include <array>
#include <cstdint>

class HeatField
{
public:
    static constexpr int kSize = 100;
    static constexpr int kSeedRow = 1;

    uint8_t* row(int number) { return cells_.data() + number * kSize; }

    // One step: column by column, each cell from the bottom up becomes the mean of itself, the five cells below it and
    // the one below those. A row's ends touch the neighbouring rows' other ends.
    void propagate();

private:
    std::array<uint8_t, kSize * kSize> cells_{};
};
