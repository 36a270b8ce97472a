/*
 * Holds the levels of all universes in one run of bytes, so an address index leads straight to its
 * level and a run of levels may cross into the next universe. Runs are cut to the levels that
 * exist. Copies share the memory until one is written to, and taking a universe out or putting it
 * back shifts the levels in place.
 */
#include "Core/patch/CDmxUniverses.h"

#include "Core/patch/CDmxOutBuffers.h"
#include "Core/patch/DmxLevels.h"
#include "runtime/VAK_DmxSecurisedBuffer.h"

#include <algorithm>

namespace {
constexpr int kChannels = CDmxAddr::kChannelsPerUniverse;
}

CDmxUniverses::CDmxUniverses()
{
    // Most steps set only fixtures, so they share one block of zeros until a level is changed.
    static const QVector<uchar> dark(kInitialCount * kChannels);
    levels_ = dark;
}

CDmxUniverses::CDmxUniverses(const CDmxUniverses& other) : levels_(other.levels_)
{
    if (GetCount() > kInitialCount) levels_.resize(kInitialCount * kChannels);
}

CDmxUniverses& CDmxUniverses::operator=(const CDmxUniverses& other)
{
    // Universes beyond those of the other keep their levels.
    if (this != &other)
        std::copy_n(other.levels_.begin(), std::min(levels_.size(), other.levels_.size()), levels_.begin());
    return *this;
}

void CDmxUniverses::Resize(int count)
{
    if (count > GetCount()) levels_.resize(count * kChannels);
}

const uchar* CDmxUniverses::GetUniverse(int universe) const
{
    return universe >= 0 && universe < GetCount() ? levels_.constData() + universe * kChannels : nullptr;
}

uchar* CDmxUniverses::GetUniverse(int universe)
{
    // If a copy shares the levels, data() first gives this object its own memory.
    return universe >= 0 && universe < GetCount() ? levels_.data() + universe * kChannels : nullptr;
}

int CDmxUniverses::countWithin(const CDmxAddr& address, int count) const
{
    // Ten universes have 5120 levels, so of 5 channels from index 5118 on, 2 are left.
    return Contains(address) ? std::min(count, levels_.size() - address.GetIndex()) : 0;
}

void CDmxUniverses::GetValues(const CDmxAddr& address, uchar* levels, int count) const
{
    const int present = countWithin(address, count);
    if (present > 0) std::copy_n(levels_.begin() + address.GetIndex(), present, levels);
    std::fill(levels + present, levels + count, uchar(0));
}

void CDmxUniverses::SetValues(const CDmxAddr& address, const uchar* levels, int count)
{
    const int present = countWithin(address, count);
    if (present > 0) std::copy_n(levels, present, levels_.begin() + address.GetIndex());
}

void CDmxUniverses::SetFromBuffers(const CDmxOutBuffers& frame)
{
    for (int i = 0; i < std::min(GetCount(), frame.GetCount()); ++i)
        frame.GetBuffer(i)->getValues(GetUniverse(i), kChannels);
}

bool CDmxUniverses::IsSimilar(const CDmxUniverses& other, uchar tolerance) const
{
    return isSimilarLevels(levels_, other.levels_, tolerance);
}

std::vector<uchar> CDmxUniverses::RemoveUniverse(int universe)
{
    if (!GetUniverse(universe)) return {};
    const auto first = levels_.begin() + universe * kChannels;
    std::vector<uchar> removed(first, first + kChannels);
    // The levels behind move down by 512, and the last 512 become 0.
    std::fill(std::copy(first + kChannels, levels_.end(), first), levels_.end(), uchar(0));
    return removed;
}

void CDmxUniverses::InsertUniverse(int universe, const std::vector<uchar>& levels)
{
    if (!GetUniverse(universe)) return;
    const auto first = levels_.begin() + universe * kChannels;
    // Copied from the end, because the two ranges overlap; the last universe is overwritten.
    std::copy_backward(first, levels_.end() - kChannels, levels_.end());
    std::fill_n(first, kChannels, uchar(0));
    // Takes at most 512 levels. The empty result of a RemoveUniverse beyond the last universe
    // leaves this one dark.
    std::copy(levels.begin(), levels.end(), first);
}
