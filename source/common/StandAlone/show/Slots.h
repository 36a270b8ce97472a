#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

// The lists in which a stand-alone show owns its parts. What leaves a slot goes back to the caller.

template <class T>
using Slots = std::vector<std::unique_ptr<T>>;

// Null for an empty slot, or one that doesn't exist.
template <class T>
T* inSlot(const Slots<T>& list, std::size_t index)
{
    return index < list.size() ? list[index].get() : nullptr;
}

// -1 when no slot holds the object.
template <class T>
int slotOf(const Slots<T>& list, const T* object)
{
    for (std::size_t index = 0; object && index < list.size(); ++index)
        if (list[index].get() == object) return int(index);
    return -1;
}

// The list grows by empty slots where it is too short.
template <class T>
std::unique_ptr<T> replaceSlot(Slots<T>& list, std::size_t index, std::unique_ptr<T> object)
{
    if (index >= list.size()) list.resize(index + 1);
    return std::exchange(list[index], std::move(object));
}

// The slots behind it move down.
template <class T>
std::unique_ptr<T> removeSlot(Slots<T>& list, std::size_t index)
{
    std::unique_ptr<T> object = std::move(list[index]);
    list.erase(list.begin() + index);
    return object;
}

// Scenes by their numbers; no entry is null.
template <class T>
using NumberedSlots = std::map<unsigned, std::unique_ptr<T>>;

template <class T>
T* inSlot(const NumberedSlots<T>& map, unsigned number)
{
    const auto found = map.find(number);
    return found == map.end() ? nullptr : found->second.get();
}

template <class T>
std::unique_ptr<T> removeSlot(NumberedSlots<T>& map, unsigned number)
{
    auto node = map.extract(number);
    return node ? std::move(node.mapped()) : nullptr;
}
