// The modes of a fixture type while it is edited, and which of them is shown. They are copies: the fixture type
// changes only in exportModes. There is always at least one mode. Owned by the channel strip.
#pragma once

#include "editor/model/CMode.h"

namespace zephora {

class CLibZFL;
struct FixtureProperties;

class ModeList
{
public:
    ModeList() { addMode(); }

    // Replaces all modes by copies of the fixture type's, and selects the first.
    void loadFixture(const CLibZFL& fixture);
    // Replaces the fixture type's modes by plain copies of these, without the beams that it doesn't have.
    void exportModes(CLibZFL& fixture);

    int modeCount() const { return int(modes_.size()); }
    CMode& mode(int index) const { return *modes_[index]; }
    int currentModeIndex() const { return current_; }
    CMode& currentMode() const { return mode(current_); }
    void selectMode(int index) { current_ = qBound(0, index, modeCount() - 1); }
    bool holds(const CMode& mode) const;

    // These two append a mode and select it. The source may belong to another list.
    void addMode();
    void duplicateMode(CMode& source);
    // Removes the current mode, unless it is the only one.
    void deleteMode();

    // The highest type index + 1 among the channels of beam types in all modes; 0 if there is no such channel.
    int beamsNeeded() const;
    // Removes the beams that were provided for channels of any mode and are no longer named.
    void withdrawBeams(FixtureProperties& fixture) const;
    // The fixture has got fewer beams.
    void dropMissingBeams(int beamCount) const;
    // Limits the angles of all zoom presets.
    void clampZoomPresets(int beamOpening);

private:
    void append(std::unique_ptr<CMode> mode);

    std::vector<std::unique_ptr<CMode>> modes_;
    int current_ = 0;
};

} // namespace zephora
