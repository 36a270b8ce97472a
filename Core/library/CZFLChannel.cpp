#include "Core/library/CZFLChannel.h"

#include "Core/library/CZFLFixtureMode.h"
#include "Core/library/ZflAttributes.h"
#include "Core/patch/ColorTools.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

CZFLChannel::CZFLChannel(int index) : index_(index) {}

CZFLChannel::CZFLChannel(Type type, const QString& name) : type_(type), name_(name), index_(0) {}

bool CZFLChannel::IsPresetChannel() const
{
    return !IsPanTilt() && type_ != RollerX && (type_ < Red || type_ > Yellow);
}

QColor CZFLChannel::GetColorAt(uchar level) const
{
    const auto between = [level](int atMinimum, int atMaximum) {
        return interpolate(level, 0, 255, atMinimum, atMaximum);
    };
    return QColor(between(colorMin_.red(), colorMax_.red()), between(colorMin_.green(), colorMax_.green()),
                  between(colorMin_.blue(), colorMax_.blue()));
}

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

CZFLPreset* CZFLChannel::GetPreset(int i) const
{
    return FindPreset([&i](const CZFLPreset&) { return i-- == 0; });
}

int CZFLChannel::GetNbPresetInRange(int i) const
{
    return i >= 0 && size_t(i) < presetLists_.size() ? static_cast<int>(presetLists_[size_t(i)].size()) : 0;
}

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
    for (int i = 0; i < ranges_.size() && size_t(i) < presetLists_.size(); ++i) {
        if (selectorLevel < ranges_[i].minimum || selectorLevel > ranges_[i].maximum) continue;
        for (const auto& preset : presetLists_[size_t(i)])
            if (preset->ContainsLevel(level)) return preset.get();
    }
    return nullptr;
}

CZFLChannel* CZFLChannel::DimmerChannel()
{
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
    CZFLChannel* const pair = Is16BitPart() ? mode.GetChannel(pairIndex_) : nullptr;
    if (pair) pairChannel_ = pair;
    if (CZFLChannel* selector = hasTwoLists_ ? mode.GetChannel(selectorIndex_) : nullptr) {
        twoListPartner_ = selector;
        selector->twoListPartner_ = this;
        selector->isSelector_ = true;
    }
    FindPreset([&](CZFLPreset& preset) {
        if (isCoarse_ && pair) preset.fineChannel = pair;
        if (CZFLChannel* target = mode.GetChannel(preset.target)) preset.targetChannel = target;
        return false;
    });
}

void CZFLChannel::DropBeamsFrom(int numberOfBeams)
{
    QVector<quint8> present;
    std::copy_if(beamIndexes_.cbegin(), beamIndexes_.cend(), std::back_inserter(present),
                 [numberOfBeams](quint8 index) { return index < numberOfBeams; });
    if (!present.isEmpty()) beamIndexes_ = present;
}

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
    const ZflReader xml(reader.attributes());
    xml("ZFLCHANNELTYPE", type_);
    xml("ZFLCHANNELNAME", name_);
    xml("ZFLCHANNELTYPEINDEX", typeIndex_);
    if (type_ == MixColor) {
        xml("ZFLCHANNELCOLORMIN", colorMin_);
        xml("ZFLCHANNELCOLORMAX", colorMax_);
        colorPreset_ = CZFLPreset::CreateColorPreset(name_, colorMax_, colorMin_);
    }
    xml("ZFLCHANNELMSB", isCoarse_);
    if (!isCoarse_) xml("ZFLCHANNELLSB", isFine_);
    if (Is16BitPart()) xml("ZFLCHANNEL16BITSINDEX", pairIndex_);
    xml("ZFLCHANNEL2PRESETS", hasTwoLists_);
    if (hasTwoLists_) xml("ZFLCHANNEL2PRESETSINDEX", selectorIndex_);

    while (reader.readNextStartElement()) {
        if (reader.name() == QLatin1String("ZFLCHANNELDMXRANGES"))
            ReadRanges(reader);
        else if (reader.name() == QLatin1String("ZFLBEAMS"))
            ReadBeams(reader);
        else if (reader.name() == QLatin1String("ZFLPRESETS") || reader.name() == QLatin1String("ZFLPRESETS2"))
            ReadPresets(reader);
        else
            reader.skipCurrentElement();
    }
}

