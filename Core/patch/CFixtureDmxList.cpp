#include "Core/patch/CFixtureDmxList.h"

#include "Core/patch/CORVFixture.h"

int CFixtureDmxList::IndexOf(const CORVFixture* fixture) const
{
    for (int i = 0; i < entries_.size(); ++i)
        if (entries_.at(i).GetFixture() == fixture) return i;
    return -1;
}

const CFixtureDmx* CFixtureDmxList::Find(const CORVFixture* fixture) const
{
    const int index = IndexOf(fixture);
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

CFixtureDmx& CFixtureDmxList::EntryOf(CORVFixture* fixture)
{
    int index = IndexOf(fixture);
    if (index < 0) {
        index = entries_.size();
        entries_.append(CFixtureDmx(fixture));
    }
    return entries_[index];
}

void CFixtureDmxList::SetFixtureValue(CORVFixture* fixture, int channel, uchar level)
{
    CFixtureDmx& values = EntryOf(fixture);
    values.SetValue(channel, level);
    values.UpdateBeamColor(channel);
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
