/*
 * Adds two waves for a pixel's column to two for its row and looks the sum up in a palette of 256
 * colours. The palette is derived from the effect's colours, so it is built on construction and
 * again when they are set. Motion comes from the frame index alone, which shifts the phases;
 * rendering keeps no state between frames.
 */
#include "scenebuilder/effects/matrix/QEffectPlasma.h"

#include <cmath>

namespace {

// How far a phase of speed 1 drifts in a period.
constexpr int kDrift = 130;

// Two periods of a cosine over the 256 phases.
int wave(int phase)
{
    static const auto table = [] {
        std::array<int, 256> values;
        for (int i = 0; i < 256; ++i)
            values[i] = static_cast<int>(std::cos(i * 0.04908734375) * 30);
        return values;
    }();
    // The mask also wraps the negative phases that negative speeds produce: -1 becomes 255.
    return table[phase & 255];
}

} // namespace

QEffectPlasma::QEffectPlasma()
    : QEffectMatrixColor({{"Size X", 0, 20, 1},
                          {"Param", 0, 20, 2},
                          {"Size Y", 0, 20, 1},
                          {"Param", 0, 20, 2},
                          {"Speed X", -5, 5, -1},
                          {"Param", -5, 5, 2},
                          {"Speed Y", -5, 5, 1},
                          {"Param", -5, 5, -1}})
{
    buildPalette();
}

void QEffectPlasma::setColors(const QVector<QColor>& colors)
{
    // The base must take the colours first, since the palette is built from what color() returns.
    QEffectMatrixColor::setColors(colors);
    buildPalette();
}

void QEffectPlasma::buildPalette()
{
    constexpr int kRamp = 32;
    // Eight ramps of 32 entries. Entry 40 lies 8/32 of the way from color(1) to color(2), so a
    // channel going from 0 to 255 gets 63.
    for (int i = 0; i < 256; ++i) {
        const QColor& from = color(i / kRamp);
        const QColor& to = color(i / kRamp + 1);
        const auto blend = [i](int a, int b) { return a + (b - a) * (i % kRamp) / kRamp; };
        palette_[i] = qRgba(blend(from.red(), to.red()), blend(from.green(), to.green()), blend(from.blue(), to.blue()),
                            blend(from.alpha(), to.alpha()));
    }
}

QImage QEffectPlasma::renderFrame(int index)
{
    // A frame starts where the one before it has drifted to.
    const int drift = std::max(index - 1, 0) * kDrift / periodTicks();
    std::array<int, kFrameSize> columns;
    for (int x = 0; x < kFrameSize; ++x)
        columns[x] = wave(drift * whole(SpeedY) + x * whole(SizeX)) + wave(drift * whole(SpeedX2) + x * whole(SizeX2));

    QImage frame = blankFrame();
    for (int y = 0; y < kFrameSize; ++y) {
        const int row =
            wave(drift * whole(SpeedX) + y * whole(SizeY)) + wave(drift * whole(SpeedY2) + y * whole(SizeY2));
        auto* pixels = reinterpret_cast<QRgb*>(frame.scanLine(y));
        // The four waves add up to between -120 and 120; the mask sends negative sums to the upper
        // end of the palette, -1 to entry 255.
        for (int x = 0; x < kFrameSize; ++x)
            pixels[x] = palette_[(row + columns[x]) & 255];
    }
    return frame;
}
