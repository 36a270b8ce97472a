// A fixture of the show: an instance of a library fixture at a DMX address, with its beams, the settings of its
// channels, its live values and its out-mode values. The show owns it while it is patched, and the undo commands that
// can bring it back hold it, too. Outside the patch, no step of the show has values for it, and its beams in groups
// don't count. Used with the playback mutex held.
#pragma once

#include "Core/patch/CFixtureDmx.h"
#include "Core/patch/CORVFixtureBeam.h"
#include "Core/patch/CPatchChannel.h"

#include <QList>
#include <QPoint>
#include <QString>

#include <memory>
#include <vector>

class CZFLFixture;
class CZFLPreset;
class QXmlStreamReader;
class QXmlStreamWriter;
class ShowReader;

// What the user edits of a fixture.
struct CORVFixtureParam
{
    CDmxAddr address;
    QString name;
    QPoint position;
    QString shortcut;
};

class CORVFixture : public std::enable_shared_from_this<CORVFixture>
{
public:
    // The library fixture outlives the fixture; both belong to the show.
    explicit CORVFixture(CZFLFixture* libraryFixture);
    ~CORVFixture();
    CORVFixture(const CORVFixture&) = delete;
    CORVFixture& operator=(const CORVFixture&) = delete;

    // Whether the fixture is part of the show now. The show alone sets it.
    bool IsPatched() const { return patched_; }
    void SetPatched(bool patched) { patched_ = patched; }

    QString GetName() const { return name_; }
    void SetName(const QString& name) { name_ = name; }
    int GetIndex() const { return index_; }
    void SetIndex(int index) { index_ = index; }
    QString GetShortcut() const { return shortcut_; }
    // Only fixtures that move can be called by a key; the others keep their text.
    void SetShortcut(const QString& shortcut);
    // Place on the plan.
    QPoint GetPosition() const { return position_; }
    void SetPosition(const QPoint& position) { position_ = position; }
    // Number in the palette of the patch.
    int GetColor() const { return color_; }
    void SetColor(int color) { color_ = static_cast<uchar>(color); }
    bool IsInvertPan() const { return invertPan_; }
    bool IsInvertTilt() const { return invertTilt_; }
    bool IsSwapPanTilt() const { return swapPanTilt_; }
    void SetInvertPan(bool invert) { invertPan_ = invert; }
    void SetInvertTilt(bool invert) { invertTilt_ = invert; }
    void SetSwapPanTilt(bool swap) { swapPanTilt_ = swap; }

    void GetParameters(CORVFixtureParam& parameters) const;
    // Everything but the address: CORVShow::ChangeAddress moves a fixture.
    void SetParameters(const CORVFixtureParam& parameters);
    // Name, library, universe, address and number of channels, a line each.
    QString GetToolTip() const;

    CDmxAddr GetAddress() const { return address_; }
    // Moves the fixture's own channels with it; the show's patch is CORVShow::ChangeAddress's.
    void SetAddress(const CDmxAddr& address);
    bool ContainsAddress(const CDmxAddr& address) const;
    // The fixture's channel at an address, counted from 0.
    int GetChannelAt(const CDmxAddr& address) const { return address.GetIndex() - address_.GetIndex(); }

    int GetNbChannel() const { return static_cast<int>(channels_.size()); }
    CPatchChannel* GetPatchChannel(int channel) const { return channels_[channel].get(); }
    // Null for an address that the fixture doesn't cover.
    CPatchChannel* GetPatchChannel(const CDmxAddr& address) const;
    CZFLFixture* GetZFLFixture() const { return libraryFixture_; }
    CZFLChannel* GetZFLChannel(int channel) const { return libraryChannels_[channel]; }
    CZFLChannel* GetZFLChannel(const CDmxAddr& address) const { return GetZFLChannel(GetChannelAt(address)); }

