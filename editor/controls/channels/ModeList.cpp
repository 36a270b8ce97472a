/*
 * Owns the modes being edited and moves them in and out of a fixture type as copies. Inside the
 * list, links between channels are pointers, so whatever copies a mode out of it or within it
 * calls storeLinks first to bring the positions up to date. The beam and zoom functions go through
 * all modes, not just the current one, because the modes share one fixture type.
 */
#include "editor/controls/channels/ModeList.h"

#include "editor/check/Corrections.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/ChannelBeams.h"
#include "editor/model/ChannelLinks.h"

#include <algorithm>

namespace zephora {
namespace {

std::unique_ptr<CZFLMode> plainCopy(const CMode& mode, int beamCount)
{
    auto copy = std::make_unique<CZFLMode>();
    for (const auto& source : mode.channels) {
        auto channel = std::make_unique<CZFLChannel>(*source);
        dropMissingBeams(*channel, beamCount);
        copy->channels.push_back(std::move(channel));
    }
    // Has to wait until all channels are in the copy, since a position can name a later channel.
    resolveLinks(*copy);
    return copy;
}

} // namespace

void ModeList::loadFixture(const CLibZFL& fixture)
{
    modes_.clear();
    for (const auto& source : fixture.modes)
        append(std::make_unique<CMode>(*source));
    if (modes_.empty()) addMode();
    current_ = 0;
}

void ModeList::append(std::unique_ptr<CMode> mode)
{
    // The tile of a two-presets channel always offers both groups.
    for (int i = 0; i < mode->channelCount(); ++i)
        setTwoPresets(mode->channel(i), mode->channel(i).twoPresets);
    modes_.push_back(std::move(mode));
}

void ModeList::exportModes(CLibZFL& fixture)
{
    // Comes first, so that beamCount() below no longer includes the beams withdrawn here.
    withdrawBeams(fixture);
    fixture.freeModes();
    for (const auto& mode : modes_) {
        storeLinks(*mode);
        fixture.modes.push_back(plainCopy(*mode, fixture.beamCount()));
    }
}

bool ModeList::holds(const CMode& mode) const
{
    // Compares addresses: a copy with equal content is not held.
    return std::any_of(modes_.begin(), modes_.end(), [&](const auto& owned) { return owned.get() == &mode; });
}

void ModeList::addMode()
{
    modes_.push_back(std::make_unique<CMode>());
    current_ = modeCount() - 1;
}

void ModeList::duplicateMode(CMode& source)
{
    // Writes the positions into the source, which is why it isn't const.
    storeLinks(source);
    append(std::make_unique<CMode>(source));
    current_ = modeCount() - 1;
}

void ModeList::deleteMode()
{
    if (modeCount() == 1) return;
    modes_.erase(modes_.begin() + current_);
    // The index now belongs to the next mode. After deleting the last of three, 2 is limited to 1.
    selectMode(current_);
}

void ModeList::withdrawBeams(FixtureProperties& fixture) const
{
    int count = 0;
    // The maximum over all modes keeps a beam that any one of them still names.
    for (const auto& mode : modes_)
        count = qMax(count, namedBeamCount(*mode));
    // The qualifier is needed because the member of the same name hides the free function.
    zephora::withdrawBeams(fixture, count);
}

void ModeList::dropMissingBeams(int beamCount) const
{
    for (const auto& mode : modes_)
        for (const auto& channel : mode->channels)
            zephora::dropMissingBeams(*channel, beamCount);
}

int ModeList::beamsNeeded() const
{
    int needed = 0;
    // A type index of 2 needs 3 beams. Indexes beyond the limit count as the last possible beam,
    // so the result never exceeds kMaxBeamCount.
    for (const auto& mode : modes_)
        for (const auto& channel : mode->channels)
            if (isBeamType(channel->type)) needed = qMax(needed, qMin(channel->typeIndex, kMaxBeamCount - 1) + 1);
    return needed;
}

void ModeList::clampZoomPresets(int beamOpening)
{
    for (const auto& mode : modes_)
        for (const auto& channel : mode->channels)
            clampZoomToBeamOpening(*channel, beamOpening);
}

} // namespace zephora
