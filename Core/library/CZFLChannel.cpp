/*
 * Reads, links, searches and writes a channel's presets. ReadXml() fills the values, ranges, beams
 * and preset lists; Link() must follow once the mode has its channels, since it finds partners and
 * fine channels there. List n belongs to range n: the level of a selector channel picks the range,
 * and with it the list in which this channel's own level is looked up. The preset made from a
 * MixColor channel's two colours is kept apart in colorPreset_.
 */
#include "Core/library/CZFLChannel.h"

#include "Core/library/CZFLFixtureMode.h"
#include "Core/library/ColorWheel.h"
#include "Core/library/ZflAttributes.h"
#include "Core/patch/ColorTools.h"
#include "support/library/LibraryAttributes.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

CZFLChannel::CZFLChannel(int index) : index_(index) {}

CZFLChannel::CZFLChannel(Type type, const QString& name) : index_(0)
{
    values_.type = type;
    values_.name = name;
}

bool CZFLChannel::IsPresetChannel() const
{
    // The types from Red to Yellow are left out by their place in the enumeration, so a type
    // inserted between them would be left out, too.
    return !IsPanTilt() && values_.type != RollerX && (values_.type < Red || values_.type > Yellow);
}

QColor CZFLChannel::GetColorAt(uchar level) const
{
    const auto between = [level](int atMinimum, int atMaximum) {
        return interpolate(level, 0, 255, atMinimum, atMaximum);
    };
    return QColor(between(values_.colorMin.red(), values_.colorMax.red()),
                  between(values_.colorMin.green(), values_.colorMax.green()),
                  between(values_.colorMin.blue(), values_.colorMax.blue()));
}

// Visits the colour preset and then the lists in their order, and stops at the first preset for
// which visit returns true. A visitor that returns false throughout sees them all, which Link()
// uses to change each one.
template <typename Visit>
CZFLPreset* CZFLChannel::FindPreset(Visit visit) const
{
    if (colorPreset_ && visit(*colorPreset_)) return colorPreset_.get();
    for (const PresetList& presets : presetLists_)
        for (const auto& preset : presets)
            if (visit(*preset)) return preset.get();
    return nullptr;
}

int CZFLChannel::GetNbPreset() const
{
    size_t count = colorPreset_ ? 1 : 0;
    for (const PresetList& presets : presetLists_)
        count += presets.size();
    return static_cast<int>(count);
}

// Counts i down at each preset visited. With a colour preset and one list of two, 0 is the colour
// preset, 2 the last of the list, and 3 gives null; loops over the presets end on that null.
CZFLPreset* CZFLChannel::GetPreset(int i) const
{
    return FindPreset([&i](const CZFLPreset&) { return i-- == 0; });
}

int CZFLChannel::GetNbPresetInRange(int i) const
{
    return i >= 0 && size_t(i) < presetLists_.size() ? static_cast<int>(presetLists_[size_t(i)].size()) : 0;
}

// Compares addresses, so a copy of a preset is not found. The colour preset stands in no list and
// gives -1.
int CZFLChannel::GetRangeOfPreset(const CZFLPreset* preset) const
{
    for (int range = 0; range < ranges_.size() && size_t(range) < presetLists_.size(); ++range)
        for (const auto& held : presetLists_[size_t(range)])
            if (held.get() == preset) return range;
    return -1;
}

CZFLPreset* CZFLChannel::GetPresetByValue(uchar level) const
{
    return FindPreset([level](const CZFLPreset& preset) { return preset.ContainsLevel(level); });
}

CZFLPreset* CZFLChannel::GetPresetByValue(uchar level, uchar selectorLevel) const
{
    // If ranges overlap and the first has no preset for the level, the next one that contains the
    // selector's level is tried.
    for (int i = 0; i < ranges_.size() && size_t(i) < presetLists_.size(); ++i) {
        if (!ranges_[i].Contains(selectorLevel)) continue;
        for (const auto& preset : presetLists_[size_t(i)])
            if (preset->ContainsLevel(level)) return preset.get();
    }
    return nullptr;
}

CZFLPreset* CZFLChannel::GetSelectedPreset(const uchar* levels) const
{
    const uchar level = levels[index_];
    // Link() gives the selector a partner as well, pointing back, so the partner alone does not
    // tell which of the two has the lists.
    const bool hasSelector = HasTwoLists() && twoListPartner_;
    return hasSelector ? GetPresetByValue(level, levels[twoListPartner_->index_]) : GetPresetByValue(level);
}

