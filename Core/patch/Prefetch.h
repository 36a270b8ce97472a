// The tick visits hundreds of fixtures that have left the processor's cache since the last one. Asking for all of them
// before the first is used lets the loads overlap.
#pragma once

#include <cstddef>

template <class Object>
void prefetch(const Object* object)
{
    constexpr std::size_t kCacheLine = 64;
    const auto* bytes = reinterpret_cast<const char*>(object);
    for (std::size_t offset = 0; offset < sizeof(Object); offset += kCacheLine)
        __builtin_prefetch(bytes + offset);
    __builtin_prefetch(bytes + sizeof(Object) - 1);
}
