/*
 * Builds the bytes of the show parameter file in one of two ways. For versions 0 and 1 a table
 * gives the places: the header is filled by offset, the blocks are appended in order, and resizing
 * pads up to the next fixed place. For versions 2 and 3 everything is appended one after the other
 * behind a header that holds the counts. Both share the helpers for ports, option bytes and page
 * zones, and a false result leaves an image that must not be used.
 */
#include "StandAlone/sampled/ShowParameterImage.h"

#include "StandAlone/sampled/SampledRecord.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "runtime/VAK_Error.h"

#include <algorithm>
#include <iterator>

namespace {

// The two fixed layouts. From `triggerLengthAt` on they differ in their padding only.
struct FixedLayout
{
    // Shares the first byte with the frequency code: 30 Hz in version 1 gives 0x10 | 0x03 = 0x13.
    std::uint8_t formatBits;
    std::size_t zoneCountAt;
    std::size_t triggerCountAt;
    // Also the size of the part that is filled by offset, as the length word is appended right
    // behind it.
    std::size_t triggerLengthAt;
    VAK_TimeTrigger::SceneNumberMode triggerMode;
    std::size_t pagesAt;
    std::size_t pageSlots;
};
constexpr FixedLayout kFixedLayouts[] = {
    {0x01, 3, 10, 12, VAK_TimeTrigger::OneByteSceneNumber, 2876, 6},
    {0x03, 6, 13, 14, VAK_TimeTrigger::TwoByteSceneNumber, 3390, 26},
};
constexpr std::size_t kTriggerArea = 560;
constexpr unsigned kOptionBytes = 1024;

struct FrequencyCode
{
    int hertz;
    std::uint8_t code;
};
constexpr FrequencyCode kFrequencyCodes[] = {{25, 0x00}, {30, 0x10}, {35, 0x20}, {40, 0x40}};

// The reason completes the sentence "There is more than". The result is false, so callers can
// return the call itself.
bool refuse(const VAK_SsaShow& show, VAK_ErrorCode error, const std::string& reason)
{
    show.logError("[VAK_SsaShow::exportToByteArray] There is more than " + reason);
    createError(error);
    return false;
}

void appendPortTable(const VAK_SsaShow& show, VAK_ByteArray& image)
{
    for (const std::uint16_t scene : show.portSceneTable())
        SampledRecord::appendWord(image, scene);
}

// The count is the caller's choice because the fixed layouts have room for 1024 channels, while
// version 2 writes all of them.
void appendOptionBytes(const VAK_SsaShow& show, unsigned count, VAK_ByteArray& image)
{
    for (unsigned channel = 0; channel < count; ++channel)
        image.push_back(show.channelSetting(channel).toOptionByte());
}

bool appendPageZones(const VAK_SsaShow& show, VAK_ByteArray& image)
{
    for (unsigned slot = 0; slot < show.pageCount(); ++slot) {
        // A slot without a page still needs its byte, as readers find a page's zone by position;
        // it gets 0.
        const int zone = show.page(slot) ? show.zoneIndex(show.page(slot)->zone()) : 0;
        if (!show.checkSlot("Zone", zone, UINT8_MAX)) return false;
        image.push_back(zone);
    }
    return true;
}

// Expects the image to end exactly at triggerLengthAt. The count goes back into the header, where
// it has a single byte, hence the limit of 255.
bool appendTriggerArea(const VAK_SsaShow& show, const FixedLayout& layout, VAK_ByteArray& image)
{
    const std::vector<VAK_TimeTrigger*> triggers = show.collectTimeTriggers();
    if (triggers.size() > UINT8_MAX) return refuse(show, VAK_TooManyTimeTriggers, "255 time trigger!!");
    const std::size_t length = show.timeTriggerBytes(triggers, layout.triggerMode);
    if (length > kTriggerArea) return refuse(show, VAK_TooManyTimeTriggers, "560 bytes of time triggers");

    image[layout.triggerCountAt] = triggers.size();
    // The word holds the length less one. With 20 bytes of triggers it is 19, and 540 bytes of
    // padding follow, so that the port table begins at the same place for every show: 12 + 2 + 560
    // = 574 in version 0 and 576 in version 1.
    SampledRecord::appendWord(image, length - 1);
    for (const VAK_TimeTrigger* trigger : triggers)
        if (!trigger->exportToByteArray(image, layout.triggerMode)) return false;
    image.resize(image.size() + kTriggerArea - length);
    return true;
}

bool exportFixed(const VAK_SsaShow& show, int version, VAK_ByteArray& image)
{
    // The version is the index into the table, so only versions 0 and 1 may come here.
    const FixedLayout& layout = kFixedLayouts[version];
    const auto frequency = std::find_if(std::begin(kFrequencyCodes), std::end(kFrequencyCodes),
                                        [&](const FrequencyCode& code) { return code.hertz == show.frequency(); });
    if (frequency == std::end(kFrequencyCodes)) {
        createError(VAK_ShowFrequencyNotSupported);
        return false;
    }
    // The counts are checked before anything is written, since each zone count has one byte and
    // the page slots are fixed.
    if (show.zoneCount() > UINT8_MAX) return refuse(show, VAK_TooManyZones, "255 Zone!");
    if (show.pageCount() > layout.pageSlots)
        return refuse(show, VAK_TooManyPages, std::to_string(layout.pageSlots) + " pages");

    image.resize(layout.triggerLengthAt);
    image[0] = frequency->code | layout.formatBits;
    // Version 0 stores the number of channel pairs less one, which lets 512 channels fit into a
    // byte as 255. An odd count is rounded up: 13 channels give 7 - 1 = 6.
    if (version == 0)
        image[2] = (show.channelCount() + 1) / 2 - 1;
    else
        setWord(image, 4, show.channelCount(), LowByteFirst);
    image[layout.zoneCountAt] = show.zoneCount();
    image[layout.zoneCountAt + 1] = 1;

    if (!appendTriggerArea(show, layout, image)) return false;
    appendPortTable(show, image);
    appendOptionBytes(show, std::min(show.channelCount(), kOptionBytes), image);
    // Pads the options of shows with fewer than 1024 channels. With the resize below, the image
    // has 2876 + 6 = 2882 bytes in version 0 and 3390 + 26 = 3416 in version 1, whatever the show
    // holds.
    image.resize(layout.pagesAt);
    if (!appendPageZones(show, image)) return false;
    image.resize(layout.pagesAt + layout.pageSlots);
    return true;
}

// The pair count comes first because it is the last word of the version 3 header; the pairs
// themselves follow the channels. Two channels with one pair take 2 + 2 * 8 + 4 = 22 bytes.
void appendChannelRecords(const VAK_SsaShow& show, VAK_ByteArray& image)
{
    SampledRecord::appendWord(image, show.fineChannels().size());
    for (unsigned channel = 0; channel < show.channelCount(); ++channel)
        appendLowByteFirst(image, 8, show.channelSetting(channel).toRecord());
    for (const auto& [coarse, fine] : show.fineChannels()) {
        SampledRecord::appendWord(image, coarse);
        SampledRecord::appendWord(image, fine);
    }
}

bool exportGrowing(const VAK_SsaShow& show, int version, VAK_ByteArray& image)
{
    // Counts the bytes behind the size word: 16 up to the number of ports, and in version 3 two
    // more for the pair count that appendChannelRecords writes. The port table offset below counts
    // from the same point: in version 2 with 12 channels and 3 pages it is 12 + 3 + 16 = 31, which
    // is byte 33 of the file.
    const std::uint16_t headerSize = version == 2 ? 16 : 18;
    SampledRecord::appendHeader(image, headerSize, version - 1);
    image.push_back(show.frequency());
    image.push_back(0);
    SampledRecord::appendWord(image, show.channelCount());
    SampledRecord::appendWord(image, show.zoneCount());
    SampledRecord::appendWord(image, show.pageCount());
    // Where version 2 has its port table. Version 3 keeps the rule, although its channels take more room.
    appendLowByteFirst(image, 4, show.channelCount() + show.pageCount() + headerSize);
    SampledRecord::appendWord(image, std::tuple_size_v<VAK_Show::PortTable>);

    if (version == 2)
        appendOptionBytes(show, show.channelCount(), image);
    else
        appendChannelRecords(show, image);
    if (!appendPageZones(show, image)) return false;
    appendPortTable(show, image);
    return true;
}

} // namespace

const char* ShowParameterImage::fileName(int fileSetVersion)
{
    return fileSetVersion < 2 ? "Show.sdp" : "Show.sdp2";
}

bool ShowParameterImage::exportToByteArray(const VAK_SsaShow& show, int fileSetVersion, VAK_ByteArray& image)
{
    // Cleared before the version check, so a refused version leaves an empty image and not the old
    // one.
    image.clear();
    if (!show.checkFileSetVersion(fileSetVersion)) return false;
    return fileSetVersion < 2 ? exportFixed(show, fileSetVersion, image) : exportGrowing(show, fileSetVersion, image);
}
