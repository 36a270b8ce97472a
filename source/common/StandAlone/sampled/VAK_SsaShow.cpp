/*
 * Holds the scenes, pages and zones of a sampled show and keeps the links between them. A show
 * made from a computed one first binds the scenes, then groups them into pages and gives the pages
 * a zone. For an export it adds up the steps, has the file set written, then the extra files of
 * the specification, and reports completion only if all went well. The range checks at the end
 * serve the code that writes the records.
 */
#include "StandAlone/sampled/VAK_SsaShow.h"

#include "StandAlone/computed/VAK_CsaShow.h"
#include "StandAlone/sampled/SampledFileSet.h"
#include "StandAlone/sampled/VAK_SsaSceneCsaSceneBind.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "StandAlone/transfer/VAK_SsaSpecification.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

VAK_SsaShow::VAK_SsaShow(int frequency, unsigned channelCount, int firstChannelOffset)
    : VAK_Show("VAK_SsaShow", channelCount, firstChannelOffset), hertz(frequency)
{
}

VAK_SsaShow::VAK_SsaShow(const VAK_CsaShow& computed, const VAK_SceneIndex& index, int frequency)
    : VAK_Show("VAK_SsaShow", computed), hertz(frequency)
{
    // The scenes keep their numbers and have no page until buildPagesAndZones() runs, which needs
    // them all in the map.
    for (const auto& [number, scene] : computed.scenes())
        addScene(number, *scene, nullptr);
    buildPagesAndZones(index);
}

VAK_AbstractSsaScene& VAK_SsaShow::addScene(unsigned number, VAK_CsaScene& computed, const VAK_SsaPage* page)
{
    // A scene that already has this number is destroyed here, whereas setScene() hands it back.
    auto& scene = numberedScenes[number] = std::make_unique<VAK_SsaSceneCsaSceneBind>(*this, computed);
    scene->setPage(page);
    return *scene;
}

std::unique_ptr<VAK_AbstractSsaScene> VAK_SsaShow::setScene(unsigned number,
                                                            std::unique_ptr<VAK_AbstractSsaScene> scene)
{
    // A null scene removes the entry, because the map must hold no null. For a new number the
    // exchange returns null.
    return scene ? std::exchange(numberedScenes[number], std::move(scene)) : removeScene(number);
}

std::unique_ptr<VAK_SsaPage> VAK_SsaShow::setPage(unsigned slot, std::unique_ptr<VAK_SsaPage> page)
{
    // A null page empties its slot and leaves the others in place, while removePage() moves the
    // later ones down.
    return replaceSlot(pages, slot, std::move(page));
}

std::unique_ptr<VAK_SsaZone> VAK_SsaShow::setZone(unsigned slot, std::unique_ptr<VAK_SsaZone> zone)
{
    return replaceSlot(zones, slot, std::move(zone));
}

void VAK_SsaShow::buildPagesAndZones(const VAK_SceneIndex& index)
{
    for (const auto& [number, scene] : numberedScenes) {
        // No page has a scene 0, or one that the files can't name. Left without a page, it fails the interface's check.
        if (number == 0 || number > UINT16_MAX) continue;
        const unsigned slot = index.pageOf(int(number));
        // Scenes with the same slot share one page. If the first slot given is 3, the list grows
        // to four slots and 0 to 2 stay empty, so loops over the pages must test for null.
        if (!page(slot)) setPage(slot, std::make_unique<VAK_SsaPage>(*this));
        scene->setPage(page(slot));
    }
    // Existing zones are kept. A new one is made only for an empty list, so slot 0 may still be
    // empty, and the pages then get no zone.
    if (zones.empty()) addZone(std::make_unique<VAK_SsaZone>(*this, true));
    for (const auto& page : pages)
        if (page) page->setZone(zone(0));
}

void VAK_SsaShow::assignZonesToPages()
{
    // With three pages and two zones, the page in slot 2 keeps the zone it had.
    for (unsigned slot = 0; slot < pageCount(); ++slot)
        if (page(slot) && zone(slot)) page(slot)->setZone(zone(slot));
}

void VAK_SsaShow::clear()
{
    resetChannelSettings();
    // Scenes point to pages and pages to zones, so the parts that refer go before those they refer
    // to.
    numberedScenes.clear();
    pages.clear();
    zones.clear();
}

void VAK_SsaShow::setChannelCount(unsigned count)
{
    VAK_Show::setChannelCount(count);
    for (const auto& zone : zones)
        if (zone) zone->setChannelCount(count);
    // Only bound scenes have computed steps to resize; other kinds of scene are left alone.
    for (const auto& [number, scene] : numberedScenes)
        if (auto* bound = dynamic_cast<VAK_SsaSceneCsaSceneBind*>(scene.get())) bound->setChannelCount(count);
}

std::uint32_t VAK_SsaShow::exportStepCount(VAK_SsaSpecification* specification) const
{
    // The total has to include the extra files, or the progress would run past it.
    return SampledFileSet::stepCount(*this) + (specification ? specification->getExtraStepCount(*this) : 0);
}

bool VAK_SsaShow::exportFiles(VAK_Writer& writer, VAK_SsaSpecification& specification, std::uint32_t& counter,
                              std::uint32_t total)
{
    // The extra files are written only after the file set has succeeded, and both advance the same
    // counter.
    if (!SampledFileSet(*this, writer, specification.getFileSetVersion(), counter, total).exportShowFiles() ||
        !specification.exportExtraFiles(*this, writer, counter, total))
        return false;
    writer.setProgress(total, total, "Done");
    return true;
}

bool VAK_SsaShow::exportFiles(VAK_Writer& writer, VAK_SsaSpecification& specification)
{
    std::uint32_t counter = 0;
    return exportFiles(writer, specification, counter, exportStepCount(&specification));
}

bool VAK_SsaShow::exportFiles(VAK_Writer& writer, int fileSetVersion)
{
    std::uint32_t counter = 0;
    // Without a specification there are no extra files, so no steps are added for them.
    const std::uint32_t total = exportStepCount(nullptr);
    if (!SampledFileSet(*this, writer, fileSetVersion, counter, total).exportShowFiles()) return false;
    writer.setProgress(total, total, "Done");
    return true;
}

bool VAK_SsaShow::checkFileSetVersion(int version) const
{
    if (version >= 0 && version <= SampledFileSet::kNewestVersion) return true;
    logError(" unkown format " + std::to_string(version));
    createError(VAK_InvalidArgument);
    return false;
}

bool VAK_SsaShow::checkSlot(const char* kind, int slot, int highest) const
{
    // The lower bound catches the -1 of a failed slot search. It is logged as unsigned, so -1
    // appears as 4294967295.
    if (slot >= 0 && slot <= highest) return true;
    logError(formatString("index of %s is%uthat is outside allowed range", kind, unsigned(slot)));
    createError(VAK_OutOfBounds);
    return false;
}
