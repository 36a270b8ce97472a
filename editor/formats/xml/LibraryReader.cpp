/*
 * Builds a fixture type from the XML of a library file in two passes. While CKorFile parses, its
 * callback turns each ZFLCHANNEL into a channel object, kept in a map under the identity of its
 * element. The walk over the document then reads the properties and, for each ZFLMODE, moves the
 * channels out of the map in the order of their elements. Links are resolved last, when the modes
 * are complete. Attributes go through LibraryAttributes, with AttributeReader as the way to read
 * one.
 */
#include "editor/formats/xml/LibraryReader.h"

#include "editor/formats/xml/CKorFile.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/ColorTemperature.h"
#include "support/AnsiText.h"
#include "support/library/LibraryAttributes.h"

#include <cmath>
#include <unordered_map>

namespace zephora {
namespace {

// A missing attribute leaves its field as it is.
struct AttributeReader
{
    static constexpr bool kInEditor = true;

    CKorXmlTree element;

    template <typename Number>
    void operator()(const char* name, Number& value)
    {
        // Goes through an int, so that the same code serves flags, bytes and enumerations. A bool
        // becomes true for anything but 0.
        if (int stored = 0; element.getAttribute(name, stored)) value = static_cast<Number>(stored);
    }
    void operator()(const char* name, QString& value) { element.getAttribute(name, value); }
    // "True" or "False", where other flags are 1 or 0.
    void boolean(const char* name, bool& value) { element.getAttribute(name, value); }
};

// Only whole hundredths count. 2.10 is written as "209.999985", which must not be cut to 2.09.
float readBeamCoordinate(const CKorXmlTree& beam, const char* name)
{
    constexpr double kRoundingError = 0.0005;
    constexpr double kRelativeError = 1.2e-7; // of a float; the larger of the two from 40 cells on
    QString text;
    beam.getAttribute(name, text);
    const double hundredths = leadingInteger(text);
    const double exact = text.toDouble();
    const double fraction = std::abs(exact - hundredths);
    // For "209.999985", with 209 as its leading integer, the fraction is 0.999985. Adding 0.0005
    // reaches 1, so the value is rounded to 210 and gives 2.10, while "209.5" stays at 209. If the
    // two readings differ by 1 or more, the leading integer wins.
    const bool justBelow = fraction < 1 && fraction + std::max(kRoundingError, std::abs(exact) * kRelativeError) >= 1;
    return float(justBelow ? std::round(exact) : hundredths) / LibraryAttributes::kBeamScale;
}

void readProperties(CKorFile& file, CLibZFL& fixture)
{
    // Cleared first, so that a missing attribute ends as "Unknown" and not as a text the field
    // already held.
    fixture.creator.clear();
    LibraryAttributes::properties(AttributeReader{file.current()}, fixture);
    if (fixture.creator.isEmpty()) fixture.creator = "Unknown";
    file.inChild("ZFLBEAMS", [&] {
        file.inEachChild("ZFLBEAM", [&] {
            fixture.beamPositions.append(
                {readBeamCoordinate(file.current(), "ZFLBEAMPOSX"), readBeamCoordinate(file.current(), "ZFLBEAMPOSY")});
        });
    });
}

// Older files leave out the values of a wheel that stands still and of a lamp that switches at once.
void addStartValues(const CKorXmlTree& element, CZFLPreset& preset)
{
    using F = PresetFunction;
    int stored = 0;
    const bool isWheel = preset.function == F::Gobo || preset.function == F::Prism;
    if (isWheel && !element.getAttribute("ZFLPRESETPARAMMAX", stored)) preset.paramMax = preset.indexed ? 720 : 100;
    const bool isLamp = preset.function == F::LampOn || preset.function == F::LampOff;
    if (isLamp && !element.getAttribute("ZFLPRESETPARAMMIN", stored)) preset.paramMin = 10;
}

void readPreset(const CKorXmlTree& element, CZFLPreset& preset)
{
    LibraryAttributes::preset(AttributeReader{element}, preset, preset.function);
    // Has to come after the attributes, because `function` and `indexed` choose the start value: a
    // wheel without a stored maximum gets 720 if indexed and 100 if not. A stored 0 counts as
    // present and is kept.
    addStartValues(element, preset);
    preset.name.replace('&', QLatin1String(" and ")).replace('+', QLatin1String(" plus "));
    // A linear filter stores only its two temperatures; 0 means that none was chosen.
    if (preset.function == PresetFunction::Filter) {
        if (preset.paramMin > 0) preset.color = filterColor(preset.paramMin);
        if (preset.paramMax > 0) preset.color2 = filterColor(preset.paramMax);
    }
}

void readPresets(CKorFile& file, CZFLChannel& channel)
{
    file.inEachChild("ZFLPRESET", [&] {
        CZFLPreset& preset = channel.appendPreset();
        preset.position = channel.presetCount() - 1;
        readPreset(file.current(), preset);
    });
}

void readChannelRanges(CKorFile& file, CZFLChannel& channel)
{
    file.inEachChild("ZFLCHANNELDMXRANGE", [&] {
        zflDmxRange range;
        LibraryAttributes::range(AttributeReader{file.current()}, range.rangeMin, range.rangeMax, range.rangeIndex);
        channel.ranges += range;
    });
}

void readChannelBeams(CKorFile& file, CZFLChannel& channel)
{
    file.inEachChild("ZFLBEAM", [&] {
        // An entry without an index is skipped. The cast keeps only values from 0 to 255 as they
        // are.
        if (int beam = 0; file.current().getAttribute("ZFLBEAMINDEX", beam)) channel.beams += quint8(beam);
    });
}

void readSecondPresets(CKorFile& file, CZFLChannel& channel)
{
    // The second list sits in a channel object of its own, so that readPresets can fill it too.
    // Only the type is taken over from the outer channel; the writer uses nothing but its presets.
    channel.secondPresets = std::make_unique<CZFLChannel>();
    channel.secondPresets->type = channel.type;
    readPresets(file, *channel.secondPresets);
}

void readChannel(CKorFile& file, CZFLChannel& channel)
{
    // The attributes come first, because `twoPresets` and `lsb` decide which children are read.
    // Without ZFLPRESETS the second list is not looked for, so `secondPresets` can stay null even
    // if `twoPresets` is set.
    LibraryAttributes::channel(AttributeReader{file.current()}, channel);
    if (channel.twoPresets) file.inChild("ZFLCHANNELDMXRANGES", [&] { readChannelRanges(file, channel); });
    file.inChild("ZFLBEAMS", [&] { readChannelBeams(file, channel); });
    if (channel.lsb || !file.inChild("ZFLPRESETS", [&] { readPresets(file, channel); })) return;
    if (channel.twoPresets) file.inChild("ZFLPRESETS2", [&] { readSecondPresets(file, channel); });
}

// The channels are nearly all of a file, and are read while it is parsed. They wait here, by their element.
using ParsedChannels = std::unordered_map<const void*, std::unique_ptr<CZFLChannel>>;

void readChannels(CKorFile& file, ParsedChannels& parsed, CZFLMode& mode)
{
    file.inEachChild("ZFLCHANNEL", [&] {
        // For an element without an entry, operator[] inserts a null, which is skipped. Moving a
        // channel out leaves a null as well, so it can't end up in two modes.
        if (auto& channel = parsed[file.current().identity()]) mode.channels.push_back(std::move(channel));
    });
    mode.renumberChannels();
}

void readModes(CKorFile& file, ParsedChannels& parsed, CLibZFL& fixture)
{
    file.inEachChild("ZFLMODE",
                     [&] { readChannels(file, parsed, *fixture.modes.emplace_back(std::make_unique<CZFLMode>())); });
}

} // namespace

bool readLibrary(const QByteArray& content, const QString& key, CLibZFL& fixture)
{
    // Must be declared before `file`, whose constructor receives the callback that fills it. The
    // keys are identities of elements, so they are of use only while `file` keeps the document.
    ParsedChannels parsed;
    CKorFile file(content, key, "ZFLCHANNEL", [&parsed](CKorFile& parsing) {
        auto channel = std::make_unique<CZFLChannel>();
        readChannel(parsing, *channel);
        parsed[parsing.current().identity()] = std::move(channel);
    });
    if (!file.goTo("ZFLLIBRARY") || !file.inChild("ZFLPROPERTIES", [&] { readProperties(file, fixture); }))
        return false;
    file.inChild("ZFLMODES", [&] { readModes(file, parsed, fixture); });
    fixture.resolveLinks();
    return true;
}

} // namespace zephora
