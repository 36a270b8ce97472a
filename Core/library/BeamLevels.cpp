#include "Core/library/BeamLevels.h"

#include "Core/library/CZFLBeam.h"
#include "Core/library/CZFLChannel.h"
#include "Core/library/ColorWheel.h"
#include "Core/patch/ColorTools.h"

#include <algorithm>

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

// White joins in where a colour is pale. Amber and UV would tint what red, green and blue mix already, or a wheel
// shows.
void addEmitters(const CZFLBeam& beam, const QColor& color, bool isShownAlready, ChannelLevels& levels)
{
    const QVector<CZFLChannel*>& emitters = beam.GetEmitters();
    const int white = whitePart(color);
    const bool hasWhite =
        std::any_of(emitters.begin(), emitters.end(), [](const auto* each) { return isWhite(*each); });
    const int taken = hasWhite ? white : 0;
    const QColor rest(color.red() - taken, color.green() - taken, color.blue() - taken);
    for (const CZFLChannel* emitter : emitters) {
        const int level = isWhite(*emitter) ? white : isShownAlready ? 0 : partOf(rest, emitter->GetColorMax());
        append(levels, emitter, level);
    }
}

// --- Selectors ---

// A selector that stands right stays. Another keeps what it shows, if it can: the same gobo, but one that turns.
uchar selectorLevel(const CZFLChannel& selector, const CZFLChannel::Range& range, uchar now)
{
    if (range.Contains(now)) return now;
    const CZFLPreset* shown = selector.GetPresetByValue(now);
    const CZFLPreset* chosen = nullptr;
    for (int i = 0; const CZFLPreset* preset = selector.GetPreset(i); ++i) {
        if (!range.Contains(preset->dmxDefault)) continue;
        if (shown && preset->icon == shown->icon && preset->color == shown->color) return preset->dmxDefault;
        if (!chosen) chosen = preset;
    }
    return chosen ? chosen->dmxDefault : range.minimum;
}

// --- Colour wheels ---

void turnTo(const CZFLChannel& wheel, const CZFLPreset& preset, const uchar* now, ChannelLevels& levels)
{
    // A range without a function may begin a program further up.
    const uchar level = preset.type == CZFLPreset::NoFunction ? preset.dmxStart : preset.dmxDefault;
    for (const ChannelLevel& each : levelsOfPreset(wheel, preset, level, now))
        levels.append(each);
}

const CZFLChannel* nearestWheel(const CZFLBeam& beam, const QColor& color, const uchar* now)
{
    const CZFLChannel* nearest = nullptr;
    WheelMatch best;
    for (const CZFLChannel* wheel : beam.GetColorWheels()) {
        const WheelMatch match = nearestPreset(*wheel, color, now);
        if (!match.preset || (nearest && match.distance >= best.distance)) continue;
        nearest = wheel;
        best = match;
    }
    return nearest;
}

// The light passes all wheels, so only one of them can give it its colour; the others open.
void addWheels(const CZFLBeam& beam, const CZFLChannel* coloured, const QColor& color, const uchar* now,
               ChannelLevels& levels)
{
    for (const CZFLChannel* wheel : beam.GetColorWheels()) {
        const QColor wanted = wheel == coloured ? color : QColor(Qt::white);
        const CZFLPreset* preset = coloured ? nearestPreset(*wheel, wanted, now).preset : wheel->GetIdlePreset();
        if (preset) turnTo(*wheel, *preset, now, levels);
    }
}

// --- The colour of levels ---

bool mixesWithFilters(const CZFLBeam& beam)
{
    const CZFLBeam::ColorChannels& mixing = beam.GetColorChannels();
    return std::any_of(mixing.begin(), mixing.end(),
                       [](const CZFLChannel* channel) { return channel && channel->IsFilter(); });
}

