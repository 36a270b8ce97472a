/*
 * Writes a sampled show through a writer as a series of files whose selection depends on the
 * file-set version. exportShowFiles runs the file writers in a fixed order and stops at the first
 * that returns false. They share one progress counter with the scenes, pages and zones, which
 * receive it by reference and write their own files. A file that the version or the show doesn't
 * need is passed over as a success, so the chain goes on.
 */
#include "StandAlone/sampled/SampledFileSet.h"

#include "StandAlone/sampled/SampledRecord.h"
#include "StandAlone/sampled/ShowParameterImage.h"
#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/sampled/XmlElement.h"
#include "runtime/VAK_Error.h"

#include <ctime>
#include <sstream>

namespace {

// Colours, time triggers, areas, map, time stamp, synchronisation, parameters.
constexpr std::uint32_t kSingleFiles = 7;
// The only frequency that version 0 accepts.
constexpr int kFrequencyOfVersion0 = 25;
constexpr unsigned kAreasOfVersion1 = 25;
constexpr std::size_t kColorNameSize = 32;

XmlElement addList(XmlElement root, const char* name, std::size_t count)
{
    return root.addChild(name).setAttribute("count", count);
}

XmlElement addItem(XmlElement list, unsigned index)
{
    return list.addChild("item").setAttribute("index", index);
}

} // namespace

// Page and zone slots count even when they are empty, in step with the skipStep calls of their
// loops. A show with 2 page slots, 1 zone slot and neither entries nor scenes has 2 + 1 + 7 = 10
// steps. A new single file needs a higher kSingleFiles.
std::uint32_t SampledFileSet::stepCount(const VAK_SsaShow& show)
{
    return show.entryCount() + VAK_AbstractSsaScene::kExportSteps * show.sceneCount() + show.pageCount() +
           show.zoneCount() + kSingleFiles;
}

SampledFileSet::SampledFileSet(VAK_SsaShow& show, VAK_Writer& writer, int version, std::uint32_t& counter,
                               std::uint32_t total)
    : show(show), writer(writer), version(version), counter(counter), total(total)
{
}

void SampledFileSet::beginStep(const VAK_WString& text)
{
    writer.beginStep(counter, total, text);
}

// Returns true so that a caller can return it directly for a file that is left out on purpose.
bool SampledFileSet::skipStep()
{
    ++counter;
    return true;
}

bool SampledFileSet::exportShowFiles()
{
    // Taken once, so that the map and the time stamp file carry the same time.
    const std::int64_t time = std::time(nullptr);
    if (version == 0) {
        if (show.frequency() != kFrequencyOfVersion0) {
            createError(VAK_ShowFrequencyNotSupported);
            return false;
        }
        // Changes the show itself, and the change outlasts the export: 13 channels become 14. It
        // comes before the first file, so that all of them see the same count, and after the
        // frequency check, so that a show refused there stays unchanged.
        if (show.channelCount() % 2 != 0) show.setChannelCount(show.channelCount() + 1);
    }
    return writeEntryFiles() && writeSceneFiles() && writeColorFile() && writePageFiles() && writeZoneFiles() &&
           writeTimeTriggerFile() && writeAreaFile() && writeShowMap(time) && writeTimestampFile(time) &&
           writeSyncFile() && writeShowParameters();
}

bool SampledFileSet::writeEntryFiles()
{
    for (const auto& [name, entry] : show.entries()) {
        beginStep("Writing " + name);
        // An entry brings its content as a stream with a size or as bytes. One with neither writes
        // nothing, but its step has begun.
        if (entry.data && !writer.writeFromStart(name, *entry.data, entry.size)) return false;
        if (entry.bytes && !writer.writeFile(name, *entry.bytes)) return false;
    }
    return true;
}

bool SampledFileSet::writeSceneFiles()
{
    for (const auto& [number, scene] : show.scenes())
        if (!scene->exportFiles(writer, number, version, counter, total, show.runLength())) return false;
    return true;
}

bool SampledFileSet::writeColorFile()
{
    if (version < 3) return skipStep();
    beginStep("Writing Color.sdp2");
    if (!show.buildColorTable()) return false;
    // The count has to fit into a word, and 65535 itself is refused too, so 65534 colours are the
    // most.
    if (show.colorTable().size() >= UINT16_MAX) {
        createError(VAK_InternalError);
        return false;
    }
    VAK_ByteArray file;
    // The 4 header bytes are the layout word and the count word. The size word in front of them
    // doesn't count itself.
    SampledRecord::appendHeader(file, 4);
    SampledRecord::appendWord(file, show.colorTable().size());
    for (const VAK_Show::Color& color : show.colorTable()) {
        appendLowByteFirst(file, 4, color.colorMin);
        appendLowByteFirst(file, 4, color.colorMax);
        appendText(file, kColorNameSize, color.name.toLatin1());
    }
    return writer.writeFile("color.sdp2", file);
}

