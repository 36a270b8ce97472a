/*
 * Writes a fixture type as nested elements below the cursor of a CKorFile. Beams, ranges, presets
 * and channels go through writeList, which puts the count on the list element and opens one child
 * per item; the item callbacks write to file.current(), which is that child while they run. The
 * conditions on `twoPresets` and `lsb` mirror those of the reader. Each channel is reduced to text
 * as soon as it is complete, which keeps the tree small.
 */
#include "editor/formats/xml/LibraryWriter.h"

#include "editor/formats/xml/CKorFile.h"
#include "editor/model/CLibZFL.h"
#include "support/library/LibraryAttributes.h"

namespace zephora {
namespace {

struct AttributeWriter
{
    static constexpr bool kInEditor = true;

    CKorXmlTree element;

    template <typename Number>
    void operator()(const char* name, Number value)
    {
        // The conversion to int makes a bool come out as 1 or 0, whereas boolean() passes it on as
        // a bool to get "True" or "False".
        element.setAttribute(name, int(value));
    }
    void operator()(const char* name, const QString& value)
    {
        if (!value.isEmpty()) element.setAttribute(name, value);
    }
    void boolean(const char* name, bool value) { element.setAttribute(name, value); }
};

// A list element with its count, and one child per item.
template <typename Items, typename WriteItem>
void writeList(CKorFile& file, const char* listName, const char* countName, const char* itemName, const Items& items,
               WriteItem writeItem)
{
    file.inNewChild(listName, [&] {
        file.current().setAttribute(countName, int(items.size()));
        for (const auto& item : items)
            file.inNewChild(itemName, [&] { writeItem(item); });
    });
}

void writeProperties(CKorFile& file, const CLibZFL& fixture)
{
    LibraryAttributes::properties(AttributeWriter{file.current()}, fixture);
    // Below two beams no list is written, and the reader then adds no positions.
    if (fixture.beamCount() < 2) return;
    writeList(file, "ZFLBEAMS", "ZFLNBBEAM", "ZFLBEAM", fixture.beamPositions, [&](const zflBeamPos& beam) {
        // The product is not rounded: 2.10 comes out as "209.999985", which readBeamCoordinate
        // turns back into 2.10.
        file.current().setAttribute("ZFLBEAMPOSX", beam.x * LibraryAttributes::kBeamScale);
        file.current().setAttribute("ZFLBEAMPOSY", beam.y * LibraryAttributes::kBeamScale);
    });
}

void writeChannelRanges(CKorFile& file, const CZFLChannel& channel)
{
    writeList(file, "ZFLCHANNELDMXRANGES", "ZFLCHANNELNBRANGE", "ZFLCHANNELDMXRANGE", channel.ranges,
              [&](const zflDmxRange& range) {
                  LibraryAttributes::range(AttributeWriter{file.current()}, range.rangeMin, range.rangeMax,
                                           range.rangeIndex);
              });
}

void writeChannelBeams(CKorFile& file, const CZFLChannel& channel)
{
    writeList(file, "ZFLBEAMS", "ZFLNBBEAM", "ZFLBEAM", channel.beams,
              [&](int beam) { file.current().setAttribute("ZFLBEAMINDEX", beam); });
}

void writePreset(CKorFile& file, const CZFLPreset& preset)
{
    LibraryAttributes::preset(AttributeWriter{file.current()}, preset, preset.function);
}

void writePresets(CKorFile& file, const char* listName, const CZFLChannel& channel)
{
    writeList(file, listName, "ZFLNBPRESET", "ZFLPRESET", channel.presets,
              [&](const auto& preset) { writePreset(file, *preset); });
}

void writeChannel(CKorFile& file, const CZFLChannel& channel)
{
    LibraryAttributes::channel(AttributeWriter{file.current()}, channel);
    if (channel.twoPresets) writeChannelRanges(file, channel);
    if (!channel.beams.isEmpty()) writeChannelBeams(file, channel);
    if (channel.lsb) return;
    // Written even if it is empty: the reader stops at a channel without ZFLPRESETS and would not
    // get to ZFLPRESETS2.
    writePresets(file, "ZFLPRESETS", channel);
    if (channel.twoPresets && channel.secondPresets) writePresets(file, "ZFLPRESETS2", *channel.secondPresets);
}

void writeMode(CKorFile& file, const CZFLMode& mode)
{
    // The mode element is itself the list: it carries the count and has the channels as direct
    // children.
    writeList(file, "ZFLMODE", "ZFLNBCHANNEL", "ZFLCHANNEL", mode.channels, [&](const auto& channel) {
        // The channel has to be complete before it becomes text, since text takes no further
        // attributes or children.
        writeChannel(file, *channel);
        // Growing the heap for the whole tree of a large fixture would take longer than writing it.
        file.current().replaceByText();
    });
}

} // namespace

void writeLibrary(CKorFile& file, const CLibZFL& fixture)
{
    file.inNewChild("ZFLLIBRARY", [&] {
        file.inNewChild("ZFLPROPERTIES", [&] { writeProperties(file, fixture); });
        if (fixture.modes.empty()) return;
        file.inNewChild("ZFLMODES", [&] {
            // The count is set by hand here, because writeMode creates the ZFLMODE itself and
            // writeList would wrap it in a second one.
            file.current().setAttribute("ZFLNBMODE", fixture.modeCount());
            for (const auto& mode : fixture.modes)
                writeMode(file, *mode);
        });
    });
}

} // namespace zephora
