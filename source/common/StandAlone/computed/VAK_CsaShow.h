#pragma once

#include "StandAlone/computed/VAK_CsaScene.h"
#include "StandAlone/show/VAK_Show.h"

// A stand-alone show of steps and fades, and the image in which an interface keeps it:
//
//   header | port table | time triggers | an option byte for each channel | where each scene begins | scenes
class VAK_CsaShow : public VAK_Show
{
public:
    using Scenes = NumberedSlots<VAK_CsaScene>;

    // What decides the room that an image has for steps.
    struct Outline
    {
        unsigned channels = 0;
        std::size_t scenes = 0;
        std::size_t triggerBytes = 0; // of the records with their one-byte scene numbers
        std::size_t stepsOfLastScene = 0;
    };

    // The most steps with which such a show can be exported and fits into a memory of that size.
    static std::size_t stepCapacity(const Outline& outline, std::uint64_t memorySize);

    // In an image, offset 1 stands for DMX channel 1.
    VAK_CsaShow(unsigned channelCount, int firstChannelOffset);

    // A null scene is ignored; a scene that leaves the show goes back to the caller.
    std::unique_ptr<VAK_CsaScene> setScene(unsigned number, std::unique_ptr<VAK_CsaScene> scene);
    std::unique_ptr<VAK_CsaScene> removeScene(unsigned number) { return removeSlot(numberedScenes, number); }
    const Scenes& scenes() const { return numberedScenes; }
    // Deletes the scenes and resets the channel settings.
    void clear();

    // Fills an empty vector. Makes an odd channel count even, for good.
    bool exportToByteArray(VAK_ByteArray& image, int byteOrder);
    // Replaces the content; the scenes are numbered from 1. Safe for any bytes. Discard the show when it fails.
    bool loadFromByteArray(const VAK_ByteArray& image, int byteOrder, std::size_t start = 0);

    // VAK_Show
    VAK_CsaScene* scene(unsigned number) const override { return inSlot(numberedScenes, number); }
    unsigned lastSceneIndex() const override { return numberedScenes.empty() ? 0 : numberedScenes.rbegin()->first; }
    std::size_t sceneCount() const override { return numberedScenes.size(); }
    // What the interfaces budget for the image, which is never less than its length.
    std::size_t byteSize() const override;
    void setChannelCount(unsigned count) override;

private:
    void checkScene(const VAK_CsaScene& scene) const;
    bool exportScenes(VAK_ByteArray& image, int byteOrder) const;
    bool loadScenes(const VAK_ByteArray& image, int byteOrder, std::size_t start, std::size_t table, unsigned count);
    // Both log, record the error and return false.
    bool refuseExport(int error, const char* reason) const;
    bool refuseImage(int check, std::size_t position, const VAK_ByteArray& image) const;

    Scenes numberedScenes;
};
