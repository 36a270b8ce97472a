/*
 * Keeps the order of the channels and the addresses stored in them in step while whole universes
 * come and go. An insertion or removal shifts the channels behind the place by 512 and moves their
 * addresses by one universe.
 */
#include "Core/patch/CDmxPatch.h"

#include <iterator>

namespace {
constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;
}

void CDmxPatch::InsertUniverse(int universe)
{
    Channels channels;
    channels.reserve(kChannels);
    for (int i = 0; i < kChannels; ++i)
        channels.push_back(std::make_unique<CPatchChannel>(CDmxAddr(universe * kChannels + i + 1)));
    InsertUniverse(universe, std::move(channels));
}

void CDmxPatch::InsertUniverse(int universe, Channels channels)
{
    // Done before the insertion, while only the old channels stand from this place on; the new
    // ones already carry their addresses.
    moveUniverses(universe, 1);
    channels_.insert(channels_.begin() + universe * kChannels, std::make_move_iterator(channels.begin()),
                     std::make_move_iterator(channels.end()));
}

CDmxPatch::Channels CDmxPatch::RemoveUniverse(int universe)
{
    const auto first = channels_.begin() + universe * kChannels;
    Channels removed(std::make_move_iterator(first), std::make_move_iterator(first + kChannels));
    channels_.erase(first, first + kChannels);
    // Done after the erasure, so the channels taken out keep the addresses that InsertUniverse
    // needs at the same place.
    moveUniverses(universe, -1);
    return removed;
}

CPatchChannel* CDmxPatch::GetChannel(int index) const
{
    return index >= 0 && index < GetNbChannel() ? channels_[static_cast<size_t>(index)].get() : nullptr;
}

void CDmxPatch::moveUniverses(int firstUniverse, int offset)
{
    for (auto channel = channels_.begin() + firstUniverse * kChannels; channel != channels_.end(); ++channel)
        (*channel)->address.SetUniverse((*channel)->address.GetUniverse() + offset);
}
