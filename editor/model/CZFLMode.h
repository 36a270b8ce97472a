// One DMX mode of a fixture type: its channels in DMX order. Owned by the fixture type.
#pragma once

#include "editor/model/CZFLChannel.h"

namespace zephora {

class CZFLMode
{
public:
    CZFLMode() = default;
    CZFLMode(const CZFLMode&) = delete;
    CZFLMode& operator=(const CZFLMode&) = delete;
    virtual ~CZFLMode() = default;

    int channelCount() const { return int(channels.size()); }
    // Null if the index is out of range.
    CZFLChannel* channelAt(int index) const;
    // The position of the first channel of a type, or -1.
    int indexOfType(ChannelType type) const;
    // The fine half of a pair doesn't count.
    int countOfType(ChannelType type) const;

    // Inserts a new channel and renumbers all. The indexes by which channels and presets name each other move along.
    CZFLChannel& insertChannel(int position);
    void freeChannels() { channels.clear(); }
    // Sets every channel's `index` to its position.
    void renumberChannels();

    std::vector<std::unique_ptr<CZFLChannel>> channels; // never null
    int errorCount = 0;                                 // found by the last CZFLScanner::checkMode

protected:
    // A new channel of the class that this mode holds.
    virtual std::unique_ptr<CZFLChannel> makeChannel() const { return std::make_unique<CZFLChannel>(); }
};

} // namespace zephora
