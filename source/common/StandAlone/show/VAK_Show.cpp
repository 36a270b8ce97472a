/*
 * Holds the channel data of a show and gathers what is spread over its scenes into tables. The
 * scenes are reached through the virtual scene() and lastSceneIndex(), so the same loops serve
 * each subclass. The colour and port tables and the trigger list are snapshots: build them again
 * after a change to the channels or scenes.
 */
#include "StandAlone/show/VAK_Show.h"

#include "StandAlone/show/VAK_Scene.h"
#include "runtime/VAK_Error.h"

namespace {

std::optional<unsigned> partnerOf(const VAK_Show::ChannelMap& map, unsigned channel)
{
    const auto found = map.find(channel);
    return found == map.end() ? std::nullopt : std::optional(found->second);
}

void dropPairsFrom(VAK_Show::ChannelMap& map, unsigned channelCount)
{
    // A pair goes when either of its channels is gone. erase returns the following pair, so the
    // loop must not step on after it.
    for (auto pair = map.begin(); pair != map.end();)
        pair = pair->first < channelCount && pair->second < channelCount ? std::next(pair) : map.erase(pair);
}

} // namespace

VAK_Show::VAK_Show(std::string className, unsigned channelCount, int firstChannelOffset)
    : VAK_Object(std::move(className)), firstChannelOffset(firstChannelOffset), channelSettings(channelCount)
{
}

// The entries are copied as pointers, so both shows refer to the same streams and bytes. The
// copied settings keep their colour index, though the new show's table is empty until
// buildColorTable runs.
VAK_Show::VAK_Show(std::string className, const VAK_Show& other)
    : VAK_Object(std::move(className)), firstChannelOffset(other.firstChannelOffset),
      channelSettings(other.channelSettings), synchronisation(other.synchronisation), namedEntries(other.namedEntries)
{
}

void VAK_Show::setChannelCount(unsigned count)
{
    // Growing may move the settings, which ends references obtained from channelSetting. New
    // channels get default settings.
    channelSettings.resize(count);
    dropPairsFrom(fineByCoarse, count);
    dropPairsFrom(coarseByFine, count);
}

void VAK_Show::resetChannelSettings()
{
    channelSettings.assign(channelSettings.size(), {});
}

void VAK_Show::setChannelPatch(unsigned coarse, unsigned fine)
{
    if (coarse >= channelCount() || fine >= channelCount()) return;
    fineByCoarse[coarse] = fine;
    coarseByFine[fine] = coarse;
}

void VAK_Show::removeChannelPatch(unsigned coarse, unsigned fine)
{
    if (fineByCoarse.erase(coarse)) coarseByFine.erase(fine);
}

std::optional<unsigned> VAK_Show::fineChannelOf(unsigned coarse) const
{
    return partnerOf(fineByCoarse, coarse);
}

std::optional<unsigned> VAK_Show::coarseChannelOf(unsigned fine) const
{
    return partnerOf(coarseByFine, fine);
}

bool VAK_Show::buildColorTable()
{
    std::map<std::pair<std::uint32_t, std::uint32_t>, std::uint16_t> colorIndexOf;
    colors.clear();
    for (VAK_ChannelSetting& setting : channelSettings) {
        if (setting.channelType() != VAK_ChannelSetting::WhiteOrAmber) continue;
        // The index is the table's size before the colour is added. Channels with the colour pairs
        // P, P and Q get 0, 0 and 1; the name comes from the first channel of each pair.
        const auto [entry, isNew] = colorIndexOf.try_emplace({setting.colorMin(), setting.colorMax()}, colors.size());
        setting.setColorIndex(entry->second);
        if (isNew) colors.push_back({setting.colorMin(), setting.colorMax(), setting.name()});
        // Fails at the 65536th distinct colour, and leaves the table and the indices given so far
        // in place.
        if (colors.size() > UINT16_MAX) {
            createError(VAK_InternalError);
            return false;
        }
    }
    return true;
}

VAK_Show::PortTable VAK_Show::portSceneTable() const
{
    PortTable table{};
    // Ascending order lets a later scene overwrite an earlier one: if scenes 2 and 5 both use port
    // 3, table[2] ends as 5. The loop runs once even without scenes, hence the null check.
    for (unsigned number = 0, last = lastSceneIndex(); number <= last; ++number) {
        const VAK_Scene* found = scene(number);
        if (found && found->port() != 0) table[found->port() - 1] = number;
    }
    return table;
}

std::vector<VAK_TimeTrigger*> VAK_Show::collectTimeTriggers() const
{
    std::vector<VAK_TimeTrigger*> triggers;
    for (unsigned number = 0, last = lastSceneIndex(); number <= last; ++number) {
        const VAK_Scene* found = scene(number);
        for (std::size_t i = 0; found && i < found->timeTriggerCount(); ++i) {
            triggers.push_back(found->timeTrigger(i));
            // The record carries the scene number, so the triggers must pass through here before
            // they are exported. They still belong to their scenes.
            triggers.back()->setSceneIndex(number);
        }
    }
    return triggers;
}

std::size_t VAK_Show::timeTriggerBytes(const std::vector<VAK_TimeTrigger*>& triggers, int sceneNumberMode)
{
    std::size_t size = 0;
    for (const VAK_TimeTrigger* trigger : triggers)
        size += trigger->byteSize(sceneNumberMode);
    return size;
}

void VAK_Show::setEntry(const std::string& name, std::istream* data, std::uint64_t size)
{
    // Replaces an entry of the same name, and clears its other source.
    namedEntries[name] = {data, size, nullptr};
}

void VAK_Show::setEntry(const std::string& name, const VAK_ByteArray* bytes)
{
    namedEntries[name] = {nullptr, 0, bytes};
}
