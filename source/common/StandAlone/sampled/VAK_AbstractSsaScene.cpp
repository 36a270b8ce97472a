/*
 * Exports one sampled scene as a values file, a parameter file and, from version 2 on, an optional
 * picture. The frames are streamed from the scene, and the block count of that same stream then
 * goes into the parameters, so the values come first. Versions 0 and 1 use a record of fixed
 * places, later ones a header followed by the name. Each path through writeFiles that succeeds
 * accounts for three progress steps.
 */
#include "StandAlone/sampled/VAK_AbstractSsaScene.h"

#include "StandAlone/sampled/SampledRecord.h"
#include "StandAlone/sampled/VAK_BufferStreamAbstractSsaScene.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/sampled/XmlElement.h"
#include "runtime/VAK_Error.h"

#include <istream>

VAK_AbstractSsaScene::VAK_AbstractSsaScene(std::string className, const VAK_SsaShow& show)
    : VAK_Scene(std::move(className), show)
{
}

const VAK_SsaShow& VAK_AbstractSsaScene::sampledShow() const
{
    // Needs no check at run time, as the constructor accepts nothing but a VAK_SsaShow.
    return static_cast<const VAK_SsaShow&>(show());
}

int VAK_AbstractSsaScene::pageIndex() const
{
    // A scene without a page and one whose slot doesn't fit into a word both give 0, which is also
    // the index of the first slot.
    if (!scenePage) return 0;
    const int slot = sampledShow().pageIndex(scenePage);
    return sampledShow().checkSlot("Page", slot, UINT16_MAX) ? slot : 0;
}

bool VAK_AbstractSsaScene::exportFiles(VAK_Writer& writer, unsigned number, int fileSetVersion, std::uint32_t& counter,
                                       std::uint32_t total, bool runLength)
{
    beginExport();
    bool written = false;
    try {
        // A scene without steps counts as exported, although it gets no files.
        written = !hasSteps() ||
                  writeFiles(writer, "Scene_" + std::to_string(number), fileSetVersion, counter, total, runLength);
    } catch (const std::bad_alloc&) {
        // Turned into an error code here so that endExport still runs after beginExport; `written`
        // is still false at that point.
        createError(VAK_OutOfMemory);
    }
    endExport();
    return written;
}

bool VAK_AbstractSsaScene::writeFiles(VAK_Writer& writer, const std::string& baseName, int fileSetVersion,
                                      std::uint32_t& counter, std::uint32_t total, bool runLength) const
{
    writer.beginStep(counter, total, L"Writing values of scene " + name());
    // Has to outlive the stream that reads from it, and is asked for its block count afterwards.
    VAK_BufferStreamAbstractSsaScene frames(*this, runLength);
    std::istream stream(&frames);
    if (!writer.writeFile(baseName + ".sdv", stream, 0)) return false;

    writer.beginStep(counter, total, L"Writing parameter of scene " + name());
    if (!sampledShow().checkFileSetVersion(fileSetVersion)) return false;
    if (fileSetVersion < 2) {
        ++counter; // these versions have no pictures
        return writer.writeFile(baseName + ".sdp", fixedParameters(fileSetVersion, frames.blockCount()));
    }
    VAK_ByteArray record;
    if (!exportParametersToByteArray(record, frames.blockCount()) || !writer.writeFile(baseName + ".sdp2", record))
        return false;

    std::istream* picture = userData();
    if (!picture) {
        ++counter;
        return true;
    }
    writer.beginStep(counter, total, L"Writing picture of scene " + name());
    return writer.writeFromStart(baseName + ".bmp", *picture, 0);
}

void VAK_AbstractSsaScene::appendPlayback(VAK_ByteArray& record, std::uint32_t blockCount) const
{
    appendLowByteFirst(record, 4, blockCount);
    record.push_back(loopCount());
    // The flags keep their own bit positions, and bit 2 stays 0: flag0 with flag3 gives 1 + 8 = 9.
    record.push_back(flag0() | flag1() << 1 | flag3() << 3);
    // Scenes are counted from 0 here, so next scene 5 is stored as 4. A stored 0 means the first
    // scene only if bit 0 of the flags is set.
    SampledRecord::appendWord(record, flag0() ? nextScene() - 1 : 0);
    SampledRecord::appendWord(record, sampledShow().framesIn(entryFadeTime()));
}

VAK_ByteArray VAK_AbstractSsaScene::fixedParameters(int fileSetVersion, std::uint32_t blockCount) const
{
    constexpr std::size_t kNameLength = 15;
    const VAK_SsaZone* zone = scenePage ? scenePage->zone() : nullptr;
    VAK_ByteArray record(fileSetVersion == 0 ? 512 : 1024);
    // One byte for each channel, 1 if the scene's zone contains it. Without a page or a zone,
    // every channel of the scene gets 1. Channels beyond the record's 512 or 1024 are left out,
    // and the playback values begin right behind that block.
    for (unsigned channel = 0; channel < record.size() && channel < channelCount(); ++channel)
        record[channel] = !zone || zone->isChannelInZone(channel);
    appendPlayback(record, blockCount);
    if (fileSetVersion == 1) appendLowByteFirst(record, 4, 0);
    appendText(record, kNameLength, name().toStdString());
    appendLowByteFirst(record, 3, 0); // the name's closing zero and an unused word
    return record;
}

bool VAK_AbstractSsaScene::exportParametersToByteArray(VAK_ByteArray& record, std::uint32_t blockCount) const
{
    const std::string text = name().toLatin1();
    record.clear();
    // The 18 bytes are the layout word, 10 bytes of playback values and the three words for
    // channels, name length and page. The name itself lies behind the header.
    SampledRecord::appendHeader(record, 18);
    appendPlayback(record, blockCount);
    SampledRecord::appendWord(record, channelCount());
    // Counts the closing zero that appendName adds: "Intro" gives 6.
    SampledRecord::appendWord(record, text.size() + 1);
    SampledRecord::appendWord(record, pageIndex());
    SampledRecord::appendName(record, text);
    return true;
}

// The show map lists scenes without steps too, so a node doesn't prove that the scene has files.
void VAK_AbstractSsaScene::writeXmlNode(XmlElement parent) const
{
    parent.addChild("Scene")
        .setAttribute("name", name().toUtf8())
        .setAttribute("affectedPage", pageIndex())
        .setAttribute("hasPicture", userData() ? "yes" : "no");
}