bool CZFLChannel::IsInForce(const CZFLPreset& preset, const uchar* levels) const
{
    // Without a selector, or for a preset in no range, this is -1 and the preset counts as in
    // force. The test for it must come first below, because the partner may be null then.
    const int range = HasTwoLists() && twoListPartner_ ? GetRangeOfPreset(&preset) : -1;
    return range < 0 || ranges_[range].Contains(levels[twoListPartner_->index_]);
}

CZFLChannel* CZFLChannel::DimmerChannel()
{
    // Made at the first call, shared by all callers and never deleted, so the pointer stays good
    // until the program ends. The same goes for the three channels below.
    static auto* const channel = new CZFLChannel(Dimmer, QStringLiteral("Dimmer"));
    return channel;
}

CZFLChannel* CZFLChannel::HueChannel()
{
    static auto* const channel = new CZFLChannel(Hue, QStringLiteral("Hue"));
    return channel;
}

CZFLChannel* CZFLChannel::SaturationChannel()
{
    static auto* const channel = new CZFLChannel(Saturation, QStringLiteral("Saturation"));
    return channel;
}

CZFLChannel* CZFLChannel::BrightChannel()
{
    static auto* const channel = new CZFLChannel(Brightness, QStringLiteral("Bright"));
    return channel;
}

void CZFLChannel::Link(const CZFLFixtureMode& mode)
{
    // Places outside the mode name nothing; what was linked before stays.
    CZFLChannel* const pair = Is16BitPart() ? mode.GetChannel(values_.index16) : nullptr;
    if (pair) pairChannel_ = pair;
    if (CZFLChannel* selector = values_.twoPresets ? mode.GetChannel(values_.masterIndex) : nullptr) {
        twoListPartner_ = selector;
        selector->twoListPartner_ = this;
        selector->isSelector_ = true;
    }
    FindPreset([&](CZFLPreset& preset) {
        if (values_.msb && pair) preset.fineChannel = pair;
        if (CZFLChannel* target = mode.GetChannel(preset.target)) preset.targetChannel = target;
        return false;
    });
    hasColorPresets_ = FindPreset([](const CZFLPreset& preset) { return preset.IsColor(); }) != nullptr;
    if (IsColorWheel()) idlePreset_ = findIdlePreset(*this);
}

void CZFLChannel::DropBeamsFrom(int numberOfBeams)
{
    QVector<quint8> present;
    std::copy_if(beamIndexes_.cbegin(), beamIndexes_.cend(), std::back_inserter(present),
                 [numberOfBeams](quint8 index) { return index < numberOfBeams; });
    // The list stays as it was if nothing would remain: with two beams, 0 and 4 become 0, but a
    // lone 4 stays 4.
    if (!present.isEmpty()) beamIndexes_ = present;
}

// The given beam becomes part of beam 0, and those behind it move up. For beam 2, the indexes 0, 2
// and 3 become 0, 0 and 2.
void CZFLChannel::JoinFirstBeam(int beam)
{
    for (quint8& index : beamIndexes_) {
        if (index == beam)
            index = 0;
        else if (index > beam)
            --index;
    }
}

void CZFLChannel::ReadXml(QXmlStreamReader& reader)
{
    // The attributes come first: moving on to a child would lose them, and type and lsb decide
    // what happens to the presets.
    LibraryAttributes::channel(ZflReader(reader.attributes()), values_);
    if (values_.type == MixColor)
        colorPreset_ = CZFLPreset::CreateColorPreset(values_.name, values_.colorMax, values_.colorMin);

    while (reader.readNextStartElement()) {
        const bool isPresetList =
            reader.name() == QLatin1String("ZFLPRESETS") || reader.name() == QLatin1String("ZFLPRESETS2");
        if (reader.name() == QLatin1String("ZFLCHANNELDMXRANGES"))
            ReadRanges(reader);
        else if (reader.name() == QLatin1String("ZFLBEAMS"))
            ReadBeams(reader);
        else if (isPresetList && !values_.lsb) // the coarse byte has them
            ReadPresets(reader);
        else
            reader.skipCurrentElement();
    }
}

void CZFLChannel::ReadRanges(QXmlStreamReader& reader)
{
    readChildren(reader, "ZFLCHANNELDMXRANGE", [&] {
        Range range;
        LibraryAttributes::range(ZflReader(reader.attributes()), range.minimum, range.maximum, range.number);
        ranges_.append(range);
        reader.skipCurrentElement();
    });
}

