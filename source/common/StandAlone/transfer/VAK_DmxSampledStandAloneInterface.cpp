/*
 * Checks a sampled show before it is written, and turns away image transfers and the reading back
 * of a computed show. The check compares the counts with the model's limits, then walks the scenes
 * and last the pages, and stops at the first failure. A broken limit has an error code of its own,
 * while a show that is put together wrongly is logged and gives VAK_UsageError. The writing is
 * left to writeSampledShow in a subclass.
 */
#include "StandAlone/transfer/VAK_DmxSampledStandAloneInterface.h"

#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/show/VAK_SceneIndex.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

namespace {

std::string checkText(const std::string& text)
{
    return "[VAK_DmxSampledStandAloneInterface::checkShow] " + text;
}

} // namespace

std::string VAK_DmxSampledStandAloneInterface::getInterfaceName() const
{
    return "DMX512 Sampled Stand-Alone";
}

bool VAK_DmxSampledStandAloneInterface::refuseUse(const std::string& message) const
{
    logError(message);
    return refuse(VAK_UsageError);
}

bool VAK_DmxSampledStandAloneInterface::checkShow(const VAK_SsaShow& show)
{
    if (!getSupportedFrequencies().count(show.frequency())) return refuse(VAK_ShowFrequencyNotSupported);
    if (show.sceneCount() == 0) return refuse(VAK_ShowEmpty);
    if (show.sceneCount() > getMaxScenes()) return refuse(VAK_TooManyScenes);
    if (show.zoneCount() > getMaxZones()) return refuse(VAK_TooManyZones);
    if (show.pageCount() > getMaxPages()) return refuse(VAK_TooManyPages);
    if (show.collectTimeTriggers().size() > getMaxTimeTriggers()) return refuse(VAK_TooManyTimeTriggers);
    // Once the scenes have passed, a null page that checkPages meets is one on which no scene
    // lies.
    return checkScenes(show) && checkPages(show);
}

bool VAK_DmxSampledStandAloneInterface::checkScenes(const VAK_SsaShow& show) const
{
    const std::unique_ptr<VAK_SceneIndex> index = createSceneIndex();
    for (const auto& [number, scene] : show.scenes()) {
        if (!scene->page()) return refuseUse(checkText(formatString("scene %u has no page", number)));
        const unsigned slot = index->pageOf(int(number));
        // Compares pointers: the scene must lie on the very page object that the show holds in
        // this slot, not on an equal copy.
        if (show.page(slot) != scene->page())
            return refuseUse(
                checkText(formatString("Page of Scene %u is not stored in Show at PageIndex:%u", number, slot)));
    }
    return true;
}

bool VAK_DmxSampledStandAloneInterface::checkPages(const VAK_SsaShow& show) const
{
    for (unsigned slot = 0; slot < show.pageCount(); ++slot) {
        const VAK_SsaPage* page = show.page(slot);
        if (!page) {
            // An empty slot has no zone to look at, so the tests below are skipped.
            if (isEmptyPageOrSceneAllowed()) continue;
            return refuseUse(checkText(
                formatString("Page %u is null, and VAK_SsaSpecification::isEmptyPageOrSceneAllowed is false", slot)));
        }
        if (!page->zone()) return refuseUse(checkText(formatString("Zone of page %u is null", slot)));
        // A negative index means that the show doesn't list the zone, so a page can't borrow a
        // zone from another show.
        if (show.zoneIndex(page->zone()) < 0)
            return refuseUse(checkText(formatString("Zone of page %u is  not stored in Show", slot)));
    }
    return true;
}

// The two overloads below differ just in the type of the source, which selects the matching
// setEntry. An entry that is set here is removed after a failed write too, since it was made from
// a pointer to the caller's data.
template <class Source>
bool VAK_DmxSampledStandAloneInterface::writeWithEntry(VAK_SsaShow& show, const std::string& entryName, Source* source,
                                                       const std::string& showName, bool keepConfiguration)
{
    // The show's own entry is still there afterwards and the source goes unused, whereas
    // writeShowWithEntry for a computed show sets the entry regardless and removes it.
    if (show.hasEntry(entryName)) return writeSampledShow(show, showName, keepConfiguration);
    show.setEntry(entryName, source);
    const bool written = writeSampledShow(show, showName, keepConfiguration);
    show.removeEntry(entryName);
    return written;
}

bool VAK_DmxSampledStandAloneInterface::writeShowWithEntry(VAK_SsaShow& show, const std::string& entryName,
                                                           const VAK_ByteArray& bytes, const std::string& showName,
                                                           bool keepConfiguration)
{
    return writeWithEntry(show, entryName, &bytes, showName, keepConfiguration);
}

bool VAK_DmxSampledStandAloneInterface::writeShowWithEntry(VAK_SsaShow& show, const std::string& entryName,
                                                           std::istream& data, const std::string& showName,
                                                           bool keepConfiguration)
{
    return writeWithEntry(show, entryName, &data, showName, keepConfiguration);
}

bool VAK_DmxSampledStandAloneInterface::checkShow(const VAK_CsaShow&)
{
    logError(checkText("should be never call form sampled interface"));
    return false;
}

bool VAK_DmxSampledStandAloneInterface::writeShow(const VAK_ByteArray&)
{
    return refuseUse("[VAK_SSAForFileManagerDevices::writeShow]This fonction is deprecated so not implemented by "
                     "VAK_SSAForFileManagerDevices");
}

// Goes through the image overload just to be refused there; the show isn't touched.
bool VAK_DmxSampledStandAloneInterface::readShow(VAK_CsaShow&)
{
    VAK_ByteArray image;
    return readShow(image);
}

bool VAK_DmxSampledStandAloneInterface::readShow(VAK_ByteArray&)
{
    return refuseUse(
        "[VAK_SSAForFileManagerDevices::readShow]This fonction cannot be implemented by VAK_SSAForFileManagerDevices");
}
