/*
 * Changes a generator's period and parameters, and tells the subclass through parametersChanged()
 * after each change.
 */
#include "scenebuilder/effects/QEffect.h"

#include "scenebuilder/effects/EffectLocker.h"

#include <QRandomGenerator>

void QEffect::setPeriod(const ORVTime& period)
{
    const std::lock_guard lock(effectMutex);
    period_ = period.toTicks() > 0 ? period : ORVTime(1);
    parametersChanged();
}

void QEffect::setPeriod(int seconds)
{
    setPeriod(ORVTime().addSecs(seconds));
}

void QEffect::setParameter(int number, int value)
{
    parameters_.at(number).value = value;
    parametersChanged();
}

int QEffect::randomNumber()
{
    // Dropping one of the 32 random bits leaves at most 2147483647, which fits an int.
    return static_cast<int>(QRandomGenerator::global()->generate() >> 1);
}
