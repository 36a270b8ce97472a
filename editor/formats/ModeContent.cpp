/*
 * Flattens parts of a library into bytes that can be compared for equality. LibraryAttributes
 * visits the attributes and AttributeCollector streams their values without their names, so the
 * result depends on the order of the visit. The bytes follow Qt's default stream format and suit
 * comparison within one run, not storage.
 */
#include "editor/formats/ModeContent.h"

#include "editor/model/CLibZFL.h"
#include "support/library/LibraryAttributes.h"

#include <QDataStream>

namespace zephora {
namespace {

struct AttributeCollector
{
    static constexpr bool kInEditor = true;

    QDataStream& content;

    template <typename Number>
    void operator()(const char*, Number value)
    {
        // One width for all numbers and enumerations, whatever type the model gives them.
        content << qint32(value);
    }
    // The stream tells an empty text from a null one, a file doesn't.
    void operator()(const char*, const QString& value) { content << (value.isEmpty() ? QString() : value); }
    void boolean(const char*, bool value) { content << value; }
};

void collectPresets(QDataStream& content, const CZFLChannel& channel)
{
    // The count marks where the presets end. Without it, a preset could pass from one list to the
    // next and leave the bytes the same.
    content << channel.presetCount();
    for (const auto& preset : channel.presets)
        LibraryAttributes::preset(AttributeCollector{content}, *preset, preset->function);
}

void collectChannel(QDataStream& content, const CZFLChannel& channel)
{
    LibraryAttributes::channel(AttributeCollector{content}, channel);
    content << channel.beams;
    collectPresets(content, channel);
    // Ranges and second presets that are left over while the mode is off make no difference.
    if (!channel.twoPresets) return;
    for (const zflDmxRange& range : channel.ranges)
        LibraryAttributes::range(AttributeCollector{content}, range.rangeMin, range.rangeMax, range.rangeIndex);
    if (channel.secondPresets) collectPresets(content, *channel.secondPresets);
}

template <typename Collect>
QByteArray collected(Collect collect)
{
    QByteArray bytes;
    QDataStream content(&bytes, QIODevice::WriteOnly);
    collect(content);
    return bytes;
}

} // namespace

QByteArray modeContent(const CZFLMode& mode)
{
    return collected([&](QDataStream& content) {
        for (const auto& channel : mode.channels)
            collectChannel(content, *channel);
    });
}

QByteArray channelContent(const CZFLChannel& channel)
{
    return collected([&](QDataStream& content) { collectChannel(content, channel); });
}

QByteArray propertiesContent(const FixtureProperties& properties)
{
    // The visitor takes a whole fixture type, so the properties go into a temporary one.
    CLibZFL fixture;
    fixture.copyProperties(properties);
    return collected([&](QDataStream& content) {
        LibraryAttributes::properties(AttributeCollector{content}, fixture);
        // Needs no count, as nothing follows the positions.
        for (const zflBeamPos& beam : fixture.beamPositions)
            content << beam.x << beam.y;
    });
}

} // namespace zephora
