// Plain levels of the show's universes: the levels set by hand, the out-mode levels, those of a step or a scene. The
// number of universes starts at ten and only grows. Whoever holds the levels guards them; those of the show are read
// and changed with the playback mutex held.
#pragma once

#include "Core/patch/CDmxAddr.h"

#include <QVector>

#include <vector>

class CDmxOutBuffers;

class CDmxUniverses
{
public:
    static constexpr int kInitialCount = 10;

    CDmxUniverses();
    // A copy holds ten universes, however many the original has: steps are copied, and they have no more.
    CDmxUniverses(const CDmxUniverses& other);
    // Copies the universes that both have; the number stays.
    CDmxUniverses& operator=(const CDmxUniverses& other);

    int GetCount() const { return levels_.size() / CDmxAddr::kChannelsPerUniverse; }
    // Appends universes of zeros up to the number; never removes one.
    void Resize(int count);

    // The 512 levels of a universe, counted from 0; null beyond the last.
    uchar* GetUniverse(int universe);
    const uchar* GetUniverse(int universe) const;

    // An address beyond the last universe reads as 0, and writing there changes nothing.
    uchar GetValue(const CDmxAddr& address) const { return Contains(address) ? levels_.at(address.GetIndex()) : 0; }
    void SetValue(const CDmxAddr& address, uchar level)
    {
        if (Contains(address)) levels_[address.GetIndex()] = level;
    }
    bool Contains(const CDmxAddr& address) const
    {
        return address.GetIndex() >= 0 && address.GetIndex() < levels_.size();
    }
    // A run of levels from an address on, which may pass into the next universe; what lies beyond the last reads as 0.
    void GetValues(const CDmxAddr& address, uchar* levels, int count) const;
    void SetValues(const CDmxAddr& address, const uchar* levels, int count);

    void SetFromBuffers(const CDmxOutBuffers& frame);
    bool IsSimilar(const CDmxUniverses& other, uchar tolerance) const;

    // Take one universe out, those behind it moving down, and put it back at its place. The number of universes stays:
    // an empty one appears at the end, or the last one goes.
    std::vector<uchar> RemoveUniverse(int universe);
    void InsertUniverse(int universe, const std::vector<uchar>& levels);

private:
    // How many of the channels from the address on exist.
    int countWithin(const CDmxAddr& address, int count) const;

    QVector<uchar> levels_; // shared by copies until one of them changes
};
