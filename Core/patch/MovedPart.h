// What a picker has moved of a colour or a position. Each lamp, in each step, keeps the rest of its own.
#pragma once

#include <QColor>

enum class ColorPart : uchar {
    Whole = 0,
    Hue = 1,
    Saturation = 2,
    Brightness = 3,
    Red = 4,
    Green = 5,
    Blue = 6,
    // The first three parts leave dark lamps dark. A picker that was dark itself moves this before them: it lights the
    // dark lamps, and no others.
    Light = 7
};

enum class PositionPart : uchar { Both = 0, Pan = 1, Tilt = 2 };

// A part's value, from 0 to 255, or to 359 for the hue; that of grey is 0.
int partOf(const QColor& color, ColorPart part);
void setPart(QColor& color, ColorPart part, int value);
// The colour with the part of another one. Grey that becomes a colour takes the hue from there, too.
QColor withPartOf(const QColor& other, ColorPart part, QColor color);