void CZFLChannel::ReadBeams(QXmlStreamReader& reader)
{
    readChildren(reader, "ZFLBEAM", [&] {
        beamIndexes_.append(static_cast<quint8>(ZflReader(reader.attributes()).number("ZFLBEAMINDEX")));
        reader.skipCurrentElement();
    });
}

void CZFLChannel::ReadPresets(QXmlStreamReader& reader)
{
    PresetList presets;
    readChildren(reader, "ZFLPRESET", [&] {
        auto preset = std::make_unique<CZFLPreset>();
        // The preset joins the list only further down, so the size is its own place, 0 for the
        // first. It counts within this list, not the whole channel.
        preset->position = static_cast<int>(presets.size());
        preset->ReadXml(reader);
        presets.push_back(std::move(preset));
        reader.skipCurrentElement();
    });
    // Shows can hold the preset of the two colours as the first list.
    if (presetLists_.empty() && IsColorPreset(presets))
        colorPreset_->shortcut = presets.front()->shortcut;
    else
        presetLists_.push_back(std::move(presets));
}

// The shortcut is not compared, as it is what ReadPresets() takes over from such a list. The list
// itself is then dropped; kept, it would shift the later ones against their ranges.
bool CZFLChannel::IsColorPreset(const PresetList& presets) const
{
    if (!colorPreset_ || presets.size() != 1) return false;
    const CZFLPreset& preset = *presets.front();
    return preset.type == colorPreset_->type && preset.name == colorPreset_->name &&
           preset.color == colorPreset_->color && preset.dmxStart == colorPreset_->dmxStart &&
           preset.dmxEnd == colorPreset_->dmxEnd;
}

void CZFLChannel::WriteXml(QXmlStreamWriter& writer) const
{
    writer.writeStartElement(QStringLiteral("ZFLCHANNEL"));
    LibraryAttributes::channel(ZflWriter(writer), values_);
    if (values_.twoPresets) WriteRanges(writer);
    if (!beamIndexes_.isEmpty()) WriteBeams(writer);
    if (!values_.lsb) WritePresets(writer);
    writer.writeEndElement();
}

void CZFLChannel::WriteRanges(QXmlStreamWriter& writer) const
{
    writer.writeStartElement(QStringLiteral("ZFLCHANNELDMXRANGES"));
    // The braces are needed: with parentheses around writer, the line would declare a new variable
    // of that name.
    ZflWriter{writer}("ZFLCHANNELNBRANGE", ranges_.size());
    for (const Range& range : ranges_) {
        writer.writeStartElement(QStringLiteral("ZFLCHANNELDMXRANGE"));
        LibraryAttributes::range(ZflWriter(writer), range.minimum, range.maximum, range.number);
        writer.writeEndElement();
    }
    writer.writeEndElement();
}

void CZFLChannel::WriteBeams(QXmlStreamWriter& writer) const
{
    writer.writeStartElement(QStringLiteral("ZFLBEAMS"));
    ZflWriter{writer}("ZFLNBBEAM", beamIndexes_.size());
    for (quint8 index : beamIndexes_) {
        writer.writeStartElement(QStringLiteral("ZFLBEAM"));
        ZflWriter{writer}("ZFLBEAMINDEX", index);
        writer.writeEndElement();
    }
    writer.writeEndElement();
}

// Writes the lists that the library gave, one for each range and at least one, even if it is empty. The preset of a
// MixColor channel comes back with the channel's two colours; only a command that it has learned must be written.
void CZFLChannel::WritePresets(QXmlStreamWriter& writer) const
{
    const auto write = [&writer](const std::unique_ptr<CZFLPreset>* presets, size_t count) {
        writer.writeStartElement(QStringLiteral("ZFLPRESETS"));
        ZflWriter{writer}("ZFLNBPRESET", static_cast<int>(count));
        for (size_t i = 0; i < count; ++i)
            presets[i]->WriteXml(writer);
        writer.writeEndElement();
    };
    // It has to stand before the lists, because ReadPresets() looks for it only while it has none.
    if (colorPreset_ && !colorPreset_->shortcut.isNull()) write(&colorPreset_, 1);
    for (const PresetList& presets : presetLists_)
        write(presets.data(), presets.size());
    // Ranges count only with twoPresets. With two ranges and one list, one empty list is added;
    // the colour preset written above is not counted.
    const int wanted = std::max(1, values_.twoPresets ? ranges_.size() : 0);
    for (size_t i = presetLists_.size(); i < size_t(wanted); ++i)
        write(nullptr, 0);
}
