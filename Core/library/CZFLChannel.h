// One DMX channel of a mode of a library fixture: what it controls, its presets, and how it hangs together with other
// channels of the mode. Owned by its mode; filled by the library reader and linked when the fixture builds its beams,
// unchanged after that.
#pragma once

#include "Core/library/CZFLPreset.h"

#include <QColor>
#include <QString>
#include <QVector>

#include <memory>
#include <vector>

class CZFLFixtureMode;
class QXmlStreamReader;
class QXmlStreamWriter;

class CZFLChannel
{
public:
    // The numbers stored in library files; the last three are only for the channels that control every fixture.
    enum Type {
        Undefined = 0,
        Pan = 1,
        Tilt = 2,
        RollerX = 3,
        RollerY = 4,
        ColorWheel = 5,
        ColorWheelRotation = 6,
        Dimmer = 7,
        GoboWheel = 8,
        GoboRotation = 9,
        GoboIndex = 10,
        GoboShake = 11,
        GoboWheelRotation = 12,
        Iris = 13,
        Zoom = 14,
        Shutter = 15,
        Focus = 16,
        Frost = 17,
        Speed = 18,
        Prism = 19,
        PrismRotation = 20,
        PrismIndex = 21,
        Lamp = 22,
        Filter = 23,
        Smoke = 24,
        Red = 25,
        Green = 26,
        Blue = 27,
        Cyan = 28,
        Magenta = 29,
        Yellow = 30,
        MixColor = 31, // white, amber, UV: goes from its own colour at level 0 to its own colour at level 255
        Hue = 40,
        Saturation = 41,
        Brightness = 42
    };

    // The levels of the selector channel for which one list of presets holds.
    struct Range
    {
        quint8 number;
        quint8 minimum;
        quint8 maximum;

        bool Contains(int level) const { return minimum <= level && level <= maximum; }
    };

    explicit CZFLChannel(int index = 0);
    CZFLChannel(const CZFLChannel&) = delete;
    CZFLChannel& operator=(const CZFLChannel&) = delete;

    int GetType() const { return values_.type; }
    const QString& GetName() const { return values_.name; }
    // The place in the mode, which is the DMX offset from the fixture's address.
    int GetIndex() const { return index_; }
    // The number among the mode's channels of the same type.
    int GetTypeIndex() const { return values_.typeIndex; }
    // The colours of a MixColor channel at level 0 and 255.
    const QColor& GetColorMin() const { return values_.colorMin; }
    const QColor& GetColorMax() const { return values_.colorMax; }
    // What such a channel adds to the light at a level.
    QColor GetColorAt(uchar level) const;
    // The beams that the channel acts on; empty for all of them.
    const QVector<quint8>& GetBeamIndexes() const { return beamIndexes_; }

    // Pan, tilt, colour mixing and the like go by their level alone; every other channel selects presets.
    bool IsPresetChannel() const;
    bool IsPanTilt() const { return values_.type == Pan || values_.type == Tilt; }
    bool IsColorMixing() const { return values_.type >= Red && values_.type <= MixColor; }
    // Some libraries give no type to a channel with ready-made colours.
    bool IsColorWheel() const { return values_.type == ColorWheel || (values_.type == Undefined && hasColorPresets_); }
    bool GivesColor() const { return IsColorMixing() || IsColorWheel(); }
    // Takes light away, the more the higher the level: cyan, magenta, yellow, and whatever is bright at level 0.
    bool IsFilter() const
    {
        return values_.type == MixColor ? values_.colorMin.value() >= 128
                                        : values_.type >= Cyan && values_.type <= Yellow;
    }

    // Two channels can be the coarse and the fine byte of one value.
    bool IsCoarse() const { return values_.msb; }
    bool IsFine() const { return values_.lsb; }
    bool Is16BitPart() const { return values_.msb || values_.lsb; }
    int GetPairIndex() const { return values_.index16; }
    CZFLChannel* GetPairChannel() const { return pairChannel_; }

