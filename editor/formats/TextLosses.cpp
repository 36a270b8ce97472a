/*
 * Finds out what the text format drops by a round trip: each mode is written and read back in
 * memory, then compared with its origin. Comparison collects the differences of all modes, with
 * one entry for each kind of loss. Most values are compared as maps from attribute name to text,
 * after the preset has been brought into the form in which the format would return it. isPartOf()
 * then compares two such results.
 */
#include "editor/formats/TextLosses.h"

#include "editor/formats/TextLibraryFile.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/TypePresets.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/IconFiles.h"
#include "support/library/LibraryAttributes.h"

#include <QMap>

#include <algorithm>
#include <tuple>

namespace zephora {
namespace {

// By their names in the XML format, which keeps everything.
using Attributes = QMap<QByteArray, QString>;

struct AttributeLister
{
    static constexpr bool kInEditor = true;

    Attributes& attributes;

    template <typename Number>
    void operator()(const char* name, Number value)
    {
        // Numbers, enumerations and booleans all become decimal text, so that one map can hold
        // every attribute.
        attributes.insert(name, QString::number(int(value)));
    }
    void operator()(const char* name, const QString& value) { attributes.insert(name, value); }
    void boolean(const char* name, bool value) { (*this)(name, value); }
};

Attributes attributesOf(const CLibZFL& fixture)
{
    Attributes attributes;
    LibraryAttributes::properties(AttributeLister{attributes}, fixture);
    return attributes;
}

Attributes attributesOf(const CZFLPreset& preset)
{
    Attributes attributes;
    LibraryAttributes::preset(AttributeLister{attributes}, preset, preset.function);
    return attributes;
}

// The properties that an author sets, by the beginnings of their attributes. The first row that fits counts.
struct Property
{
    const char* attribute;
    Word::Id word;
};
// Rows with the same word lead to one loss: ZFLPANCENTER and ZFLINVPAN both give Word::Pan. An
// attribute that fits no row is never reported. The order of the rows is also the order in which
// new losses are added.
constexpr Property kProperties[] = {
    {"ZFLFIXTTYPE", Word::LibraryType}, {"ZFL3DOBJECTFILE", Word::LibraryType},
    {"ZFLICON", Word::Picture},         {"ZFLWEIGHT", Word::Weight},
    {"ZFLRDM", Word::RdmSettings},      {"ZFLLAMP", Word::Lamp},
    {"ZFLCOLOR", Word::Color},          {"ZFLBEAM", Word::BeamAngle},
    {"ZFLTIMEPAN", Word::PanSpeed},     {"ZFLPANCENTER", Word::Pan},
    {"ZFLINVPAN", Word::Pan},           {"ZFLTIMETILT", Word::TiltSpeed},
    {"ZFLTILTCENTER", Word::Tilt},      {"ZFLINVTILT", Word::Tilt},
};

// The preset in the form in which the format says the same.
CZFLPreset inFormOf(const CZFLPreset& kept, CZFLPreset preset)
{
    using F = PresetFunction;
    // A fixed function comes back as the linear one with equal ends.
    const FixedVariant* const variant = fixedVariant(kept.function);
    // True if the preset has the fixed function whose linear partner came back.
    const bool isFixed = variant && variant->fixed == preset.function;
    if (isFixed) preset.function = kept.function;
    // A fixed function uses only the lower value. With paramMin 40 and paramMax 90 it becomes 40
    // to 40, so a leftover upper value isn't taken for a loss.
    if (isFixed || preset.function == F::SpeedFix) preset.paramMax = preset.paramMin;
    // A wheel that stands still has no use for the values of its movement.
    const auto movement = [](auto& p) {
        return std::tie(p.paramMin, p.paramMax, p.levelMin, p.levelMax, p.effect, p.random, p.priority);
    };
    if ((preset.function == F::Gobo || preset.function == F::Prism) && !preset.selfRotary)
        movement(preset) = movement(kept);
    return preset;
}

class Comparison
{
public:
    void compareChannels(const CZFLChannel& channel, const CZFLChannel& kept)
    {
        compareNames(channel.name, kept.name);
        // With another type the presets can't be compared sensibly, so this one loss stands for
        // the channel.
        if (channel.type != kept.type || channel.lsb != kept.lsb) return add(Word::EffectType, channel.name);
        const auto colors = [](const CZFLChannel& c) { return std::tuple(c.colorMin, c.colorMax); };
        if (channel.type == ChannelType::WhiteAmber && colors(channel) != colors(kept)) add(Word::Color, channel.name);
        // Reported whenever the mode is on, without looking at what came back.
        if (channel.twoPresets) add(Word::TwoPresetsMode, channel.name);
        if (!channel.takesPresets()) return;
        for (const auto& preset : channel.presets)
            comparePresets(*preset, kept);
    }

