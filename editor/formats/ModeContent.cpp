#include "editor/formats/ModeContent.h"

#include "editor/formats/xml/LibraryAttributes.h"

#include <QDataStream>

namespace zephora {
namespace {

struct AttributeCollector
{
    static constexpr bool kWrites = true;
    QDataStream& content;

    template <typename Number>
    void number(const char*, Number value)
    {
        content << qint32(value);
    }
    void flag(const char*, bool value) { content << value; }
    void text(const char*, const QString& value) { content << value; }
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

} // namespace

QByteArray modeContent(const CZFLMode& mode)
{
    QByteArray bytes;
    QDataStream content(&bytes, QIODevice::WriteOnly);
    for (const auto& channel : mode.channels)
        collectChannel(content, *channel);
    return bytes;
}

QByteArray channelContent(const CZFLChannel& channel)
{
    QByteArray bytes;
    QDataStream content(&bytes, QIODevice::WriteOnly);
    collectChannel(content, channel);
    return bytes;
}

} // namespace zephora
