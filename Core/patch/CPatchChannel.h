// The settings of one DMX channel. The show has one for every address, and a fixture one for each of its channels:
// while a fixture covers an address, the fixture's own object holds the settings (CORVShow::GetPatchChannel finds the
// one that counts). Changed with the playback mutex held.
#pragma once

#include "Core/patch/CDmxAddr.h"
#include "Core/show/CControlMessage.h"

class CORVFixture;

class CPatchChannel
{
public:
    // What the Live tab does with the channel's out-mode level.
    enum OutMode { NoOutMode = 0, FixedLevel = 1, AtLeastLevel = 2 };

    CPatchChannel() = default;
    explicit CPatchChannel(const CDmxAddr& dmxAddress) : address(dmxAddress) {}
    // A copy has learned nothing: a shortcut belongs to one channel.
    CPatchChannel(const CPatchChannel& other);
    CPatchChannel& operator=(const CPatchChannel&) = delete;

    bool IsFade() const { return fade; }
    bool IsIntensity() const { return intensity; }

    // Both flags in one byte, as files hold them.
    uchar GetFlag() const;
    void SetFlag(uchar flag);
    // Files may hold numbers that are no out mode.
    void SetOutMode(uchar mode) { outMode = mode > AtLeastLevel ? 0 : mode; }

    CDmxAddr address;
    uchar color = 0; // number in the palette of the patch
    int outMode = NoOutMode;
    bool fade = false;      // crossfaded between steps; otherwise the channel jumps
    bool intensity = false; // scaled by the beam dimmer
    CControlMessage midiShortcut;
    CControlMessage remoteShortcut;
    CControlMessage keyShortcut;
    CORVFixture* owner = nullptr; // null for a free channel
};