    // The presets of a two-list channel depend on the level of another channel, its selector.
    bool HasTwoLists() const { return values_.twoPresets; }
    bool IsSelector() const { return isSelector_; }
    int GetSelectorIndex() const { return values_.masterIndex; }
    // The selector of a two-list channel, the two-list channel of a selector.
    CZFLChannel* GetTwoListPartner() const { return twoListPartner_; }

    // Presets counted through all lists.
    int GetNbPreset() const;
    CZFLPreset* GetPreset(int i) const;
    // The ranges of a two-list channel, and the list of presets that belongs to each.
    int GetNbRange() const { return ranges_.size(); }
    const QVector<Range>& GetRanges() const { return ranges_; }
    int GetNbPresetInRange(int i) const;
    // -1 for a preset that none of the ranges holds.
    int GetRangeOfPreset(const CZFLPreset* preset) const;

    // The preset that a level selects, null for none; the second form for a channel with two lists.
    CZFLPreset* GetPresetByValue(uchar level) const;
    CZFLPreset* GetPresetByValue(uchar level, uchar selectorLevel) const;
    // The same from the levels of all channels of the mode.
    CZFLPreset* GetSelectedPreset(const uchar* levels) const;
    // Whether the selector's level allows for a preset of the channel.
    bool IsInForce(const CZFLPreset& preset, const uchar* levels) const;
    // Of a colour wheel: the preset that lets through what the lamp mixes; null if the library has none.
    const CZFLPreset* GetIdlePreset() const { return idlePreset_; }

    // Channels that belong to no fixture and control one property of all of them.
    static CZFLChannel* DimmerChannel();
    static CZFLChannel* HueChannel();
    static CZFLChannel* SaturationChannel();
    static CZFLChannel* BrightChannel();

    // When the fixture builds its beams, the channel finds those that it names by their place in the mode, and forgets
    // beams that the fixture hasn't got, unless it names no other: without a name it would act on all.
    void Link(const CZFLFixtureMode& mode);
    void DropBeamsFrom(int numberOfBeams);
    // For a beam that becomes part of the first one: those behind it move up.
    void JoinFirstBeam(int beam);

    // Reads the reader's current <ZFLCHANNEL> up to its end; writes one.
    void ReadXml(QXmlStreamReader& reader);
    void WriteXml(QXmlStreamWriter& writer) const;

private:
    using PresetList = std::vector<std::unique_ptr<CZFLPreset>>;

    CZFLChannel(Type type, const QString& name);

    void ReadRanges(QXmlStreamReader& reader);
    void ReadBeams(QXmlStreamReader& reader);
    void ReadPresets(QXmlStreamReader& reader);
    // Whether the list holds nothing but what colorPreset_ says already.
    bool IsColorPreset(const PresetList& presets) const;
    void WriteRanges(QXmlStreamWriter& writer) const;
    void WriteBeams(QXmlStreamWriter& writer) const;
    void WritePresets(QXmlStreamWriter& writer) const;
    // Calls `visit` with every preset in order until it returns true; the preset where it did, or null.
    template <typename Visit>
    CZFLPreset* FindPreset(Visit visit) const;

    // What stands in the attributes, under the names that LibraryAttributes knows.
    struct Values
    {
        int type = Undefined;
        QString name;
        int typeIndex = 0;
        QColor colorMin = Qt::black;
        QColor colorMax = Qt::white;
        bool msb = false;
        bool lsb = false;
        int index16 = -1;
        bool twoPresets = false;
        int masterIndex = -1;
    };

    Values values_;
    int index_;
    QVector<quint8> beamIndexes_;
    CZFLChannel* pairChannel_ = nullptr;
    bool isSelector_ = false;
    CZFLChannel* twoListPartner_ = nullptr;
    QVector<Range> ranges_;

    // What a MixColor channel shows between its two colours. It comes before the presets of the file.
    std::unique_ptr<CZFLPreset> colorPreset_;
    std::vector<PresetList> presetLists_; // one for each range, in their order
    bool hasColorPresets_ = false;
    const CZFLPreset* idlePreset_ = nullptr;
};