bool SampledFileSet::writePageFiles()
{
    for (unsigned slot = 0; slot < show.pageCount(); ++slot) {
        // A version without record files is treated like an empty slot, so each slot passes
        // through either exportFiles or skipStep.
        const VAK_SsaPage* page = hasRecordFiles() ? show.page(slot) : nullptr;
        if (!(page ? page->exportFiles(writer, slot, counter, total) : skipStep())) return false;
    }
    return true;
}

bool SampledFileSet::writeZoneFiles()
{
    for (unsigned slot = 0; slot < show.zoneCount(); ++slot) {
        const VAK_SsaZone* zone = hasRecordFiles() ? show.zone(slot) : nullptr;
        if (!(zone ? zone->exportFiles(writer, slot, counter, total) : skipStep())) return false;
    }
    return true;
}

bool SampledFileSet::exportTimeTriggers(VAK_ByteArray& file) const
{
    const std::vector<VAK_TimeTrigger*> triggers = show.collectTimeTriggers();
    // Leaves the file empty, without even a header, which tells writeTimeTriggerFile to write
    // none.
    if (triggers.empty()) return true;
    if (triggers.size() > UINT16_MAX) {
        show.logError("[VAK_SsaShow::exportToByteArray] There is more than 65535 time trigger!!");
        createError(VAK_TooManyTimeTriggers);
        return false;
    }
    SampledRecord::appendHeader(file, 4);
    SampledRecord::appendWord(file, triggers.size());
    for (const VAK_TimeTrigger* trigger : triggers)
        if (!trigger->exportToByteArray(file, VAK_TimeTrigger::TwoByteSceneNumber)) return false;
    return true;
}

bool SampledFileSet::writeTimeTriggerFile()
{
    // Versions 0 and 1 carry their triggers in the show parameters instead.
    if (!hasRecordFiles()) return skipStep();
    beginStep("Writing Time Triger ");
    VAK_ByteArray file;
    return exportTimeTriggers(file) && (file.empty() || writer.writeFile("time.sdp2", file));
}

bool SampledFileSet::writeAreaFile()
{
    beginStep("Writing Area.ini");
    if (!show.checkFileSetVersion(version)) return false;
    // One byte for each page slot: none in version 0, which therefore gets no file, a fixed 25 in
    // version 1, and as many as the show has slots in later ones. With 3 pages in version 1, the
    // other 22 bytes hold the default.
    VAK_ByteArray file(version == 0 ? 0 : version == 1 ? kAreasOfVersion1 : show.pageCount());
    for (unsigned slot = 0; slot < file.size(); ++slot)
        file[slot] = show.page(slot) ? show.page(slot)->areaByte() : VAK_SsaPage::kDefaultAreaByte;
    return file.empty() || writer.writeFile("area.ini", file);
}

bool SampledFileSet::writeShowMap(std::int64_t time)
{
    beginStep("Writing show_map.xml");
    const XmlDocument map("root");
    map.root().addChild("timestamp", std::to_string(time));
    // The index of a scene is its number in the show, while pages and zones are listed by slot.
    const XmlElement scenes = addList(map.root(), "Scenes", show.sceneCount());
    for (const auto& [number, scene] : show.scenes())
        scene->writeXmlNode(addItem(scenes, number));
    // The count covers empty slots, which get no item. With 4 slots of which slot 1 is empty, the
    // count is 4 and the items have the indexes 0, 2 and 3; a reader must go by the index and not
    // by the position.
    const XmlElement pages = addList(map.root(), "Pages", show.pageCount());
    for (unsigned slot = 0; slot < show.pageCount(); ++slot)
        if (const VAK_SsaPage* page = show.page(slot)) page->writeXmlNode(addItem(pages, slot));
    const XmlElement zones = addList(map.root(), "Zones", show.zoneCount());
    for (unsigned slot = 0; slot < show.zoneCount(); ++slot)
        if (const VAK_SsaZone* zone = show.zone(slot)) zone->writeXmlNode(addItem(zones, slot));

    std::istringstream text(map.toUtf8());
    return writer.writeFile("show_map.xml", text, 0);
}

bool SampledFileSet::writeTimestampFile(std::int64_t time)
{
    beginStep("Writing TimeStamp");
    VAK_ByteArray file;
    appendLowByteFirst(file, 8, time);
    return writer.writeFile("timestamp.sdp2", file);
}

bool SampledFileSet::writeSyncFile()
{
    // Both modes give the same file with a single byte 1, so it doesn't tell which of them is set.
    // Any other mode gives no file.
    if (show.syncMode() != 1 && show.syncMode() != 2) return skipStep();
    beginStep("Writing Sync.ini");
    return writer.writeFile("Sync.ini", VAK_ByteArray{1});
}

bool SampledFileSet::writeShowParameters()
{
    beginStep("Writing Show parameters");
    VAK_ByteArray image;
    // The image is complete before the writer is called, so a show that doesn't fit the version
    // leaves no partial parameter file.
    return ShowParameterImage::exportToByteArray(show, version, image) &&
           writer.writeFile(ShowParameterImage::fileName(version), image);
}
