#include "Core/library/BeamLevels.h"

#include "Core/library/CZFLBeam.h"
#include "Core/library/CZFLChannel.h"
#include "Core/patch/ColorTools.h"

#include <QColor>

#include <algorithm>
#include <cmath>

namespace {

// A level is the same in both bytes of a pair: left alone, the fine one would keep a lamp from going dark.
void append(ChannelLevels& levels, const CZFLChannel* channel, int level)
{
    levels.append({channel, static_cast<uchar>(level)});
    if (channel->IsCoarse() && channel->GetPairChannel())
        levels.append({channel->GetPairChannel(), static_cast<uchar>(level)});
}

// --- Mixing ---

// Warm and cold whites are below it, amber and UV far above.
constexpr int kMaxSaturationOfWhite = 160;

bool isWhite(const CZFLChannel& emitter)
{
    return emitter.GetColorMax().hsvSaturation() <= kMaxSaturationOfWhite;
}

// How much of a colour is white: full for white, nothing for a saturated colour.
int whitePart(const QColor& color)
{
    return std::min({color.red(), color.green(), color.blue()});
}

// How much of the emitter's light fits into a colour without tinting it.
int partOf(const QColor& color, const QColor& emitter)
{
    constexpr int kTrace = 32; // too little to be seen
    int part = 255;
    for (int (QColor::*component)() const : {&QColor::red, &QColor::green, &QColor::blue}) {
        const int own = (emitter.*component)();
        if (own > kTrace) part = std::min(part, (color.*component)() * 255 / own);
    }
    return part;
}

void addMixing(const CZFLBeam::ColorChannels& mixing, const QColor& color, ChannelLevels& levels)
{
    const int parts[] = {color.red(), color.green(), color.blue()};
    for (size_t i = 0; i < mixing.size(); ++i) {
        if (!mixing[i]) continue;
        // Cyan, magenta and yellow take away what their counterparts add.
        append(levels, mixing[i], mixing[i]->IsFilter() ? 255 - parts[i] : parts[i]);
    }
}

// White joins in where a colour is pale. Amber and UV would tint what red, green and blue mix already: they show
// colours only on a lamp without those.
void addEmitters(const CZFLBeam& beam, const QColor& color, ChannelLevels& levels)
{
    const QVector<CZFLChannel*>& emitters = beam.GetEmitters();
    const int white = whitePart(color);
    const bool hasWhite =
        std::any_of(emitters.begin(), emitters.end(), [](const auto* each) { return isWhite(*each); });
    const int taken = hasWhite ? white : 0;
    const QColor rest(color.red() - taken, color.green() - taken, color.blue() - taken);
    for (const CZFLChannel* emitter : emitters) {
        const int level = isWhite(*emitter) ? white : beam.MixesColor() ? 0 : partOf(rest, emitter->GetColorMax());
        append(levels, emitter, level);
    }
}

// --- Colour wheels ---

// Two colours match when they are of nearly the same hue, or close to each other on the disc of hues whose middle is
// white.
constexpr int kMaxHueDistance = 30;
constexpr int kMaxDistance = 128;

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

// A position without a function is the open one, and its colour is white.
const CZFLPreset* nearestPreset(const CZFLChannel& wheel, const QColor& color)
{
    const CZFLPreset* nearest = nullptr;
    for (int i = 0; const CZFLPreset* preset = wheel.GetPreset(i); ++i) {
        const bool isColor = preset->type == CZFLPreset::Color || preset->type == CZFLPreset::NoFunction;
        if (!isColor || preset->color.value() == 0) continue;
        const double distance = distanceOnDisc(color, preset->color);
        if (distance >= kMaxDistance && hueDistance(color, preset->color) >= kMaxHueDistance) continue;
        if (!nearest || distance < distanceOnDisc(color, nearest->color)) nearest = preset;
    }
    return nearest;
}

const CZFLChannel* nearestWheel(const QVector<CZFLChannel*>& wheels, const QColor& color)
{
    const CZFLChannel* nearest = nullptr;
    double smallest = 0;
    for (const CZFLChannel* wheel : wheels) {
        const CZFLPreset* preset = nearestPreset(*wheel, color);
        const double distance = preset ? distanceOnDisc(color, preset->color) : 0;
        if (!preset || (nearest && distance >= smallest)) continue;
        nearest = wheel;
        smallest = distance;
    }
    return nearest;
}

// The light passes all wheels, so only one of them can give it its colour; the others open, as all do for a colour that
// is mixed. Without a match they stay.
void addWheels(const CZFLBeam& beam, const QColor& color, ChannelLevels& levels)
{
    if (color.value() == 0) return;
    const CZFLChannel* coloured = beam.HasColor() ? nullptr : nearestWheel(beam.GetColorWheels(), color);
    if (!coloured && !beam.HasColor()) return;
    for (const CZFLChannel* wheel : beam.GetColorWheels())
        if (const CZFLPreset* preset = nearestPreset(*wheel, wheel == coloured ? color : QColor(Qt::white)))
            append(levels, wheel, preset->dmxDefault);
}

// --- The colour of levels ---

QColor mixedColor(const CZFLBeam& beam, const uchar* levels)
{
    const CZFLBeam::ColorChannels& mixing = beam.GetColorChannels();
    const auto isFilter = [](const CZFLChannel* channel) { return channel && channel->IsFilter(); };
    // Without its filter a colour passes, without its emitter there is none.
    const int missing = std::any_of(mixing.begin(), mixing.end(), isFilter) ? 255 : 0;
    int parts[] = {missing, missing, missing};
    for (size_t i = 0; i < mixing.size(); ++i) {
        if (!mixing[i]) continue;
        const int level = levels[mixing[i]->GetIndex()];
        parts[i] = mixing[i]->IsFilter() ? 255 - level : level;
    }
    QColor color(parts[0], parts[1], parts[2]);
    for (const CZFLChannel* emitter : beam.GetEmitters()) {
        int level = levels[emitter->GetIndex()];
        // White makes a pale colour brighter. Only what goes beyond the white in it makes it paler.
        if (isWhite(*emitter)) level = std::max(0, level - whitePart(color));
        color = addColors(color, emitter->GetColorAt(static_cast<uchar>(level)));
    }
    return color;
}

QColor colorBehindWheels(const QVector<CZFLChannel*>& wheels, const uchar* levels)
{
    QColor color = wheels.isEmpty() ? Qt::black : Qt::white;
    for (const CZFLChannel* wheel : wheels) {
        const CZFLPreset* preset = wheel->GetPresetByValue(levels[wheel->GetIndex()]);
        if (preset && preset->type == CZFLPreset::Color) color = mixColors(color, preset->color);
    }
    return color;
}

// --- Selectors ---

// A selector that stands right stays. Another keeps what it shows, if it can: the same gobo, but one that turns.
uchar selectorLevel(const CZFLChannel& selector, const CZFLChannel::Range& range, uchar level)
{
    const auto isInRange = [&range](uchar each) { return range.minimum <= each && each <= range.maximum; };
    if (isInRange(level)) return level;
    const CZFLPreset* shown = selector.GetPresetByValue(level);
    const CZFLPreset* chosen = nullptr;
    for (int i = 0; const CZFLPreset* preset = selector.GetPreset(i); ++i) {
        if (!isInRange(preset->dmxDefault)) continue;
        if (shown && preset->icon == shown->icon && preset->color == shown->color) return preset->dmxDefault;
        if (!chosen) chosen = preset;
    }
    return chosen ? chosen->dmxDefault : range.minimum;
}

// --- Letting the light out ---

// Where no preset says how much, in percent.
constexpr int kSteadyLight = 2;
constexpr int kFlashingLight = 1; // better than a lamp that stays dark

// How much light passes at a level of one of the channel's presets, in percent.
int lightAt(const CZFLChannel& channel, const CZFLPreset& preset, int level)
{
    switch (preset.type) {
    case CZFLPreset::Dimmer:
    case CZFLPreset::Iris:
        if (preset.paramMin != preset.paramMax)
            return interpolate(level, preset.dmxStart, preset.dmxEnd, preset.paramMin, preset.paramMax);
        if (&preset != proportionalPreset(channel, preset.type)) return preset.paramMin;
        // Without parameters a dimmer opens upwards. An iris may open either way, so the preset's own level counts.
        return preset.type == CZFLPreset::Dimmer ? interpolate(level, preset.dmxStart, preset.dmxEnd, 0, 100) : 100;
    case CZFLPreset::FixedDimmer:
    case CZFLPreset::FixedIris:
        return preset.paramMin;
    case CZFLPreset::ShutterOpen:
        return 100;
    case CZFLPreset::StrobeOff:
    case CZFLPreset::NoFunction:
        return kSteadyLight;
    case CZFLPreset::Strobe:
    case CZFLPreset::StrobeFlash:
        return level == preset.dmxStart ? kFlashingLight : 0;
    default:
        return 0;
    }
}

// -1 when no preset lets light out. Of equally bright levels, the first preset's own counts.
int brightestLevel(const CZFLChannel& channel)
{
    int brightest = -1;
    int light = 0;
    for (int i = 0; const CZFLPreset* preset = channel.GetPreset(i); ++i) {
        for (const int level : {preset->dmxDefault, preset->dmxStart, preset->dmxEnd}) {
            const int lightHere = lightAt(channel, *preset, level);
            if (lightHere <= light) continue;
            light = lightHere;
            brightest = level;
        }
    }
    return brightest;
}

int openLevel(const CZFLChannel& channel)
{
    switch (channel.GetType()) {
    case CZFLChannel::Dimmer:
    case CZFLChannel::Iris:
    case CZFLChannel::Shutter:
        return brightestLevel(channel);
    case CZFLChannel::Red:
    case CZFLChannel::Green:
    case CZFLChannel::Blue:
        return 255;
    default:
        return -1;
    }
}

} // namespace

