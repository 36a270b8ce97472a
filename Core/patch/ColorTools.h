// Colours: how many mark things on the screen, how files store them, and what light becomes when it mixes. And the
// numbers between the ends of a preset's band.
#pragma once

#include <QColor>

// The value at x of the line through (x0, y0) and (x1, y1), rounded toward y0.
int interpolate(int x, int x0, int x1, int y0, int y1);

// The period in ticks that a level selects in a preset whose parameters are rates in tenths of a hertz; -1 for no rate.
int interpolateRange(int level, int dmxStart, int dmxEnd, int paramMin, int paramMax);

// The light of two lamps together.
QColor addColors(const QColor& a, const QColor& b);
// What is left of light that passes both filters.
QColor mixColors(const QColor& a, const QColor& b);
// The same for opaque pixels.
QRgb mixRgb(QRgb a, QRgb b);

// Colours as library files store them: red in the low byte, then green, then blue.
QColor colorFromColorRef(int colorRef);
int colorToColorRef(const QColor& color);
