/*
 * Turns DMX levels into a 45 x 45 icon, and does the turning and masking that gobo pictures need.
 * makeFixtureIcon hands the set channels to a Light in channel order, which collects colour,
 * dimmer, shutter and iris and cuts gobos into its picture at once. Then dim sets the brightness,
 * applyMixing puts the colour through what the first beam mixes, and finish blends the light into
 * the picture and masks it with the iris. These calls depend on their order.
 */
#include "Core/library/FixturePicture.h"

#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/ColorTools.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr int kSize = 45;
// Below this, a gobo's pixel belongs to the metal that stops the light.
constexpr int kGlassAlpha = 200;

// Draws into a second picture, because the source has to stay whole while it is read. What the
// turned source leaves uncovered is transparent, and corners that leave the frame are lost.
void rotate(QImage& image, double degrees, const QPoint& center)
{
    QImage turned(image.size(), image.format());
    turned.fill(Qt::transparent);
    QPainter painter(&turned);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // The last of these calls acts first on a point: the centre moves to the origin, the picture
    // turns there, then it moves back.
    painter.translate(center);
    painter.rotate(degrees);
    painter.translate(-center);
    painter.drawImage(0, 0, image);
    painter.end();
    image = turned;
}

// Gobos keep their proportions when they are loaded; this one fills the whole picture.
QImage centered(const QImage& gobo)
{
    QImage full(kSize, kSize, QImage::Format_ARGB32);
    full.fill(Qt::transparent);
    QPainter painter(&full);
    // A gobo of 45 x 30 pixels starts at row (45 - 30) / 2 = 7.
    painter.drawImage((kSize - gobo.width()) / 2, (kSize - gobo.height()) / 2, gobo);
    return full;
}

// Walks kSize rows of kSize pixels without asking the pictures for their size, so both must be at
// least that large and have 32 bits a pixel.
void changePixels(QImage& image, const QImage& other, QRgb (*change)(QRgb, QRgb))
{
    for (int y = 0; y < kSize; ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        const auto* others = reinterpret_cast<const QRgb*>(other.constScanLine(y));
        std::transform(pixels, pixels + kSize, others, pixels, change);
    }
}

QRgb throughGobo(QRgb light, QRgb glass)
{
    return qAlpha(glass) < kGlassAlpha ? 0 : mixRgb(light, glass);
}

// What the levels of a fixture do to its light.
class Light
{
public:
    Light() : picture_(kSize, kSize, QImage::Format_ARGB32) { picture_.fill(Qt::white); }

    void applyChannel(const CZFLChannel& channel, int level)
    {
        const CZFLPreset* preset = channel.IsPresetChannel() && !channel.IsColorMixing()
                                       ? channel.GetPresetByValue(static_cast<uchar>(level))
                                       : nullptr;
        if (preset) applyPreset(*preset, level);
    }

    // The colour that the beam mixes. Of what has no level, only white, amber and the like are dark.
    void applyMixing(const CZFLFixture& fixture, const QVector<short>& levels)
    {
        const auto isSet = [&levels](const CZFLChannel* channel) { return levels.value(channel->GetIndex(), -1) >= 0; };
        const CZFLBeam& beam = fixture.GetBeam(0);
        // Without a set colour channel, the colour that the presets left stands as it is.
        if (std::none_of(beam.GetChannels().begin(), beam.GetChannels().end(),
                         [&](const CZFLChannel* channel) { return channel->GivesColor() && isSet(channel); }))
            return;
        QVector<uchar> complete(fixture.GetNbChannel());
        // As a byte, -1 would become 255, so unset channels are raised to 0 first.
        for (int i = 0; i < complete.size(); ++i)
            complete[i] = static_cast<uchar>(std::max<short>(levels.value(i), 0));
        for (const auto& [channel, level] : levelsOfColor(beam, Qt::white, complete.constData()))
            if (channel->GetType() != CZFLChannel::MixColor && !isSet(channel)) complete[channel->GetIndex()] = level;
        color_ = color_.through(colorOfLevels(beam, complete.constData()));
    }

