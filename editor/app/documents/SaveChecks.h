// What the document looks for in all modes together before it saves.
#pragma once

#include "editor/model/FixtureType.h"
#include "editor/support/Words.h"

#include <QVector>

namespace zephora {

class CZFLMode;
using Modes = QVector<const CZFLMode*>;

bool hasPanTiltPair(const Modes& modes);
bool hasRollerPair(const Modes& modes);
// As many red as green and blue channels, or none of them.
bool hasBalancedRgb(const Modes& modes);
bool hasBalancedCmy(const Modes& modes);
bool hasTwoPresetsChannelWithoutMaster(const Modes& modes);

struct SaveObjections
{
    bool masterMissing = false;  // forbids the save
    QVector<Word::Id> questions; // the user may save in spite of each
};

SaveObjections findSaveObjections(FixtureType type, const Modes& modes, int beamCount);

} // namespace zephora
