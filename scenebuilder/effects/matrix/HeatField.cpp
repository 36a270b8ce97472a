#include "scenebuilder/effects/matrix/HeatField.h"

#include <algorithm>

// Works row by row, which the compiler can vectorise, with the result of going column by column: there a cell sees the
// new heat of the columns to its left and the old heat of those to its right.
void HeatField::propagate()
{
    const auto old = cells_;
    for (int start = (kSeedRow + 1) * kSize; start < kSize * kSize; start += kSize) {
        const uint8_t* now = &cells_[start - kSize];
        const uint8_t* was = &old[start - kSize];
        const auto mean = [&](int x, int beside) {
            return static_cast<uint8_t>(uint16_t(now[x - kSize] + now[x] + was[x + kSize] + beside) / 7);
        };
        constexpr int kLast = kSize - 1;
        std::array<uint8_t, kSize> next;
        for (int x = 2; x < kLast - 1; ++x)
            next[x] = mean(x, now[x - 2] + now[x - 1] + was[x + 1] + was[x + 2]);
        next[0] = mean(0, was[-2] + was[-1] + was[1] + was[2]);
        next[1] = mean(1, was[-1] + now[0] + was[2] + was[3]);
        next[kLast - 1] = mean(kLast - 1, now[kLast - 3] + now[kLast - 2] + was[kLast] + next[0]);
        next[kLast] = mean(kLast, now[kLast - 2] + now[kLast - 1] + next[0] + next[1]);
        std::copy(next.begin(), next.end(), &cells_[start]);
    }
}
