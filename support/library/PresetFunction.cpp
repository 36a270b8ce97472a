#include "support/library/PresetFunction.h"

bool needsTarget(PresetFunction function)
{
    switch (function) {
    case PresetFunction::ColorRotation:
    case PresetFunction::GoboRotation:
    case PresetFunction::GoboIndex:
    case PresetFunction::GoboShake:
    case PresetFunction::GoboWheelRotation:
    case PresetFunction::Speed:
    case PresetFunction::SpeedTracking:
    case PresetFunction::SpeedFix:
    case PresetFunction::PrismRotation:
    case PresetFunction::PrismIndex:
        return true;
    default:
        return false;
    }
}
