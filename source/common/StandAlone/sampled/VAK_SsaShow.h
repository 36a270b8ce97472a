#pragma once

#include "StandAlone/sampled/VAK_AbstractSsaScene.h"
#include "StandAlone/sampled/VAK_SsaPage.h"
#include "StandAlone/sampled/VAK_SsaZone.h"
#include "StandAlone/show/Slots.h"
#include "StandAlone/show/VAK_Show.h"

class VAK_CsaScene;
class VAK_CsaShow;
class VAK_SceneIndex;
class VAK_SsaSpecification;

// A stand-alone show for the interfaces that keep files: scenes of DMX frames, on pages, which belong to zones. Owns
// all three. What is replaced or removed goes back to the caller, who keeps it as long as a scene or page refers to it.
class VAK_SsaShow : public VAK_Show
{
public:
    using Scenes = NumberedSlots<VAK_AbstractSsaScene>;

    VAK_SsaShow(int frequency, unsigned channelCount, int firstChannelOffset);
    // Binds a scene to each of the computed show's, which must outlive this one: on the pages that the index gives, all
    // in one zone of every channel.
    VAK_SsaShow(const VAK_CsaShow& computed, const VAK_SceneIndex& index, int frequency);

    // Frames a second.
    int frequency() const { return hertz; }
    void setFrequency(int frequency) { hertz = frequency; }
    std::uint64_t framesIn(std::uint64_t milliseconds) const { return hertz > 0 ? hertz * milliseconds / 1000 : 0; }
    // Whether equal frames in a row are stored once.
    bool runLength() const { return packsRuns; }
    void setRunLength(bool on) { packsRuns = on; }

    const Scenes& scenes() const { return numberedScenes; }
    VAK_AbstractSsaScene& addScene(unsigned number, VAK_CsaScene& computed, const VAK_SsaPage* page);
    std::unique_ptr<VAK_AbstractSsaScene> setScene(unsigned number, std::unique_ptr<VAK_AbstractSsaScene> scene);
    std::unique_ptr<VAK_AbstractSsaScene> removeScene(unsigned number) { return removeSlot(numberedScenes, number); }

    // Pages and zones lie in slots, which may be empty.
    unsigned pageCount() const { return unsigned(pages.size()); }
    VAK_SsaPage* page(unsigned slot) const { return inSlot(pages, slot); }
    int pageIndex(const VAK_SsaPage* page) const { return slotOf(pages, page); }
    void addPage(std::unique_ptr<VAK_SsaPage> page) { pages.push_back(std::move(page)); }
    std::unique_ptr<VAK_SsaPage> setPage(unsigned slot, std::unique_ptr<VAK_SsaPage> page);
    std::unique_ptr<VAK_SsaPage> removePage(unsigned slot) { return removeSlot(pages, slot); }

    unsigned zoneCount() const { return unsigned(zones.size()); }
    VAK_SsaZone* zone(unsigned slot) const { return inSlot(zones, slot); }
    int zoneIndex(const VAK_SsaZone* zone) const { return slotOf(zones, zone); }
    void addZone(std::unique_ptr<VAK_SsaZone> zone) { zones.push_back(std::move(zone)); }
    std::unique_ptr<VAK_SsaZone> setZone(unsigned slot, std::unique_ptr<VAK_SsaZone> zone);
    std::unique_ptr<VAK_SsaZone> removeZone(unsigned slot) { return removeSlot(zones, slot); }

    // Puts every scene on the page that the index gives, and every page into the first zone; makes what is missing.
    void buildPagesAndZones(const VAK_SceneIndex& index);
    // Gives each page the zone in the slot of the same number.
    void assignZonesToPages();
    void clear();

    // Writes the file set, then the files that the model adds, and reports "Done". Version 0 makes an odd channel count
    // even.
    bool exportFiles(VAK_Writer& writer, VAK_SsaSpecification& specification, std::uint32_t& counter,
                     std::uint32_t total);
    bool exportFiles(VAK_Writer& writer, VAK_SsaSpecification& specification);
    bool exportFiles(VAK_Writer& writer, int fileSetVersion);
    std::uint32_t exportStepCount(VAK_SsaSpecification* specification) const;

    // For the writers of the files. Both log and record the error when they return false.
    bool checkFileSetVersion(int version) const;
    bool checkSlot(const char* kind, int slot, int highest) const;

    // VAK_Show
    VAK_AbstractSsaScene* scene(unsigned number) const override { return inSlot(numberedScenes, number); }
    unsigned lastSceneIndex() const override { return numberedScenes.empty() ? 0 : numberedScenes.rbegin()->first; }
    std::size_t sceneCount() const override { return numberedScenes.size(); }
    std::size_t byteSize() const override { return 0; }
    // Also resizes the steps of the computed scenes that are bound.
    void setChannelCount(unsigned count) override;

private:
    int hertz;
    bool packsRuns = true;
    Scenes numberedScenes;
    Slots<VAK_SsaPage> pages;
    Slots<VAK_SsaZone> zones;
};