    int GetNbBeam() const { return beams_.size(); }
    const QList<CORVFixtureBeam*>& GetBeams() const { return beams_; }
    // Null when there is no such beam.
    CORVFixtureBeam* GetBeam(int beam) const { return beams_.value(beam); }
    CORVFixtureBeam* GetFirstBeam() const { return GetBeam(0); }

    // Live values.
    const CFixtureDmx& GetDmx() const { return live_; }
    CFixtureDmx& GetDmx() { return live_; }
    void SetDmx(const CFixtureDmx& values) { live_ = values; }
    // What a step sets that has no values for the fixture: all levels are 0.
    const CFixtureDmx& GetDarkDmx() const { return dark_; }
    // The live output levels, one a channel.
    const uchar* GetDmxData() const { return live_.GetOutputData(); }
    uchar GetDmxValue(int channel) const { return live_.GetOutputValue(channel); }
    uchar GetDmxValue(const CDmxAddr& address) const { return GetDmxValue(GetChannelAt(address)); }
    uchar GetDmxValue(const CZFLChannel* channel) const;
    void SetDmxValue(int channel, uchar level);
    void SetDmxValue(const CDmxAddr& address, uchar level) { SetDmxValue(GetChannelAt(address), level); }
    void SetAllLevels(uchar level);
    // Shows what is put out: takes the levels that stand at the fixture's channels. Called for every fixture in each
    // tick.
    void SetDmxFromUniverse(const CDmxUniverses& levels);
    // The library preset that the live level at the address selects, null when none covers it.
    CZFLPreset* GetCurrentPreset(const CDmxAddr& address) const;
    void OpenBeam(int beam);

    // Out mode: levels that the Live tab lays over the scene, and the dimmers of beams that have no channel for it.
    bool HasOutMode() const { return hasOutMode_; }
    // To be called after a colour or dimmer was set in the out-mode values, with its channels.
    void AddToOutMode(const CFixtureDmx::Channels& channels);
    void UpdateHasOutMode() { hasOutMode_ = !outModeChannels_.isEmpty() || outMode_.IsDimmed(); }
    const CFixtureDmx& GetOutModeDmx() const { return outMode_; }
    CFixtureDmx& GetOutModeDmx() { return outMode_; }
    const QList<CPatchChannel*>& GetOutModeChannels() const { return outModeChannels_; }
    uchar GetOutModeValue(int channel) const { return outMode_.GetOutputValue(channel); }
    uchar GetOutModeValue(const CDmxAddr& address) const { return GetOutModeValue(GetChannelAt(address)); }
    // -1 ends the channel's out mode.
    void SetOutModeValue(int channel, short level);
    void SetOutModeValue(const CDmxAddr& address, short level) { SetOutModeValue(GetChannelAt(address), level); }
    // A selector channel that has to move for the preset gets an out mode, too.
    void SetOutModePreset(const CZFLChannel& channel, const CZFLPreset& preset, uchar level);
    void AddOutModeChannel(CPatchChannel* channel);
    void RemoveOutModeChannel(CPatchChannel* channel);
    void ClearOutMode();

    // The FIXTURE element of the show file.
    bool ReadXml(QXmlStreamReader& xml);
    void WriteXml(QXmlStreamWriter& xml) const;

private:
    void createChannels();
    void readShortcuts(const ShowReader& element);

    QPoint position_;
    uchar color_ = 0;
    bool patched_ = false;
    bool hasOutMode_ = false;
    bool invertPan_ = false;
    bool invertTilt_ = false;
    bool swapPanTilt_ = false;
    int index_ = 0;
    CDmxAddr address_;
    QString name_;
    QString shortcut_;
    CZFLFixture* libraryFixture_;
    std::vector<std::unique_ptr<CPatchChannel>> channels_;
    std::vector<CZFLChannel*> libraryChannels_;
    std::vector<std::unique_ptr<CORVFixtureBeam>> ownedBeams_;
    QList<CORVFixtureBeam*> beams_;
    QList<CPatchChannel*> outModeChannels_;
    CFixtureDmx dark_;
    CFixtureDmx live_;
    CFixtureDmx outMode_;
};
