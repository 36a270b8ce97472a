#include "editor/formats/ModeContent.h"

#include "editor/formats/xml/LibraryAttributes.h"

#include <QDataStream>

namespace zephora {
namespace {

struct AttributeCollector
{
    QDataStream& content;

    template <typename Number>
    void number(const char*, Number value)
    {
        content << qint32(value);
    }
    void flag(const char*, bool value) { content << value; }
    void boolean(const char*, bool value) { content << value; }
    // The stream tells an empty text from a null one, a file doesn't.
    void text(const char*, const QString& value) { content << (value.isEmpty() ? QString() : value); }
};

void collectPresets(QDataStream& content, const CZFLChannel& channel)
{
    content << channel.presetCount();
    for (const auto& preset : channel.presets)
        LibraryAttributes::preset(AttributeCollector{content}, *preset);
}

void collectChannel(QDataStream& content, const CZFLChannel& channel)
{
    LibraryAttributes::channel(AttributeCollector{content}, channel);
    content << channel.beams;
    collectPresets(content, channel);
    if (!channel.twoPresets) return;
    for (const zflDmxRange& range : channel.ranges)
        LibraryAttributes::range(AttributeCollector{content}, range);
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
    CLibZFL fixture;
    fixture.copyProperties(properties);
    return collected([&](QDataStream& content) {
        LibraryAttributes::properties(AttributeCollector{content}, fixture);
        for (const zflBeamPos& beam : fixture.beamPositions)
            content << beam.x << beam.y;
    });
}

} // namespace zephora
