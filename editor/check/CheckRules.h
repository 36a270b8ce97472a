// The rules of the library check. They only read the model. "check..." asks for something that must hold, and returns
// true if all is well; "is..." and "find..." ask for a fault, and return true if there is one. A fault is described in
// `message`, which is otherwise left alone. Rules append to the lists they are given and judge the whole list, so pass
// empty ones.
#pragma once

#include <QString>
#include <QVector>

namespace zephora {

class CZFLChannel;
class CZFLMode;
class CZFLPreset;

// These refer to presets of the model; they own nothing.
using PresetList = QVector<CZFLPreset*>;
using CZFLSimilarPresets = PresetList;
using SimilarGroups = QVector<CZFLSimilarPresets>;

// One channel

bool checkDefaultPreset(const CZFLChannel& channel, QString& message);
bool isMultiPresetChannel(const CZFLChannel& channel, QString& message);
bool isEmptyChannel(const CZFLChannel& channel, QString& message);
bool isEmptyName(const CZFLChannel& channel, QString& message);
bool checkShutterOpenPreset(const CZFLChannel& channel, QString& message);
bool checkTwoPresetsMaster(const CZFLChannel& channel, QString& message);

// The presets of one channel

// The first preset that covers a single DMX value must not have a linear function.
bool checkLinearPresets(const CZFLChannel& channel, QString& message);
// Only a preset called "NoFunction" may lack a function.
bool checkUndefPresets(const CZFLChannel& channel, QString& message);
bool checkTargetChannels(const CZFLChannel& channel, PresetList& failing, QString& message);
bool checkPresetIcons(const CZFLChannel& channel, PresetList& failing, const QString& appFolder, QString& message);
// The channel must hold a preset that suits its type.
bool checkPresetType(const CZFLChannel& channel, QString& message);
// Whether a zoom opens further than the fixture.
bool isBeamAngleTooHigh(const CZFLChannel& channel, int limit, QString& message);
// Finds presets that do the same under different names and don't share a group label.
bool findSimilarPresets(const CZFLChannel& channel, SimilarGroups& groups, QString& message);

// A channel within its mode

// A rotation, index or shake channel needs the channel whose wheel it moves.
bool checkRelatedChannel(const CZFLMode& mode, const CZFLChannel& channel, QString& message);
// The two halves of a 16-bit pair must match.
bool checkMicroChannel(const CZFLMode& mode, const CZFLChannel& channel, QString& message);

// A whole mode: the three colours of a mix must occur equally often.

bool checkRgbNorm(const CZFLMode& mode, QString& message);
bool checkCmyNorm(const CZFLMode& mode, QString& message);

} // namespace zephora
