#include "Core/library/ColorWheel.h"

#include "Core/library/CZFLChannel.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// Two colours match when they are of nearly the same hue, or close to each other on the disc of hues whose middle is
// white.
constexpr int kMaxHueDistance = 30;
constexpr int kMaxDistance = 128;
// A range without a function may be open, and so white. A colour that is as close as this is the safer choice.
constexpr int kDoubt = 48;

int hueDistance(const QColor& a, const QColor& b)
{
    if (a.hsvSaturation() == 0 || b.hsvSaturation() == 0) return 180;
    const int distance = std::abs(a.hsvHue() - b.hsvHue());
    return std::min(distance, 360 - distance);
}

double distanceOnDisc(const QColor& a, const QColor& b)
{
    const double angle = hueDistance(a, b) * M_PI / 180;
    const int x = a.hsvSaturation();
    const int y = b.hsvSaturation();
    return std::sqrt(x * x + y * y - 2 * x * y * std::cos(angle));
}

// Does nothing: stands where the channel rests, or the library says so. Programs without a function come later.
bool isIdle(const CZFLPreset& preset)
{
    return preset.type == CZFLPreset::NoFunction && (preset.dmxStart == 0 || preset.isDefault);
}

constexpr double kNothingLikeIt = std::numeric_limits<double>::infinity();

double distanceFrom(const QColor& color, const CZFLPreset& preset, bool takesAnyColor)
{
    const bool isBlack = color.value() == 0;
    if (isBlack || isBlackout(preset)) return isBlack && isBlackout(preset) ? 0 : kNothingLikeIt;
    if (preset.type != CZFLPreset::Color && !isIdle(preset)) return kNothingLikeIt;
    const double distance = distanceOnDisc(color, preset.color);
    if (!takesAnyColor && distance >= kMaxDistance && hueDistance(color, preset.color) >= kMaxHueDistance)
        return kNothingLikeIt;
    return preset.type == CZFLPreset::Color ? distance : distance + kDoubt;
}

} // namespace

WheelMatch nearestPreset(const CZFLChannel& wheel, const QColor& color, const uchar* levels)
{
    const CZFLPreset* now = wheel.GetSelectedPreset(levels);
    // Better a wrong colour than none.
    const bool takesAnyColor = now && isBlackout(*now);
    WheelMatch nearest;
    for (int i = 0; const CZFLPreset* preset = wheel.GetPreset(i); ++i) {
        const double distance = distanceFrom(color, *preset, takesAnyColor);
        if (distance == kNothingLikeIt) continue;
        const int effort = preset == now ? 0 : wheel.IsInForce(*preset, levels) ? 1 : 2;
        const WheelMatch match{preset, {distance, effort}};
        if (!nearest.preset || match.distance < nearest.distance) nearest = match;
    }
    return nearest;
}

const CZFLPreset* findIdlePreset(const CZFLChannel& wheel)
{
    const CZFLPreset* idle = nullptr;
    const CZFLPreset* white = nullptr;
    for (int i = 0; const CZFLPreset* preset = wheel.GetPreset(i); ++i) {
        const bool isColor = preset->type == CZFLPreset::Color;
        if (preset->type == CZFLPreset::NoFunction && preset->isDefault) return preset;
        // Many libraries describe "off" as black, as the manuals do.
        if (!idle && preset->dmxStart == 0 && (isIdle(*preset) || (isColor && isBlackout(*preset)))) idle = preset;
        if (isColor && !isBlackout(*preset) &&
            preset->color.hsvSaturation() < (white ? white->color.hsvSaturation() : kMaxDistance))
            white = preset;
    }
    return idle ? idle : white;
}

bool isBlackout(const CZFLPreset& preset)
{
    switch (preset.type) {
    case CZFLPreset::Color:
        return preset.color.value() == 0;
    case CZFLPreset::ShutterClosed:
        return true;
    case CZFLPreset::NoFunction:
        return preset.name.contains(QLatin1String("black"), Qt::CaseInsensitive) ||
               preset.name.compare(QLatin1String("off"), Qt::CaseInsensitive) == 0;
    default:
        return false;
    }
}
