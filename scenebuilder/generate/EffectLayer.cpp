#include "scenebuilder/generate/EffectLayer.h"

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "scenebuilder/effects/curve/QEffectCurve.h"
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"
#include "scenebuilder/effects/position/QEffectPosition.h"

namespace {

// Calls `play` with each beam and its own tick. A phasing of 100 % spreads the beams evenly over one period.
template <class Play>
void forEachPhased(const EffectLayer& layer, int phasingParameter, int tick, Play play)
{
    if (layer.beams.isEmpty()) return;
    const double phasing = layer.effect->parameter(phasingParameter).value;
    const auto offset = static_cast<float>(phasing / 100 * (double(layer.effect->periodTicks()) / layer.beams.size()));
    double beamTick = tick;
    for (CORVFixtureBeam* beam : layer.beams) {
        play(*beam, static_cast<int>(beamTick));
        beamTick += offset;
    }
}

// --- Curves ---

uchar toLevel(int percent)
{
    return static_cast<uchar>(percent * 255 / 100);
}

bool isColorProperty(const CZFLChannel& channel)
{
    return channel.GetType() >= CZFLChannel::Hue && channel.GetType() <= CZFLChannel::Brightness;
}

QColor changedColor(const QColor& color, const CZFLChannel& property, int percent)
{
    int hue, saturation, value;
    color.getHsv(&hue, &saturation, &value);
    if (property.GetType() == CZFLChannel::Hue)
        hue = (hue + percent * 359 / 100) % 360;
    else if (property.GetType() == CZFLChannel::Saturation)
        saturation = std::abs(saturation - toLevel(percent));
    else
        value = 255 - std::abs(value - toLevel(percent));
    return QColor::fromHsv(hue, saturation, value);
}

// On the channel itself where the beam has it, since a fixture may have two wheels; else on its own of that type.
void setLevel(const CORVFixtureBeam& beam, const CZFLChannel& channel, int percent)
{
    if (const CZFLChannel* own = beam.IsUsingChannel(&channel) ? &channel : beam.GetChannelOfType(&channel))
        beam.GetFixture()->SetDmxValue(own->GetIndex(), toLevel(percent));
}

// A fixture's own channel takes the plain level. Any other stands for what the beam has of that kind.
void setChannel(CORVFixtureBeam& beam, const CZFLChannel& channel, int percent)
{
    const bool isOwn = beam.GetFixture()->GetZFLFixture()->ModeHasChannel(&channel);
    if (!isOwn && isColorProperty(channel))
        beam.SetColor(changedColor(beam.GetColor(), channel, percent));
    else if (!isOwn && channel.GetType() == CZFLChannel::Dimmer)
        beam.SetDimmer(toLevel(percent));
    else
        setLevel(beam, channel, percent);
}

void applyCurveEffect(const EffectLayer& layer, int tick)
{
    const auto& curve = static_cast<const QEffectCurve&>(*layer.effect);
    forEachPhased(layer, QEffectCurve::Phasing, tick, [&](CORVFixtureBeam& beam, int beamTick) {
        const int percent = curve.value(beamTick);
        for (const CZFLChannel* channel : layer.channels)
            setChannel(beam, *channel, percent);
    });
}

// --- Colour matrices ---

void showColor(CORVFixtureBeam& beam, const QColor& color)
{
    if (beam.HasColor())
        beam.SetColor(color);
    else
        beam.SetDimmer(qGray(color.rgb()));
}

// Transparent pixels leave the beam as it is.
void applyMatrixEffect(EffectLayer& layer, int tick)
{
    auto& matrix = static_cast<QEffectMatrixColor&>(*layer.effect);
    layer.frame = matrix.frame(tick);
    const QSizeF size = matrix.ratio();
    for (const auto& [beam, place] : layer.spots) {
        // Rounded up, a place in the last pixel would lie beyond it.
        const QPoint point(qMin(qRound(place.x() * size.width()), int(size.width()) - 1),
                           qMin(qRound(place.y() * size.height()), int(size.height()) - 1));
        const QColor color = matrix.colorAt(point);
        if (color.alpha() > 0) showColor(*beam, color);
    }
}

// --- Positions ---

void applyPositionEffect(const EffectLayer& layer, int tick)
{
    const auto& movement = static_cast<const QEffectPosition&>(*layer.effect);
    forEachPhased(layer, QEffectPosition::Phasing, tick,
                  [&](CORVFixtureBeam& beam, int beamTick) { beam.SetPanTilt(movement.point(beamTick)); });
}

} // namespace

void EffectLayer::apply(int tick)
{
    switch (effect->type()) {
    case QEffect::MatrixColor:
        return applyMatrixEffect(*this, tick);
    case QEffect::Position:
        return applyPositionEffect(*this, tick);
    case QEffect::Curve:
        return applyCurveEffect(*this, tick);
    }
}

void EffectLayer::forgetFrame(int tick)
{
    if (effect->type() == QEffect::MatrixColor) static_cast<QEffectMatrixColor&>(*effect).forgetFrame(tick);
}
