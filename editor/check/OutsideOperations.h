// Rules and corrections that the library editor offers to others and doesn't use itself. The "check..." rules return
// true if all is well, and describe a finding in `message`.
#pragma once

#include "editor/check/CheckRules.h"

namespace zephora {

// A linear dimmer, iris or zoom must default to its open end.
bool checkPresetDefaultValues(const CZFLChannel& channel, PresetList& failing, QString& message);
// Returns whether a preset changed.
bool fixDefaultValues(const PresetList& presets);

// Unlike the other "check..." rules, returns true on a finding: an icon that contradicts its preset's function.
bool checkIconFunctions(const CZFLChannel& channel, QString& message);
// Replaces a function that contradicts its icon. Returns whether a preset changed.
bool repairFunctionsFromIcons(CZFLChannel& channel);

// Whether the fixture has all beams that the channel lists.
bool checkBeamAssign(const CZFLChannel& channel, int beamCount, QString& message);
// Removes one beam per call, and returns true once there is none to remove.
bool repairBeamAssign(CZFLChannel& channel, int beamCount);

// The three colours of both mixes must occur equally often.
bool checkColorMixNorm(const CZFLMode& mode, QString& message);
// Insert plain channels for the colours that a mix lacks, beside those it has.
bool completeRgb(CZFLMode& mode);
bool completeCmy(CZFLMode& mode);

// Appends the usual preset of the channel's type, over the whole DMX range. Fails for an unknown type.
bool addDefaultPreset(CZFLChannel& channel);

} // namespace zephora
