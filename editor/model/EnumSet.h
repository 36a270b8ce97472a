// A set of channel types or preset functions, for tables. Values outside 0 to 63, which a file may hold, are in no set.
#pragma once

#include <cstdint>
#include <initializer_list>

namespace zephora {

template <typename Enum>
class EnumSet
{
public:
    constexpr EnumSet() = default;
    constexpr EnumSet(std::initializer_list<Enum> values)
    {
        for (const Enum value : values)
            bits_ |= bit(value);
    }

    constexpr bool contains(Enum value) const { return bits_ & bit(value); }

private:
    static constexpr std::uint64_t bit(Enum value) { return unsigned(value) < 64 ? 1ULL << unsigned(value) : 0; }

    std::uint64_t bits_ = 0;
};

} // namespace zephora
