/*
 * Keeps copied objects pasteable when their originals are deleted, by pointing the entries at a
 * duplicate of the mode made beforehand.
 */
#include "editor/model/CopiedObjects.h"

#include "editor/model/CMode.h"
#include "editor/model/ChannelLinks.h"

namespace zephora {
namespace {

// Null if the preset belongs to another channel.
CPreset* presetInCopy(const CPreset* preset, const CChannel& channel, const CChannel& copy)
{
    // The duplicate has its presets in the same order, so the position of the original leads to
    // its twin.
    for (int i = 0; i < channel.presetCount(); ++i)
        if (&channel.preset(i) == preset) return &copy.preset(i);
    return copy.secondGroup() ? presetInCopy(preset, *channel.secondGroup(), *copy.secondGroup()) : nullptr;
}

CopiedObjects copiedIn(const CMode& mode, CMode& copy)
{
    const CopiedObjects& copied = copiedObjects();
    CopiedObjects found;
    if (copied.copiedMode == &mode) found.copiedMode = &copy;
    for (int i = 0; i < mode.channelCount(); ++i) {
        if (copied.copiedChannel == &mode.channel(i)) found.copiedChannel = &copy.channel(i);
        if (!found.copiedPreset)
            found.copiedPreset = presetInCopy(copied.copiedPreset, mode.channel(i), copy.channel(i));
    }
    return found;
}

} // namespace

void deleteFromMode(CMode& mode, const std::function<void()>& deletion)
{
    // Brings the positions up to date before the mode is duplicated.
    storeLinks(mode);
    const auto former = std::make_shared<CMode>(mode);
    const CopiedObjects kept = copiedIn(mode, *former);
    // May destroy the mode itself, so the mode is not used after this call.
    deletion();

    // What was deleted has cleared its entry.
    const auto restore = [&](auto*& entry, auto* copy, std::shared_ptr<CMode>& home) {
        if (entry || !copy) return;
        home = former;
        entry = copy;
    };
    // There is one owner for each kind of entry, since the three may come from different modes. A
    // duplicate lives until no entry's owner holds it.
    static std::shared_ptr<CMode> homes[3];
    CopiedObjects& copied = copiedObjects();
    restore(copied.copiedMode, kept.copiedMode, homes[0]);
    restore(copied.copiedChannel, kept.copiedChannel, homes[1]);
    restore(copied.copiedPreset, kept.copiedPreset, homes[2]);
}

} // namespace zephora