    void compareProperties(const CLibZFL& fixture, const CLibZFL& kept)
    {
        const FixtureType type = fixture.fixtureType;
        // What is removed from this map is no longer looked at below.
        Attributes own = attributesOf(fixture);
        // A lamp has the colour of its temperature, and only a rectangular beam a second angle.
        if (type != FixtureType::Laser) own.remove("ZFLCOLOR");
        if (type != FixtureType::Led && type != FixtureType::Panel) own.remove("ZFLBEAMOPENING2");
        // What has its first value was never chosen, but the type always is.
        CLibZFL untouched;
        // The type goes first, so that the untouched fixture is like this one in all but the
        // author's choices. With the default icon set too, a generic icon isn't reported as a lost
        // picture.
        untouched.fixtureType = type;
        untouched.setDefaultIcon();
        Attributes first = attributesOf(untouched);
        // A missing entry reads as an empty text, which differs from any number, so the type
        // counts as chosen.
        first.remove("ZFLFIXTTYPE");
        const Attributes other = attributesOf(kept);
        const auto isLost = [&](const QByteArray& attribute) {
            // A value is lost if it came back different and wasn't the first value anyway.
            return own[attribute] != other[attribute] && own[attribute] != first[attribute];
        };
        for (const Property& property : kProperties)
            for (const QByteArray& attribute : own.keys())
                if (attribute.startsWith(property.attribute) && isLost(attribute)) add(property.word);
        if (fixture.beamCount() > 1) add(Word::LightBeam);
    }

    TextLosses found;

private:
    void comparePresets(const CZFLPreset& preset, const CZFLChannel& keptChannel)
    {
        const auto hasSameRange = [&](const auto& kept) {
            return kept->dmxStart == preset.dmxStart && kept->dmxEnd == preset.dmxEnd;
        };
        const auto& all = keptChannel.presets;
        // Presets are matched by their DMX range and not by position, because the text record
        // sorts them by their start.
        const auto match = std::find_if(all.begin(), all.end(), hasSameRange);
        // A preset that is gone gives this one loss and no further ones.
        if (match == all.end()) return add(Word::Presets, preset.name);
        const CZFLPreset& kept = **match;
        compareNames(preset.name, kept.name);
        // An id is reported whenever there is one.
        if (!preset.id.isEmpty()) add(Word::SimilarPreset, preset.name);
        // Another path may lead to a like picture.
        if (isIconLoadable(applicationFolder(), preset.icon) && !isIconLoadable(applicationFolder(), kept.icon))
            add(Word::Picture, preset.name);

        CZFLPreset own = inFormOf(kept, preset);
        // Name, id and icon have been dealt with above. They are made equal so that the comparison
        // of the attributes doesn't report them again.
        own.name = kept.name;
        own.id = kept.id;
        own.icon = kept.icon;
        // Another function brings other values with it, so only the function is reported then.
        if (own.function != kept.function)
            add(Word::PresetType, preset.name);
        else if (attributesOf(own) != attributesOf(kept))
            add(Word::Properties, preset.name);
    }

    void compareNames(const QString& name, const QString& kept)
    {
        if (name != kept && !found.changedNames.contains(name)) found.changedNames += name;
    }

    void add(Word::Id what, const QString& name = {})
    {
        auto& losses = found.losses;
        const auto isSame = [what](const TextLosses::Loss& loss) { return loss.what == what; };
        auto known = std::find_if(losses.begin(), losses.end(), isSame);
        // insert() may move the vector's content, so its result replaces the old iterator.
        if (known == losses.end()) known = losses.insert(losses.end(), {what, {}});
        // Properties of the fixture come without a name and leave the list empty.
        if (!name.isEmpty() && !known->names.contains(name)) known->names += name;
    }
};

} // namespace

bool TextLosses::isPartOf(const TextLosses& others) const
{
    const auto areIn = [](const QStringList& known) {
        return [&known](const QString& name) { return known.contains(name); };
    };
    const auto isKnown = [&](const Loss& loss) {
        return std::any_of(others.losses.begin(), others.losses.end(), [&](const Loss& other) {
            // A loss without names is covered by any other of the same kind. Color for "A" is part
            // of Color for "A" and "B", but not the other way round.
            return other.what == loss.what && std::all_of(loss.names.begin(), loss.names.end(), areIn(other.names));
        });
    };
    return std::all_of(losses.begin(), losses.end(), isKnown) &&
           std::all_of(changedNames.begin(), changedNames.end(), areIn(others.changedNames));
}

TextLosses findTextLosses(const CLibZFL& fixture)
{
    Comparison comparison;
    for (int index = 0; index < fixture.modeCount(); ++index) {
        // Colours go out as RGB values, so the result holds for that kind of export and not for
        // the nearest icons.
        const std::optional<QByteArray> content = writeZfl2002(fixture, index, ColorExport::RgbValues);
        CLibZFL kept;
        if (!content || !loadZfl2002(kept, *content)) continue;
        // A text library has a single mode, so its channels are in modes[0], and they are paired
        // by position.
        for (int i = 0; i < fixture.modes[index]->channelCount(); ++i)
            comparison.compareChannels(*fixture.modes[index]->channels[i], *kept.modes[0]->channels[i]);
        if (index == fixture.modeCount() - 1) comparison.compareProperties(fixture, kept);
    }
    return comparison.found;
}

} // namespace zephora
