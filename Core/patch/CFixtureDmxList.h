// The values of several fixtures, one entry each, in the order in which they were first touched. What a step holds.
#pragma once

#include "Core/patch/CFixtureDmx.h"

#include <QHash>

#include <optional>
#include <vector>

class CFixtureDmxList
{
public:
    int GetCount() const { return entries_.size(); }
    bool IsEmpty() const { return entries_.isEmpty(); }
    // -1 when the fixture has no entry.
    int IndexOf(const CORVFixture* fixture) const;
    // The fixture's entry, null when there is none; valid until the list changes.
    const CFixtureDmx* Find(const CORVFixture* fixture) const;
    const CFixtureDmx& At(int index) const { return entries_.at(index); }

    QVector<CFixtureDmx>::const_iterator begin() const { return entries_.constBegin(); }
    QVector<CFixtureDmx>::const_iterator end() const { return entries_.constEnd(); }

    // Replaces the fixture's entry or appends one.
    void SetFixtureDmx(const CFixtureDmx& values);
    // The same without a search, for values of the fixture whose entry has this index.
    void Replace(int index, CFixtureDmx values) { entries_[index] = std::move(values); }
    // For a fixture that has no entry yet.
    void Append(CFixtureDmx values) { entries_.append(std::move(values)); }

    void Remove(const CORVFixture* fixture);

    // These change the fixture's entry; one that is missing starts with all levels at 0 and the dimmers open.
    void SetFixtureValue(CORVFixture* fixture, int channel, uchar level);
    void SetFixtureValue(CORVFixture* fixture, const CDmxAddr& address, uchar level);
    void SetFixtureColor(CORVFixture* fixture, const QColor& color, int beam);
    void SetFixtureDimmer(CORVFixture* fixture, int level, int beam);

    // The fixture's entry, made when it is missing.
    CFixtureDmx& EntryOf(CORVFixture* fixture);

    // For many fixtures at once, numbered from 0 on. Both go through the list only once. An empty value stands for no
    // entry.
    using Places = QHash<const CORVFixture*, int>;
    using Values = std::vector<std::optional<CFixtureDmx>>;
    Values ValuesOf(const Places& fixtures) const;
    // Gives the fixtures these values and takes those that they had: done twice, the list is as before.
    void Exchange(const Places& fixtures, Values& values);

    // Takes out the entries of fixtures that aren't patched, and puts them back in their places.
    struct TakenEntry
    {
        int index;
        CFixtureDmx values;
    };
    std::vector<TakenEntry> TakeUnpatched();
    void PutBack(const std::vector<TakenEntry>& entries);

private:
    QVector<CFixtureDmx> entries_;
};