QColor mixedColor(const CZFLBeam& beam, const uchar* levels)
{
    const CZFLBeam::ColorChannels& mixing = beam.GetColorChannels();
    // Without its filter a colour passes, without its emitter there is none.
    const int missing = mixesWithFilters(beam) ? 255 : 0;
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

// Whether a wheel's preset changes the light. The idle one lets through what the lamp mixes.
bool givesColor(const CZFLBeam& beam, const CZFLChannel& wheel, const CZFLPreset& preset)
{
    if (beam.MixesColor() && &preset == wheel.GetIdlePreset()) return false;
    return preset.IsColor() || isBlackout(preset);
}

// Ready-made colours take the place of those that red, green and blue mix.
bool replacesMix(const CZFLBeam& beam)
{
    return beam.MixesColor() && !mixesWithFilters(beam);
}

// What a wheel makes of the light that the beam's other channels give.
SplitColor throughWheel(const CZFLBeam& beam, const CZFLChannel& wheel, const CZFLPreset& preset,
                        const SplitColor& light)
{
    if (!givesColor(beam, wheel, preset)) return light;
    const SplitColor own = isBlackout(preset) ? SplitColor(Qt::black) : preset.GetColors();
    if (replacesMix(beam)) return own;
    if (!beam.HasColor() || mixesWithFilters(beam)) return light.through(own);
    // White, amber and UV shine beside it.
    return SplitColor(addColors(light.left, own.left), addColors(light.right, own.right));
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

} // namespace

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

ChannelLevels levelsOfColor(const CZFLBeam& beam, const QColor& color, const uchar* now)
{
    ChannelLevels levels;
    const QColor rgb = color.toRgb();
    const CZFLChannel* colouredWheel = beam.MixesColor() ? nullptr : nearestWheel(beam, color, now);
    addMixing(beam.GetColorChannels(), rgb, levels);
    addEmitters(beam, rgb, beam.MixesColor() || colouredWheel, levels);
    // Without a match they stay, unless the lamp has other means.
    if (colouredWheel || beam.HasColor()) addWheels(beam, colouredWheel, color, now, levels);
    return levels;
}

SplitColor colorOfLevels(const CZFLBeam& beam, const uchar* levels)
{
    const QVector<CZFLChannel*>& wheels = beam.GetColorWheels();
    SplitColor color = beam.HasColor() ? mixedColor(beam, levels) : wheels.isEmpty() ? Qt::black : Qt::white;
    for (const CZFLChannel* wheel : wheels)
        if (const CZFLPreset* preset = wheel->GetSelectedPreset(levels))
            color = throughWheel(beam, *wheel, *preset, color);
    return color;
}

ChannelLevels levelsOfPreset(const CZFLChannel& channel, const CZFLPreset& preset, uchar level, const uchar* now)
{
    ChannelLevels levels;
    const CZFLChannel* selector = channel.HasTwoLists() ? channel.GetTwoListPartner() : nullptr;
    const int range = channel.GetRangeOfPreset(&preset);
    if (selector && range >= 0)
        append(levels, selector, selectorLevel(*selector, channel.GetRanges()[range], now[selector->GetIndex()]));
    append(levels, &channel, level);
    return levels;
}

ChannelLevels levelsOfBrightness(const CZFLBeam& beam, const uchar* levels, int from, int to)
{
    const QVector<CZFLChannel*>& wheels = beam.GetColorWheels();
    const auto showsReadyMadeColor = [&](const CZFLChannel* wheel) {
        const CZFLPreset* preset = wheel->GetSelectedPreset(levels);
        return preset && givesColor(beam, *wheel, *preset);
    };
    if (replacesMix(beam) && std::any_of(wheels.begin(), wheels.end(), showsReadyMadeColor)) {
        QColor color = colorOfLevels(beam, levels).mean();
        color.setHsv(color.hsvHue(), color.hsvSaturation(), std::min(255, color.value() * to / from));
        return levelsOfColor(beam, color, levels);
    }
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

ChannelLevels levelsOfOpenBeam(const CZFLBeam& beam, const uchar* now)
{
    ChannelLevels levels;
    for (const CZFLChannel* channel : beam.GetChannels()) {
        const int level = channel->IsFine() ? -1 : openLevel(*channel);
        if (level >= 0) append(levels, channel, level);
    }
    if (beam.HasColor()) return levels;
    for (const CZFLChannel* wheel : beam.GetColorWheels()) {
        const CZFLPreset* shown = wheel->GetSelectedPreset(now);
        const bool isSurelyLit = shown && shown->type != CZFLPreset::NoFunction && !isBlackout(*shown);
        const CZFLPreset* white = isSurelyLit ? nullptr : nearestPreset(*wheel, Qt::white, now).preset;
        if (white) turnTo(*wheel, *white, now, levels);
    }
    return levels;
}
