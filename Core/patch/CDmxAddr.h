// One DMX channel of the show: its address within a universe and the universe, both counted from 1. A plain value.
#pragma once

#include <QString>
#include <QtGlobal>

class CDmxAddr
{
public:
    static constexpr int kChannelsPerUniverse = 512;

    CDmxAddr() = default;
    CDmxAddr(unsigned short address, unsigned char universe) : address_(address), universe_(universe) {}
    // From a channel number that counts from 1 over all universes: 513 is address 1 of universe 2.
    explicit CDmxAddr(int channelNumber);

    int GetAddress() const { return address_; }
    int GetUniverse() const { return universe_; }
    void SetAddress(int address) { address_ = static_cast<quint16>(address); }
    void SetUniverse(int universe) { universe_ = static_cast<quint8>(universe); }

    // The place among the channels of all universes, counted from 0.
    int GetIndex() const { return (universe_ - 1) * kChannelsPerUniverse + address_ - 1; }

    bool operator==(const CDmxAddr& other) const { return address_ == other.address_ && universe_ == other.universe_; }
    bool operator!=(const CDmxAddr& other) const { return !(*this == other); }
    bool operator<(const CDmxAddr& other) const { return GetIndex() < other.GetIndex(); }

    // The address that many channels further, carried into the following universes.
    CDmxAddr operator+(int channels) const { return CDmxAddr(GetIndex() + channels + 1); }
    // Whether so many channels from the address on lie in its universe. Fixtures that don't fit start the next one.
    bool HasRoomFor(int channels) const { return address_ - 1 + channels <= kChannelsPerUniverse; }
    CDmxAddr StartOfNextUniverse() const { return CDmxAddr(universe_ * kChannelsPerUniverse + 1); }
    // The distance between two addresses on a universe's grid, ignoring their universes.
    int Distance(const CDmxAddr& other) const { return qAbs(address_ - other.address_); }

    // "12 - 1": address, then universe.
    QString ToString() const;

private:
    quint16 address_ = 1;
    quint8 universe_ = 1;
};
