// The show's patch: the settings of every DMX channel, 512 a universe in address order. Part of the show and guarded
// with it by the playback mutex.
#pragma once

#include "Core/patch/CPatchChannel.h"

#include <memory>
#include <vector>

class CDmxPatch
{
public:
    using Channels = std::vector<std::unique_ptr<CPatchChannel>>;

    // Universes count from 0 here. Those behind the place move up; their channels keep their settings.
    void InsertUniverse(int universe);
    // Puts a universe back that RemoveUniverse took out.
    void InsertUniverse(int universe, Channels channels);
    // Takes a universe out, which the caller now owns; those behind it move down.
    Channels RemoveUniverse(int universe);

    // Null beyond the last universe.
    CPatchChannel* GetChannel(const CDmxAddr& address) const { return GetChannel(address.GetIndex()); }
    CPatchChannel* GetChannel(int index) const;

    int GetNbChannel() const { return static_cast<int>(channels_.size()); }
    int GetNbUniverse() const { return GetNbChannel() / CDmxAddr::kChannelsPerUniverse; }

private:
    void moveUniverses(int firstUniverse, int offset);

    Channels channels_;
};
