// What the ranges of a colour wheel do to the light, or those of a channel with ready-made colours. Libraries don't
// always tell: a range without a function can be the open one, a blackout or a program.
#pragma once

#include <QtGlobal>

#include <utility>

class CZFLChannel;
class CZFLPreset;
class QColor;

struct WheelMatch
{
    const CZFLPreset* preset = nullptr; // null if the wheel has nothing like the colour
    // From the colour, and then from what the lamp does now.
    std::pair<double, int> distance;
};
// The range that shows the colour best. `levels` are those of the mode's channels now.
WheelMatch nearestPreset(const CZFLChannel& wheel, const QColor& color, const uchar* levels);
// The range that lets through what the lamp mixes. Channels keep the answer.
const CZFLPreset* findIdlePreset(const CZFLChannel& wheel);

// Told by the colour black, a closed shutter, or only by the name.
bool isBlackout(const CZFLPreset& preset);
