// One DMX channel of a mode, with its presets, its 16-bit pairing and its two-presets data. Owned by its mode.
#pragma once

#include "editor/model/CZFLPreset.h"
#include "editor/model/ChannelType.h"

#include <QVector>

#include <memory>
#include <vector>

namespace zephora {

// While the master channel is within this range, a two-presets channel uses its first (0) or second (1) preset group.
struct zflDmxRange
{
    quint8 rangeMin = 0;
    quint8 rangeMax = 0;
    int rangeIndex = 0;

    bool operator==(const zflDmxRange& other) const
    {
        return rangeMin == other.rangeMin && rangeMax == other.rangeMax && rangeIndex == other.rangeIndex;
    }
};

// The plain values of a channel: everything but the presets that it owns.
struct ChannelValues
{
    ChannelType type = ChannelType::Undef;
    QString name;
    int index = 0;       // position in the mode; not saved
    int minPresetId = 0; // number of the next preset group label
    int typeIndex = 0;   // numbers the channels of one type

    bool msb = false; // coarse half of a 16-bit pair
    bool lsb = false; // fine half
    int index16 = -1; // index of the other half

    bool twoPresets = false; // has two preset groups, between which a master channel chooses
    int masterIndex = -1;
    QVector<zflDmxRange> ranges;

    ColorRef colorMin = 0; // colours of a WhiteAmber channel at its lowest and highest level
    ColorRef colorMax = kWhite;
    QVector<quint8> beams; // indexes into the fixture's beam positions; empty means all

    // Links into the same mode, derived by resolveLinks.
    CZFLChannel* partner16 = nullptr;
    CZFLChannel* masterChannel = nullptr; // of a two-presets channel
};

class CZFLChannel : public ChannelValues
{
public:
    CZFLChannel() = default;
    // A deep copy. Links are copied as they are: resolve them again after copying into another mode.
    CZFLChannel(const CZFLChannel& source) : ChannelValues() { copyFrom(source); }
    CZFLChannel& operator=(const CZFLChannel&) = delete;
    virtual ~CZFLChannel() = default;

    // These two leave the presets alone.
    void reset() { static_cast<ChannelValues&>(*this) = {}; }
    void copyValues(const CZFLChannel& source) { static_cast<ChannelValues&>(*this) = source; }
    // Copies the values and appends plain copies of the presets; the second group only if `twoPresets` is set.
    void copyFrom(const CZFLChannel& source);
    // Appends a new preset of the class that this channel holds.
    virtual CZFLPreset& appendPreset() { return *presets.emplace_back(std::make_unique<CZFLPreset>()); }
    // Deletes both preset groups.
    void freePresets();

    // Returns "GRP" and minPresetId, which it then increments.
    QString nextPresetGroupId();

    int presetCount() const { return int(presets.size()); }
    int rangeCount() const { return ranges.size(); }
    // False for continuous channels and for the fine half of a pair.
    bool takesPresets() const { return !lsb && !isContinuous(type); }

    std::vector<std::unique_ptr<CZFLPreset>> presets; // never null
    // Holds the second preset group of a two-presets channel; may be null.
    std::unique_ptr<CZFLChannel> secondPresets;
};

// The label of preset group `number`, such as "GRP3".
QString presetGroupId(int number);

} // namespace zephora