const CZFLPreset* proportionalPreset(const CZFLChannel& channel, int type)
{
    const CZFLPreset* first = nullptr;
    for (int i = 0; const CZFLPreset* preset = channel.GetPreset(i); ++i) {
        if (preset->type != type) continue;
        if (preset->paramMin != preset->paramMax) return preset;
        if (!first) first = preset;
    }
    return first;
}

ChannelLevels levelsOfColor(const CZFLBeam& beam, const QColor& color)
{
    ChannelLevels levels;
    const QColor rgb = color.toRgb();
    addMixing(beam.GetColorChannels(), rgb, levels);
    addEmitters(beam, rgb, levels);
    addWheels(beam, rgb, levels);
    return levels;
}

QColor colorOfLevels(const CZFLBeam& beam, const uchar* levels)
{
    return beam.HasColor() ? mixedColor(beam, levels) : colorBehindWheels(beam.GetColorWheels(), levels);
}

ChannelLevels levelsOfPreset(const CZFLChannel& channel, const CZFLPreset& preset, uchar level, const uchar* levels)
{
    ChannelLevels chosen;
    const CZFLChannel* selector = channel.HasTwoLists() ? channel.GetTwoListPartner() : nullptr;
    const int range = channel.GetRangeOfPreset(&preset);
    if (selector && range >= 0)
        append(chosen, selector, selectorLevel(*selector, channel.GetRanges()[range], levels[selector->GetIndex()]));
    append(chosen, &channel, level);
    return chosen;
}

ChannelLevels levelsOfBrightness(const CZFLBeam& beam, const uchar* levels, int from, int to)
{
    ChannelLevels scaled;
    const auto scale = [&](const CZFLChannel* channel) {
        const int level = levels[channel->GetIndex()];
        const int light = std::min(255, (channel->IsFilter() ? 255 - level : level) * to / from);
        append(scaled, channel, channel->IsFilter() ? 255 - light : light);
    };
    for (const CZFLChannel* channel : beam.GetColorChannels())
        if (channel) scale(channel);
    for (const CZFLChannel* emitter : beam.GetEmitters())
        scale(emitter);
    return scaled;
}

ChannelLevels levelsOfOpenBeam(const CZFLBeam& beam)
{
    ChannelLevels levels;
    for (const CZFLChannel* channel : beam.GetChannels()) {
        const int level = channel->IsFine() ? -1 : openLevel(*channel);
        if (level >= 0) append(levels, channel, level);
    }
    return levels;
}
