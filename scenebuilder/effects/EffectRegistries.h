// The generators that the user can pick, by family, in the order of their buttons.
#pragma once

#include "scenebuilder/effects/QEffect.h"

const EffectRegistry& curveEffects();
const EffectRegistry& matrixEffects();
const EffectRegistry& positionEffects();
