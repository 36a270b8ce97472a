// Channels of one mode, and presets of one channel, differ in their names.
#pragma once

#include <QString>

#include <algorithm>

namespace zephora {

// Replaces the `forbidden` characters in the name of `item` by "_", then appends the lowest number from 2 that sets it
// apart from its `siblings`. These are owning pointers, and `item` may be among them.
template <typename Item, typename Siblings>
void makeUniqueAmong(const Siblings& siblings, Item& item, QLatin1String forbidden)
{
    for (const char character : forbidden)
        item.name.replace(QLatin1Char(character), QLatin1Char('_'));
    const QString base = item.name;
    const auto hasSameName = [&](const auto& other) { return other.get() != &item && other->name == item.name; };
    for (int number = 2; std::any_of(siblings.begin(), siblings.end(), hasSameName); ++number)
        item.name = base + QString::number(number);
}

} // namespace zephora
