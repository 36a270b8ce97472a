#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "StandAlone/show/VAK_ChannelSetting.h"

#include <array>
#include <iosfwd>
#include <map>
#include <optional>

class VAK_Scene;
class VAK_TimeTrigger;

// What the computed and the sampled stand-alone show share: the channels with their settings, and the files that travel
// with the show. The subclasses own the scenes. No lock: one thread at a time builds, writes or reads a show.
class VAK_Show : public VAK_Object
{
public:
    // A file to write beside the show. Refers to the caller's bytes, or to a stream that can go back to its start; they
    // must last until it is written.
    struct Entry
    {
        std::istream* data = nullptr;
        std::uint64_t size = 0; // of `data`; 0 when it isn't known
        const VAK_ByteArray* bytes = nullptr;
    };
    struct Color
    {
        std::uint32_t colorMin;
        std::uint32_t colorMax;
        VAK_WString name;
    };
    using ChannelMap = std::map<unsigned, unsigned>;
    // The scene that each port starts, port 1 first; 0 for none.
    using PortTable = std::array<std::uint16_t, 255>;

    VAK_Show& operator=(const VAK_Show&) = delete;

    // Null when there is none of that number.
    virtual VAK_Scene* scene(unsigned number) const = 0;
    // The highest number in use; 0 without scenes.
    virtual unsigned lastSceneIndex() const = 0;
    virtual std::size_t sceneCount() const = 0;
    virtual std::size_t byteSize() const = 0;

    // Channels count from 0.
    unsigned channelCount() const { return unsigned(channelSettings.size()); }
    // Settings and 16-bit pairs above the new count are dropped.
    virtual void setChannelCount(unsigned count);
    int firstChannel() const { return firstChannelOffset + 1; }
    void setFirstChannel(int channel) { firstChannelOffset = channel - 1; }
    VAK_ChannelSetting& channelSetting(unsigned channel) { return channelSettings[channel]; }
    const VAK_ChannelSetting& channelSetting(unsigned channel) const { return channelSettings[channel]; }
    void resetChannelSettings();

    // Two channels that fade as one 16-bit value. Ignored unless the show has both.
    void setChannelPatch(unsigned coarse, unsigned fine);
    void removeChannelPatch(unsigned coarse, unsigned fine);
    std::optional<unsigned> fineChannelOf(unsigned coarse) const;
    std::optional<unsigned> coarseChannelOf(unsigned fine) const;
    const ChannelMap& fineChannels() const { return fineByCoarse; }
    const ChannelMap& coarseChannels() const { return coarseByFine; }

    // Collects the distinct colours of the white and amber channels, and gives each setting its place among them.
    bool buildColorTable();
    const std::vector<Color>& colorTable() const { return colors; }

    int syncMode() const { return synchronisation; }
    void setSyncMode(int mode) { synchronisation = mode; }

    // Of two scenes with one port, the higher number wins.
    PortTable portSceneTable() const;
    // The triggers of all scenes in their order, each given the number of its scene.
    std::vector<VAK_TimeTrigger*> collectTimeTriggers() const;
    static std::size_t timeTriggerBytes(const std::vector<VAK_TimeTrigger*>& triggers, int sceneNumberMode);

    void setEntry(const std::string& name, std::istream* data, std::uint64_t size = 0);
    void setEntry(const std::string& name, const VAK_ByteArray* bytes);
    void removeEntry(const std::string& name) { namedEntries.erase(name); }
    bool hasEntry(const std::string& name) const { return namedEntries.count(name) != 0; }
    std::size_t entryCount() const { return namedEntries.size(); }
    const std::map<std::string, Entry>& entries() const { return namedEntries; }

protected:
    VAK_Show(std::string className, unsigned channelCount, int firstChannelOffset);
    // Takes the channels and the entries of another show, without its 16-bit pairs and colour table.
    VAK_Show(std::string className, const VAK_Show& other);

    int firstChannelOffset;

private:
    std::vector<VAK_ChannelSetting> channelSettings;
    ChannelMap fineByCoarse;
    ChannelMap coarseByFine;
    std::vector<Color> colors;
    int synchronisation = 0;
    std::map<std::string, Entry> namedEntries;
};
