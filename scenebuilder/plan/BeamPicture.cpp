/*
 * Renders a beam in two stages. update() lets the current preset of each channel write into a
 * fresh Light, then turns the result into a dimmed colour and, where gobos or the iris call for
 * it, an image. Channels count in the order of the beam's list, so a later one can override the
 * dimmer or shutter of an earlier one. rotations_, shakes_ and updates_ outlive the Light, which
 * lets animated presets go on from where they were.
 */
#include "scenebuilder/plan/BeamPicture.h"

#include "Core/library/CZFLChannel.h"
#include "Core/library/FixturePicture.h"
#include "Core/patch/CORVFixture.h"
#include "Core/patch/ColorTools.h"

#include <QPainter>
#include <QRandomGenerator>

#include <algorithm>

namespace {

constexpr int kSize = 45;
constexpr int kShakeAngle = 5;

// Parameters come from files; none that makes sense comes near the limit, and below it no product overflows.
int parameterAt(const CZFLPreset& preset, int level)
{
    constexpr int kLimit = 100000;
    return std::clamp(interpolate(level, preset.dmxStart, preset.dmxEnd, preset.paramMin, preset.paramMax), -kLimit,
                      kLimit);
}

// For pan, tilt, RollerX and colour mixing channels update() looks up no preset, so they never
// reach applyPreset().
bool selectsPresets(const CZFLChannel& channel)
{
    return !channel.IsPanTilt() && channel.GetType() != CZFLChannel::RollerX && !channel.IsColorMixing();
}

// Mixes the overlap from the top left corner, and the rest of the light stays as it is. Both
// images need 32-bit pixels, since their lines are read as QRgb; turned() converts the gobo for
// that.
void mixInto(QImage& light, const QImage& gobo)
{
    const int width = std::min(light.width(), gobo.width());
    for (int y = 0; y < std::min(light.height(), gobo.height()); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(light.scanLine(y));
        std::transform(pixels, pixels + width, reinterpret_cast<const QRgb*>(gobo.constScanLine(y)), pixels, mixRgb);
    }
}

} // namespace

bool BeamPicture::update(const DisplayOptions& options)
{
    const CORVFixture& fixture = *beam_.GetFixture();
    // Here animated is still what the last pass found, so an animated beam goes on while its
    // levels stay the same.
    if (!light_.animated && values_.IsSameOutput(fixture.GetDmx())) return false;
    values_ = fixture.GetDmx();
    ++updates_;

    // Back to full light and an open shutter: what a channel set in the last pass must not linger
    // after it has left that preset.
    light_ = {};
    for (const CZFLChannel* channel : beam_.GetChannels()) {
        const int index = channel->GetIndex();
        const uchar level = values_.GetOutputValue(index);
        const CZFLPreset* preset =
            selectsPresets(*channel) ? fixture.GetCurrentPreset(fixture.GetAddress() + index) : nullptr;
        if (!preset) continue;
        // The beam's own colour counts its wheels in.
        if (!channel->IsColorWheel() && preset->IsColor()) light_.color = light_.color.through(preset->GetColors());
        applyPreset(*preset, level);
        // Hidden gobos also stand still, as their angles move on in this call.
        if (options.showGobo) applyGoboPreset(*preset, level, index);
    }
    if (beam_.HasColorOrWheel()) light_.color = light_.color.through(values_.GetOutputColor(beam_.GetIndex()));

    // White goes in before dimming, so dimmer, pulse and shutter still show without colours.
    if (!options.showColor) light_.color = Qt::white;
    color_ = {dimmed(light_.color.left), dimmed(light_.color.right)};
    drawImage(options.showIris ? light_.iris : 100);
    return true;
}

void BeamPicture::applyPreset(const CZFLPreset& preset, int level)
{
    switch (preset.type) {
    case CZFLPreset::FixedFilter:
        light_.color = light_.color.through(preset.color);
        break;
    case CZFLPreset::Dimmer:
        light_.dimmer = parameterAt(preset, level);
        break;
    case CZFLPreset::FixedDimmer:
        light_.dimmer = preset.paramMin;
        break;
    case CZFLPreset::Iris:
        light_.iris = parameterAt(preset, level);
        break;
    case CZFLPreset::FixedIris:
        light_.iris = preset.paramMin;
        break;
    case CZFLPreset::GoboWheelRotation:
    case CZFLPreset::LampOn:
    case CZFLPreset::ShutterOpen:
        light_.shutterClosed = false;
        break;
    case CZFLPreset::LampOff:
    case CZFLPreset::ShutterClosed:
        light_.shutterClosed = true;
        break;
    case CZFLPreset::DimmerPulse:
    case CZFLPreset::IrisPulse:
    case CZFLPreset::Strobe:
    case CZFLPreset::StrobeFlash:
        applyAnimatedPreset(preset, level);
        break;
    case CZFLPreset::GoboRotation:
    case CZFLPreset::GoboShake:
        light_.animated = true;
        break;
    default:
        break;
    }
}