void CZFLChannel::ReadRanges(QXmlStreamReader& reader)
{
    while (reader.readNextStartElement()) {
        const ZflReader xml(reader.attributes());
        Range range;
        xml("ZFLCHANNELRANGEINDEX", range.number);
        xml("ZFLCHANNELRANGEMIN", range.minimum);
        xml("ZFLCHANNELRANGEMAX", range.maximum);
        ranges_.append(range);
        reader.skipCurrentElement();
    }
}

void CZFLChannel::ReadBeams(QXmlStreamReader& reader)
{
    while (reader.readNextStartElement()) {
        beamIndexes_.append(static_cast<quint8>(ZflReader(reader.attributes()).number("ZFLBEAMINDEX")));
        reader.skipCurrentElement();
    }
}

void CZFLChannel::ReadPresets(QXmlStreamReader& reader)
{
    PresetList presets;
    while (reader.readNextStartElement()) {
        auto preset = std::make_unique<CZFLPreset>();
        preset->position = static_cast<int>(presets.size());
        preset->ReadXml(reader);
        presets.push_back(std::move(preset));
        reader.skipCurrentElement();
    }
    // Shows can hold the preset of the two colours as the first list.
    if (presetLists_.empty() && IsColorPreset(presets))
        colorPreset_->shortcut = presets.front()->shortcut;
    else
        presetLists_.push_back(std::move(presets));
}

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
    const ZflWriter xml(writer);
    writer.writeStartElement(QStringLiteral("ZFLCHANNEL"));
    xml("ZFLCHANNELTYPE", type_);
    xml("ZFLCHANNELNAME", name_);
    xml("ZFLCHANNELTYPEINDEX", typeIndex_);
    if (type_ == MixColor) {
        xml("ZFLCHANNELCOLORMIN", colorMin_);
        xml("ZFLCHANNELCOLORMAX", colorMax_);
    }
    xml("ZFLCHANNELMSB", isCoarse_);
    xml("ZFLCHANNELLSB", isFine_);
    if (Is16BitPart()) xml("ZFLCHANNEL16BITSINDEX", pairIndex_);
    xml("ZFLCHANNEL2PRESETS", hasTwoLists_);
    if (hasTwoLists_) {
        xml("ZFLCHANNEL2PRESETSINDEX", selectorIndex_);
        WriteRanges(writer);
    }
    if (!beamIndexes_.isEmpty()) WriteBeams(writer);
    if (!isFine_) WritePresets(writer);
    writer.writeEndElement();
}

void CZFLChannel::WriteRanges(QXmlStreamWriter& writer) const
{
    writer.writeStartElement(QStringLiteral("ZFLCHANNELDMXRANGES"));
    ZflWriter{writer}("ZFLCHANNELNBRANGE", ranges_.size());
    for (const Range& range : ranges_) {
        const ZflWriter xml(writer);
        writer.writeStartElement(QStringLiteral("ZFLCHANNELDMXRANGE"));
        xml("ZFLCHANNELRANGEINDEX", range.number);
        xml("ZFLCHANNELRANGEMIN", range.minimum);
        xml("ZFLCHANNELRANGEMAX", range.maximum);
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
    if (colorPreset_ && !colorPreset_->shortcut.isNull()) write(&colorPreset_, 1);
    for (const PresetList& presets : presetLists_)
        write(presets.data(), presets.size());
    const int wanted = std::max(1, hasTwoLists_ ? ranges_.size() : 0);
    for (size_t i = presetLists_.size(); i < size_t(wanted); ++i)
        write(nullptr, 0);
}
