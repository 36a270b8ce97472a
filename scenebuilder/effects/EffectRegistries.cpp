/*
 * Builds three tables of generators, one for each family. Each function fills its table on the
 * first call and hands out a reference to that same table from then on. An entry holds only a
 * name, an icon and a factory, so listing the choices creates no generator; that happens when an
 * entry's factory is called.
 */
#include "scenebuilder/effects/EffectRegistries.h"

#include "scenebuilder/effects/curve/Waveforms.h"
#include "scenebuilder/effects/matrix/QEffectBalls.h"
#include "scenebuilder/effects/matrix/QEffectBurst.h"
#include "scenebuilder/effects/matrix/QEffectChasing.h"
#include "scenebuilder/effects/matrix/QEffectFire.h"
#include "scenebuilder/effects/matrix/QEffectLine.h"
#include "scenebuilder/effects/matrix/QEffectMovie.h"
#include "scenebuilder/effects/matrix/QEffectPlasma.h"
#include "scenebuilder/effects/matrix/QEffectSpiral.h"
#include "scenebuilder/effects/position/Movements.h"

const EffectRegistry& curveEffects()
{
    // Being local to the function, the table is ready for whoever asks first, even while other
    // static objects are still being initialised.
    static const EffectRegistry entries{
        effectEntry<QEffectSinus>(":/fxSine.png"),        effectEntry<QEffectSinus3>(":/fxSine3.png"),
        effectEntry<QEffectTangent>(":/fxTangent.png"),   effectEntry<QEffectSquare>(":/fxSquare.png"),
        effectEntry<QEffectRamp>(":/fxRamp.png"),         effectEntry<QEffectRampInv>(":/fxInverseRamp.png"),
        effectEntry<QEffectTriangle>(":/fxTriangle.png"), effectEntry<QEffectRandom>(":/fxCurveRandom.png"),
    };
    return entries;
}

const EffectRegistry& matrixEffects()
{
    // The movie entry is written out because the factory from effectEntry passes no file name to
    // the constructor. askForFile gets one from the user first, and returns null if no picture
    // comes of it.
    static const EffectRegistry entries{
        effectEntry<QEffectChasing>(":/fxChasing.png"),
        effectEntry<QEffectSpiral>(":/fxSpiral.png"),
        effectEntry<QEffectBurst>(":/fxBurst.png"),
        effectEntry<QEffectBalls>(":/fxBalls.png"),
        effectEntry<QEffectPlasma>(":/fxPlasma.png"),
        effectEntry<QEffectFire>(":/fxFire.png"),
        effectEntry<QEffectLine>(":/fxLine.png"),
        {QEffectMovie::kName, &QEffectMovie::askForFile, ":/fxMovie.png"},
    };
    return entries;
}

const EffectRegistry& positionEffects()
{
    static const EffectRegistry entries{
        effectEntry<QEffectPosCircle>(":/fxCircle.png"),
        effectEntry<QEffectPosPolygon>(":/fxPolygon.png"),
        effectEntry<QEffectPosLine>(":/fxLine2.png"),
        effectEntry<QEffectPosRandom>(":/fxRandom.png"),
    };
    return entries;
}