void BeamPicture::applyAnimatedPreset(const CZFLPreset& preset, int level)
{
    light_.animated = true;
    const int period = interpolateRange(level, preset.dmxStart, preset.dmxEnd, preset.paramMin, preset.paramMax);
    // A period below 1 leaves the light as it is; 0 would divide by zero further down.
    if (period < 1) return;
    const unsigned clock = updates_ + (preset.random ? QRandomGenerator::global()->bounded(32767u) : 0);
    if (preset.type == CZFLPreset::Strobe || preset.type == CZFLPreset::StrobeFlash) {
        // Flips the shutter for one update per period: with 4, at clock 4, 8 and 12. As light_
        // starts afresh in each pass, the flip does not last. A random preset gets a new offset in
        // each update, which makes the flashes irregular.
        if (clock % period == 0) light_.shutterClosed = !light_.shutterClosed;
        return;
    }
    // At least two steps, so that steps - 1 is not 0. A period of 5 rises by 100 / 4 per update:
    // 0, 25, 50, 75, 100, then 0 again.
    const int steps = std::max(period, 2);
    const int rising = 100 / (steps - 1) * static_cast<int>(clock % steps);
    (preset.type == CZFLPreset::DimmerPulse ? light_.pulse : light_.iris) = preset.effect ? rising : 100 - rising;
}

void BeamPicture::applyGoboPreset(const CZFLPreset& preset, int level, int channel)
{
    const auto showGobo = [&](bool shakes) {
        light_.gobos[channel] = {preset.GetEvgImage(), preset.rotary || preset.indexed, shakes};
    };
    if (preset.type == CZFLPreset::Gobo) {
        showGobo(preset.shake);
        shakes_.remove(channel);
    } else if (preset.type == CZFLPreset::GoboRotation) {
        // A parameter of 100 gives 36000 / 25 / 25, cut to 57 degrees per update. The angle is
        // kept under the target's index, where turned() looks for it with the gobo's key.
        const int step = parameterAt(preset, level) * 360 / 25 / 25;
        int& angle = rotations_[preset.target];
        angle = (preset.effect ? angle - step : angle + step) % 360;
    } else if (preset.type == CZFLPreset::GoboIndex) {
        rotations_[preset.target] = parameterAt(preset, level);
    } else if (preset.type == CZFLPreset::GoboShake) {
        Shake& shake = shakes_[preset.target];
        shake.angle += parameterAt(preset, level) / 5 * shake.direction;
        // A parameter of 10 moves 2 degrees per update: 2, 4, then 6 turns the direction round and
        // is cut to 5, and 3 and 1 follow. The test must come before the cut, after which no angle
        // exceeds the limit.
        if (std::abs(shake.angle) > kShakeAngle) shake.direction = -shake.direction;
        shake.angle = std::clamp(shake.angle, -kShakeAngle, kShakeAngle);
        if (preset.target == channel) showGobo(true);
    }
}

QColor BeamPicture::dimmed(const QColor& color) const
{
    const int dimmer = light_.shutterClosed ? 0 : std::clamp(light_.dimmer, 0, 100);
    // Pulse and dimmer multiply: 50 and 50 give 25 percent, and a component of 200 becomes 50.
    const int percent = light_.pulse * dimmer / 100;
    const auto dim = [percent](int component) { return static_cast<int>(component * (percent / 100.0)); };
    return {dim(color.red()), dim(color.green()), dim(color.blue())};
}

QImage BeamPicture::turned(const Gobo& gobo, int channel) const
{
    QImage picture = gobo.picture.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    if (gobo.turns && rotations_.contains(channel)) rotateImageCentered(picture, rotations_[channel]);
    if (gobo.shakes && shakes_.contains(channel)) rotateImage(picture, shakes_[channel].angle);
    return picture;
}

void BeamPicture::drawImage(int iris)
{
    image_ = QImage();
    // The image stays null if the beam is dark, or has no gobo and an open iris.
    if (color_ == Qt::black || (light_.gobos.isEmpty() && iris >= 100)) return;
    image_ = QImage(kSize, kSize, QImage::Format_ARGB32_Premultiplied);
    QPainter(&image_).fillRect(image_.rect(), color_.brush());
    for (auto gobo = light_.gobos.cbegin(); gobo != light_.gobos.cend(); ++gobo)
        mixInto(image_, turned(gobo.value(), gobo.key()));
    // The mask comes after the gobos, so the iris cuts them too.
    drawBeamMask(image_, std::max(iris, 0));
}
