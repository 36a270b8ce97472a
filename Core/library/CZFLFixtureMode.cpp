/*
 * Keeps the channels of one mode in the order of the file, so that a channel's place in the list
 * is also its index, and reads and writes them as XML.
 */
#include "Core/library/CZFLFixtureMode.h"

#include "Core/library/ZflAttributes.h"

#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <algorithm>

namespace {

// Channels are numbered with one byte wherever a fixture's levels are kept.
constexpr int kMaxChannels = 256;

} // namespace

CZFLChannel* CZFLFixtureMode::GetChannel(int i) const
{
    return i >= 0 && i < GetNbChannel() ? channels_[size_t(i)].get() : nullptr;
}

bool CZFLFixtureMode::HasChannel(const CZFLChannel* channel) const
{
    return std::any_of(channels_.begin(), channels_.end(), [channel](const auto& own) { return own.get() == channel; });
}

void CZFLFixtureMode::ReadXml(QXmlStreamReader& reader, bool quick)
{
    const ZflReader xml(reader.attributes());
    QString number;
    xml("ZFLNUMMODE", number);
    // The -1 for a missing number makes the fixture assign one from the mode's place.
    number_ = number.isEmpty() ? -1 : number.toInt();

    readChildren(reader, "ZFLCHANNEL", [&] {
        // Channels past the limit are skipped, which keeps the indexes within 0 to 255.
        if (GetNbChannel() == kMaxChannels) return reader.skipCurrentElement();
        // The count before adding is the index of the new channel. A quick read adds it unfilled,
        // so that GetNbChannel is right all the same.
        auto channel = std::make_unique<CZFLChannel>(GetNbChannel());
        if (quick)
            reader.skipCurrentElement();
        else
            channel->ReadXml(reader);
        channels_.push_back(std::move(channel));
    });
}

void CZFLFixtureMode::WriteXml(QXmlStreamWriter& writer) const
{
    const ZflWriter xml(writer);
    writer.writeStartElement(QStringLiteral("ZFLMODE"));
    xml("ZFLNUMMODE", number_);
    xml("ZFLNBCHANNEL", GetNbChannel());
    for (const auto& channel : channels_)
        channel->WriteXml(writer);
    writer.writeEndElement();
}
