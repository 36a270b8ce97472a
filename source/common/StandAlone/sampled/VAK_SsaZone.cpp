/*
 * Keeps one flag for each channel of the show and writes them, with the zone's name, as a numbered
 * ".sdp2" file. The show's channel count sets the length of the record, so the show must outlive
 * the zone.
 */
#include "StandAlone/sampled/VAK_SsaZone.h"

#include "StandAlone/sampled/SampledRecord.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/sampled/XmlElement.h"

VAK_SsaZone::VAK_SsaZone(const VAK_SsaShow& show, std::vector<bool> channelMask)
    : VAK_Object("VAK_SsaZone"), show(show), mask(std::move(channelMask))
{
    mask.resize(show.channelCount());
}

VAK_SsaZone::VAK_SsaZone(const VAK_SsaShow& show, bool allChannels)
    : VAK_SsaZone(show, std::vector<bool>(show.channelCount(), allChannels))
{
}

unsigned VAK_SsaZone::channelCount() const
{
    return show.channelCount();
}

bool VAK_SsaZone::exportToByteArray(VAK_ByteArray& record) const
{
    const std::string name = zoneName.toLatin1();
    // The record is appended to, not cleared, so exportFiles() starts with an empty one.
    SampledRecord::appendHeader(record, 4);
    SampledRecord::appendWord(record, name.size() + 1);
    // One byte for each channel of the show, 1 inside the zone and 0 outside: channels 0 and 2 of
    // four give 1, 0, 1, 0. A channel beyond the mask counts as outside.
    for (unsigned channel = 0; channel < channelCount(); ++channel)
        record.push_back(isChannelInZone(channel));
    SampledRecord::appendName(record, name);
    return true;
}

bool VAK_SsaZone::exportFiles(VAK_Writer& writer, unsigned slot, std::uint32_t& counter, std::uint32_t total) const
{
    writer.beginStep(counter, total, L"Writing Zone " + zoneName);
    VAK_ByteArray record;
    return exportToByteArray(record) && writer.writeFile("zone_" + std::to_string(slot) + ".sdp2", record);
}

void VAK_SsaZone::writeXmlNode(XmlElement parent) const
{
    parent.addChild("Zone").setAttribute("name", zoneName.toUtf8());
}
