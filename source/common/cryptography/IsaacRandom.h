#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

// The ISAAC key-stream generator of Bob Jenkins with 2^K words of state.
// A device session owns one, seeds it with the agreed key and draws one word for every four bytes of a frame; the
// device runs the same sequence. Not locked: the device lock of the sending universe serialises its use.
template <unsigned K>
class IsaacRandom
{
    static_assert(K >= 3, "the mixing works on eight words at a time");

public:
    static constexpr std::size_t kWords = std::size_t{1} << K;
    using Words = std::array<std::uint32_t, kWords>;

    IsaacRandom() { randinit(false, {}); }
    ~IsaacRandom() { wipe(); }
    IsaacRandom(const IsaacRandom&) = default;
    IsaacRandom& operator=(const IsaacRandom&) = default;

    // Starts the sequence anew, from the seed words or from the generator's fixed start.
    void randinit(bool useSeed, const Words& seed)
    {
        a = b = c = 0;
        results = useSeed ? seed : Words{};

        Eight mixed;
        mixed.fill(0x9e3779b9); // the golden ratio
        for (int i = 0; i < 4; ++i)
            mix(mixed);
        if (useSeed) {
            scramble(mixed, results);
            scramble(mixed, memory);
        } else {
            scramble(mixed, Words{});
        }
        isaac();
        count = kWords;
    }

    // Fills the results with the next 2^K words.
    void isaac()
    {
        constexpr std::size_t half = kWords / 2;
        b += ++c;
        for (std::size_t i = 0; i < kWords; i += 4) {
            step(a << 13, i, (i + half) % kWords);
            step(a >> 6, i + 1, (i + 1 + half) % kWords);
            step(a << 2, i + 2, (i + 2 + half) % kWords);
            step(a >> 16, i + 3, (i + 3 + half) % kWords);
        }
    }

    // The next word; each block is handed out from its last word down to its first.
    std::uint32_t next()
    {
        if (count == 0) {
            isaac();
            count = kWords;
        }
        return results[--count];
    }

private:
    using Eight = std::array<std::uint32_t, 8>;

    static void mix(Eight& w)
    {
        static constexpr int kShifts[8] = {11, -2, 8, -16, 10, -4, 8, -9}; // left, or right when negative
        for (std::size_t i = 0; i < 8; ++i) {
            const std::uint32_t next = w[(i + 1) % 8];
            w[i] ^= kShifts[i] > 0 ? next << kShifts[i] : next >> -kShifts[i];
            w[(i + 3) % 8] += w[i];
            w[(i + 1) % 8] += w[(i + 2) % 8];
        }
    }

    // One initialisation pass: stirs the source into the memory, eight words at a time.
    void scramble(Eight& mixed, const Words& source)
    {
        for (std::size_t i = 0; i < kWords; i += 8) {
            for (std::size_t j = 0; j < 8; ++j)
                mixed[j] += source[i + j];
            mix(mixed);
            std::copy(mixed.begin(), mixed.end(), memory.begin() + i);
        }
    }

    void step(std::uint32_t shifted, std::size_t i, std::size_t opposite)
    {
        const std::uint32_t x = memory[i];
        a = (a ^ shifted) + memory[opposite];
        const std::uint32_t y = memory[(x >> 2) % kWords] + a + b;
        memory[i] = y;
        b = memory[(y >> (K + 2)) % kWords] + x;
        results[i] = b;
    }

    // The state is as good as the session key.
    void wipe()
    {
        volatile std::uint32_t* secret[] = {results.data(), memory.data()};
        for (auto* words : secret)
            for (std::size_t i = 0; i < kWords; ++i)
                words[i] = 0;
    }

    std::size_t count = 0;
    Words results{};
    Words memory{};
    std::uint32_t a = 0;
    std::uint32_t b = 0;
    std::uint32_t c = 0;
};
