/*
 * Describes a page by what the show knows about it: its scenes are found by searching the show,
 * and its zone is turned into a slot number. These go with the name into a numbered ".sdp2" file,
 * while the XML node takes only the name and the zone. Slots are looked up at each call, so moving
 * a zone in the show needs no update here.
 */
#include "StandAlone/sampled/VAK_SsaPage.h"

#include "StandAlone/sampled/SampledRecord.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/sampled/XmlElement.h"
#include "runtime/VAK_Error.h"

int VAK_SsaPage::setZone(const VAK_SsaZone* zone)
{
    pageZone = zone;
    return show.zoneIndex(zone);
}

int VAK_SsaPage::zoneIndex() const
{
    if (!pageZone) return 0;
    const int slot = show.zoneIndex(pageZone);
    // A zone that the show no longer holds has slot -1, which is logged, recorded as an error and
    // answered with 0, the same as no zone.
    return show.checkSlot("Zone", slot, UINT16_MAX) ? slot : 0;
}

bool VAK_SsaPage::sceneRange(unsigned& first, unsigned& count) const
{
    unsigned found = 0;
    // The map is ordered by scene number, so the first match is the lowest.
    for (const auto& [number, scene] : show.scenes())
        if (scene->page() == this && found++ == 0) first = number;
    if (found > 0) count = found;
    return true;
}

std::uint8_t VAK_SsaPage::areaByte() const
{
    constexpr std::uint8_t kOff = 0x80;
    // With the mode set, the value keeps its low seven bits and the top bit means off: 200 gives
    // 72 when on and 200 when off. Without it the byte is 255 or 128.
    if (area.mode) return (area.on ? 0 : kOff) | (area.value & ~kOff);
    return area.on ? kDefaultAreaByte : kOff;
}

bool VAK_SsaPage::exportParametersToByteArray(VAK_ByteArray& record) const
{
    unsigned first = 0;
    unsigned count = 0;
    sceneRange(first, count);
    const int zoneSlot = show.zoneIndex(pageZone);
    if (first > UINT16_MAX) {
        createError(VAK_OutOfBounds);
        return false;
    }
    // The slot comes straight from the show, not from zoneIndex(), so a page without a zone has -1
    // here and the export fails.
    if (!show.checkSlot("Zone", zoneSlot, UINT8_MAX)) return false;

    const std::string name = pageName.toLatin1();
    record.clear();
    SampledRecord::appendHeader(record, 10);
    SampledRecord::appendWord(record, first);
    SampledRecord::appendWord(record, count);
    SampledRecord::appendWord(record, zoneSlot);
    SampledRecord::appendWord(record, name.size() + 1);
    SampledRecord::appendName(record, name);
    return true;
}

bool VAK_SsaPage::exportFiles(VAK_Writer& writer, unsigned slot, std::uint32_t& counter, std::uint32_t total) const
{
    writer.beginStep(counter, total, L"Writing Page " + pageName);
    VAK_ByteArray record;
    return exportParametersToByteArray(record) && writer.writeFile("page_" + std::to_string(slot) + ".sdp2", record);
}

void VAK_SsaPage::writeXmlNode(XmlElement parent) const
{
    parent.addChild("Page").setAttribute("name", pageName.toUtf8()).setAttribute("affectedZone", zoneIndex());
}