    // Replaces the brightness instead of scaling it, so after applyMixing it would wipe out the
    // brightness of the mix. A dimmer of 50 gives 50 * 255 / 100 = 127; a closed shutter gives 0
    // whatever the dimmer says.
    void dim()
    {
        const int value = isOpen_ ? std::min(255, dimmer_ * 255 / 100) : 0;
        for (QColor* half : {&color_.left, &color_.right})
            half->setHsv(half->hue(), half->hslSaturation(), value);
    }

    QPixmap finish()
    {
        QImage light(kSize, kSize, QImage::Format_ARGB32);
        // The temporary painter ends with this statement, so the light is complete before its
        // pixels are read.
        QPainter(&light).fillRect(light.rect(), color_.brush());
        changePixels(picture_, light, mixRgb);
        drawBeamMask(picture_, iris_);
        return QPixmap::fromImage(picture_);
    }

private:
    // For dimmer, iris and shutter the last channel wins, while colours and gobos add to what
    // earlier channels left.
    void applyPreset(const CZFLPreset& preset, int level)
    {
        const auto parameter = [&] {
            return static_cast<quint8>(
                interpolate(level, preset.dmxStart, preset.dmxEnd, preset.paramMin, preset.paramMax));
        };
        switch (preset.type) {
        case CZFLPreset::Color:
        case CZFLPreset::TwoColors:
            color_ = color_.through(preset.GetColors());
            break;
        case CZFLPreset::Dimmer:
            dimmer_ = parameter();
            break;
        case CZFLPreset::Gobo:
            changePixels(picture_, centered(preset.GetEvgImage()), throughGobo);
            break;
        case CZFLPreset::Iris:
            iris_ = parameter();
            break;
        case CZFLPreset::ShutterOpen:
            isOpen_ = true;
            break;
        case CZFLPreset::ShutterClosed:
            isOpen_ = false;
            break;
        default:
            break;
        }
    }

    QImage picture_;
    SplitColor color_;
    bool isOpen_ = true;
    quint8 dimmer_ = 100; // percent
    quint8 iris_ = 100;
};

} // namespace

void drawBeamMask(QImage& image, int percent)
{
    // A fully open iris keeps the whole square, corners included, and not a disc.
    if (percent > 99) return;
    QImage mask(kSize, kSize, QImage::Format_RGB32);
    mask.fill(Qt::black);
    QPainter painter(&mask);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);
    // Whole pixels: 50 percent gives 50 * 45 / 200 = 11, and less than 5 percent gives 0.
    const int radius = percent * kSize / 200;
    painter.drawEllipse(QPoint(kSize / 2, kSize / 2), radius, radius);
    painter.end();
    // The brightness of the mask becomes opacity: white keeps a pixel, black clears it.
    image.setAlphaChannel(mask);
}

void rotateImageCentered(QImage& image, double degrees)
{
    rotate(image, degrees, QPoint(image.width() / 2, image.height() / 2));
}

void rotateImage(QImage& image, double degrees)
{
    rotate(image, degrees, QPoint());
}

QPixmap makeFixtureIcon(const CZFLFixture& fixture, const QVector<short>& levels)
{
    Light light;
    const int count = std::min(fixture.GetNbChannel(), levels.size());
    const bool mixesColor = fixture.GetNbBeam() > 0 && fixture.GetBeam(0).HasColor();
    for (int i = 0; i < count; ++i) {
        const CZFLChannel& channel = *fixture.GetChannel(i);
        // Where the beam mixes, its colour channels wait for applyMixing, which needs their levels
        // together.
        if (levels[i] >= 0 && !(mixesColor && channel.GivesColor())) light.applyChannel(channel, levels[i]);
    }
    light.dim();
    if (mixesColor) light.applyMixing(fixture, levels);
    return light.finish();
}
