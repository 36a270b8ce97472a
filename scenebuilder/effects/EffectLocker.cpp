/*
 * Defines the effect mutex, which its owner may lock again.
 */
#include "scenebuilder/effects/EffectLocker.h"

std::recursive_mutex effectMutex;
