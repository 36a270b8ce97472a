/*
 * Keeps the values of fixtures in a list that is searched from the front by fixture. Setting a
 * level, colour or dimmer creates the entry on first use, starting from the fixture's dark values.
 * Exchange swaps the entries of several fixtures against values kept elsewhere, and TakeUnpatched
 * and PutBack work as a pair that restores the order.
 */
#include "Core/patch/CFixtureDmxList.h"

#include "Core/patch/CORVFixture.h"

#include <algorithm>
#include <utility>

int CFixtureDmxList::IndexOf(const CORVFixture* fixture) const
{
    for (int i = 0; i < entries_.size(); ++i)
        if (entries_.at(i).GetFixture() == fixture) return i;
    return -1;
}

const CFixtureDmx* CFixtureDmxList::Find(const CORVFixture* fixture) const
{
    const int index = IndexOf(fixture);
    // Points into the list, so it holds only until the list changes.
    return index < 0 ? nullptr : &entries_.at(index);
}

void CFixtureDmxList::SetFixtureDmx(const CFixtureDmx& values)
{
    const int index = IndexOf(values.GetFixture());
    if (index < 0)
        entries_.append(values);
    else
        entries_[index] = values;
}

void CFixtureDmxList::Remove(const CORVFixture* fixture)
{
    if (const int index = IndexOf(fixture); index >= 0) entries_.removeAt(index);
}

CFixtureDmx& CFixtureDmxList::EntryOf(CORVFixture* fixture)
{
    int index = IndexOf(fixture);
    if (index < 0) {
        index = entries_.size();
        entries_.append(fixture->GetDarkDmx());
    }
    // Like the pointer of Find, this reference must be used before entries are added or removed.
    return entries_[index];
}

void CFixtureDmxList::SetFixtureValue(CORVFixture* fixture, int channel, uchar level)
{
    EntryOf(fixture).SetValue(channel, level);
}

void CFixtureDmxList::SetFixtureValue(CORVFixture* fixture, const CDmxAddr& address, uchar level)
{
    SetFixtureValue(fixture, fixture->GetChannelAt(address), level);
}

void CFixtureDmxList::SetFixtureColor(CORVFixture* fixture, const QColor& color, int beam)
{
    EntryOf(fixture).SetBeamColor(color, beam);
}

void CFixtureDmxList::SetFixtureDimmer(CORVFixture* fixture, int level, int beam)
{
    EntryOf(fixture).SetBeamDimmer(level, beam);
}

CFixtureDmxList::Values CFixtureDmxList::ValuesOf(const Places& fixtures) const
{
    // Each fixture's place is its index here, so places must lie below the number of fixtures. One
    // without an entry leaves its place empty.
    Values values(static_cast<size_t>(fixtures.size()));
    int missing = fixtures.size();
    for (auto entry = entries_.begin(); missing > 0 && entry != entries_.end(); ++entry) {
        const auto found = fixtures.find(entry->GetFixture());
        if (found == fixtures.end()) continue;
        values[static_cast<size_t>(*found)] = *entry;
        --missing;
    }
    return values;
}

// Which channels the beams' dimmers scale may have changed since the values were taken.
void CFixtureDmxList::Exchange(const Places& fixtures, Values& values)
{
    // Collects what the list held, so a second call with the result swaps the values back. With A
    // in the list and values for B only, A leaves, B is appended, and the values then hold A only.
    Values before(values.size());
    int missing = fixtures.size();
    bool isRemoving = false;
    for (auto entry = entries_.begin(); missing > 0 && entry != entries_.end(); ++entry) {
        const auto found = fixtures.find(entry->GetFixture());
        if (found == fixtures.end()) continue;
        --missing;
        std::optional<CFixtureDmx>& value = values[static_cast<size_t>(*found)];
        before[static_cast<size_t>(*found)] = *entry;
        isRemoving |= !value;
        // What leaves is marked by having no fixture.
        *entry = value ? *std::exchange(value, std::nullopt) : CFixtureDmx();
        if (entry->GetFixture()) entry->UpdateOutput();
    }
    if (isRemoving) {
        const auto isLeaving = [](const CFixtureDmx& entry) { return !entry.GetFixture(); };
        entries_.erase(std::remove_if(entries_.begin(), entries_.end(), isLeaving), entries_.end());
    }
    for (std::optional<CFixtureDmx>& value : values) {
        if (!value) continue;
        entries_.append(*value);
        entries_.last().UpdateOutput();
    }
    values = std::move(before);
}

std::vector<CFixtureDmxList::TakenEntry> CFixtureDmxList::TakeUnpatched()
{
    const auto isUnpatched = [](const CFixtureDmx& entry) { return !entry.GetFixture()->IsPatched(); };
    std::vector<TakenEntry> taken;
    // The indexes are those before anything is erased, in rising order, as PutBack needs them.
    for (int i = 0; i < entries_.size(); ++i)
        if (isUnpatched(entries_.at(i))) taken.push_back({i, entries_.at(i)});
    if (!taken.empty()) entries_.erase(std::remove_if(entries_.begin(), entries_.end(), isUnpatched), entries_.end());
    return taken;
}

void CFixtureDmxList::PutBack(const std::vector<TakenEntry>& entries)
{
    QVector<CFixtureDmx> all;
    all.reserve(entries_.size() + static_cast<int>(entries.size()));
    auto present = entries_.begin();
    for (const TakenEntry& entry : entries) {
        // If B and D were taken from A, B, C, D, then A goes before index 1 and C before index 3.
        // When an entry stays outside, the list runs out early and later ones simply follow.
        while (all.size() < entry.index && present != entries_.end())
            all.append(std::move(*present++));
        // One that found its channels taken stays outside.
        if (entry.values.GetFixture()->IsPatched()) all.append(entry.values);
    }
    std::move(present, entries_.end(), std::back_inserter(all));
    entries_ = std::move(all);
}
