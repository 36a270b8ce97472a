#include "scenebuilder/effects/matrix/QEffectFire.h"

#include "scenebuilder/effects/EffectLocker.h"

#include <algorithm>

namespace {

// The palette entries between two colours.
constexpr int kBand = 85;
// The heat of older frames has left the field, so a long stretch is simulated from here on only.
constexpr int kMemory = 200;

// Lays the steps from one colour to another over `span` entries. The hottest entry stays transparent.
void layRamp(std::array<QRgb, 256>& palette, const QColor& from, const QColor& to, int first, int span, int leastSteps)
{
    const int steps = std::max({std::abs(to.red() - from.red()), std::abs(to.green() - from.green()),
                                std::abs(to.blue() - from.blue()), leastSteps});
    for (int i = 0; i < steps; ++i) {
        const auto blend = [&](int a, int b) { return static_cast<int>(i * (float(b - a) / steps) + a); };
        const int entry = first + static_cast<int>(i * (float(span) / steps));
        if (entry >= 255) return;
        palette[entry] = qRgba(blend(from.red(), to.red()), blend(from.green(), to.green()),
                               blend(from.blue(), to.blue()), blend(from.alpha(), to.alpha()));
    }
}

} // namespace

QEffectFire::QEffectFire()
    : QEffectMatrixColor({{"Number of flames", 1, 100, 10},
                          {"Flame width", 10, 200, 40},
                          {"Flame height", 0, kBand, 40},
                          {"Hotspot", 10, 255, 250}},
                         {Qt::black, Qt::red, Qt::yellow, Qt::white})
{
    std::generate(randomValues_.begin(), randomValues_.end(), &randomNumber);
    QEffectFire::parametersChanged();
}

void QEffectFire::parametersChanged()
{
    QEffectMatrixColor::parametersChanged();
    buildPalette();
    simulate(0, periodTicks() - 1);
}

void QEffectFire::buildPalette()
{
    palette_.fill(0);
    for (int i = 1; i < colorCount(); ++i)
        layRamp(palette_, color(i - 1), color(i), kBand * (i - 1), kBand, 0);
    const int coldest = std::clamp(whole(FlameHeight), 0, kBand);
    std::fill_n(palette_.begin(), coldest, 0);
    layRamp(palette_, color(0), color(1), coldest, kBand - coldest, 1);
}

void QEffectFire::lightFlames(int index)
{
    uint8_t* cells = heat_.row(HeatField::kSeedRow);
    std::fill_n(cells, kFrameSize, 0);
    for (int x = 0; x < kFrameSize; ++x) {
        const int number = randomValues_[(index * kFrameSize + x) % randomValues_.size()];
        if (whole(NumberOfFlames) <= number % 101) continue;
        const int width = std::min(number % whole(FlameWidth) + 1, kFrameSize - x);
        std::fill_n(cells + x, width, whole(Hotspot));
        x += width;
    }
}

void QEffectFire::simulate(int first, int last)
{
    for (int index = std::max(first, last + 1 - kMemory); index <= last; ++index) {
        lightFlames(index);
        heat_.propagate();
    }
}

// The fire moves on in every period, so only the current frame is worth keeping.
const QImage& QEffectFire::frame(int tick)
{
    const std::lock_guard lock(effectMutex);
    const int index = tick % periodTicks();
    if (index != frameIndex()) forgetFrame(frameIndex());
    return QEffectMatrixColor::frame(tick);
}

QImage QEffectFire::renderFrame(int index)
{
    // A period starts with the heat that a whole one leaves behind.
    const bool restarts = index < frameIndex() || index == 0;
    if (restarts) simulate(0, periodTicks() - 1);
    simulate(restarts ? 0 : std::min(frameIndex() + 1, index), index);

    QImage frame = blankFrame();
    for (int y = 0; y < kFrameSize; ++y) {
        const uint8_t* cells = heat_.row(kFrameSize - 1 - y);
        std::transform(cells, cells + kFrameSize, reinterpret_cast<QRgb*>(frame.scanLine(y)),
                       [this](uint8_t heat) { return palette_[heat]; });
    }
    return frame;
}
