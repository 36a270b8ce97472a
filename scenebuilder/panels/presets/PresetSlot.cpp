/*
 * Keeps what one mouse button paints and puts it on beams through a LevelGesture. The setters
 * store either one colour, dimmer and position for fixtures in general or, for a given type, a row
 * of channel levels in which kNotSet marks the gaps. Drawing with the pen is a fill of a single
 * beam. fill() then goes one of two ways: the levels of a type are sent channel by channel, the
 * general values only where a beam matches the clicked one. The icon is painted from the same
 * state.
 */
#include "scenebuilder/panels/presets/PresetSlot.h"

#include "Core/commands/steps/LevelGesture.h"
#include "Core/library/BeamLevels.h"
#include "Core/library/CZFLFixture.h"
#include "Core/library/FixturePicture.h"
#include "Core/patch/CORVFixture.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr int kIconSize = 55;
constexpr int kIconMargin = 5;

struct LiveValues
{
    explicit LiveValues(const CORVFixtureBeam& beam)
        : color(beam.GetColor().rgb()), dimmer(beam.GetDimmer()), position(beam.GetPanTilt())
    {
    }

    QRgb color;
    int dimmer;
    QPoint position;
};

} // namespace

// --- Filling the slot ---

void PresetSlot::setColor(const CZFLFixture* type, const QColor& color)
{
    if (!type) {
        // An invalid colour is stored as black, which fill() reads as no colour. The dimmer goes
        // to full in either case, so a different dimmer has to be set after the colour.
        color_ = color.isValid() ? color.toRgb() : Qt::black;
        dimmer_ = 255;
        return;
    }
    const QVector<uchar> now = knownLevelsOf(*type);
    // An invalid colour clears: white serves just to find the channels a colour uses, and these
    // become kNotSet.
    for (const auto& [channel, level] :
         levelsOfColor(type->GetBeam(0), color.isValid() ? color : QColor(Qt::white), now.constData()))
        setLevel(type, channel, color.isValid() ? level : kNotSet);
}

void PresetSlot::setDimmer(const CZFLFixture* type, int dimmer)
{
    if (!type) dimmer_ = dimmer;
}

void PresetSlot::setPanTilt(const CZFLFixture* type, const QPoint& position)
{
    if (!type) {
        position_ = position;
        return;
    }
    const CZFLBeam::PanTilt& channels = type->GetBeamPanTilt(0);
    for (const auto& [channel, value] : {std::pair{channels.pan, position.x()}, {channels.tilt, position.y()}}) {
        // Each axis has 16 bits: 4660 gives 18 here (4660 >> 8) and 52 (4660 & 0xFF) on the paired
        // channel. The point 0, 0 clears both.
        setLevel(type, channel, position.isNull() ? kNotSet : value >> 8);
        if (channel && channel->IsCoarse())
            setLevel(type, channel->GetPairChannel(), position.isNull() ? kNotSet : value & 0xFF);
    }
}

void PresetSlot::setPreset(const CZFLFixture* type, const CZFLChannel* channel, const CZFLPreset* preset, int level)
{
    if (!type || !type->ModeHasChannel(channel)) return;
    if (!preset) return setLevel(type, channel, kNotSet);
    const QVector<uchar> now = knownLevelsOf(*type);
    for (const auto& [each, wanted] : levelsOfPreset(*channel, *preset, static_cast<uchar>(level), now.constData()))
        setLevel(type, each, wanted);
}

void PresetSlot::setLevel(const CZFLFixture* type, const CZFLChannel* channel, int level)
{
    if (!type || !type->ModeHasChannel(channel)) return;
    // A copy, which for a type not seen before starts as a full row of kNotSet, so there is a
    // place for the channel from the first write.
    QVector<short> levels = levelsOf(*type);
    levels[channel->GetIndex()] = static_cast<short>(level);
    levels_.insert(type, levels);
}

QVector<short> PresetSlot::levelsOf(const CZFLFixture& type) const
{
    return levels_.value(&type, QVector<short>(type.GetNbChannel(), kNotSet));
}

QVector<uchar> PresetSlot::knownLevelsOf(const CZFLFixture& type) const
{
    QVector<uchar> levels;
    for (const short level : levelsOf(type))
        levels.append(static_cast<uchar>(std::max(level, short(0))));
    return levels;
}

// --- Painting ---

void PresetSlot::drawWithPen(const CZFLFixture* type, CORVFixtureBeam* beam, LevelGesture& gesture) const
{
    // The beam is its own pattern, so the comparisons in fill() hold for it.
    fill(type, {beam}, *beam, gesture);
}

void PresetSlot::fill(const CZFLFixture* type, const QList<CORVFixtureBeam*>& beams, const CORVFixtureBeam& clicked,
                      LevelGesture& gesture) const
{
    if (type) return applyLevels(*type, beams, gesture);
    const bool hasColor = color_ != Qt::black;
    if (!hasColor && dimmer_ <= 0 && position_.isNull()) return;

    // Read before the loop, as the clicked beam may be among those painted; its new values would
    // no longer match the beams after it.
    const LiveValues pattern(clicked);
    for (CORVFixtureBeam* beam : beams) {
        const LiveValues own(*beam);
        if (hasColor && own.color == pattern.color) gesture.setColor(*beam, color_);
        if (dimmer_ > 0 && own.dimmer == pattern.dimmer) gesture.setDimmer(*beam, dimmer_);
        if (!position_.isNull() && own.position == pattern.position) gesture.setPanTilt(*beam, position_);
    }
}

void PresetSlot::applyLevels(const CZFLFixture& type, const QList<CORVFixtureBeam*>& beams, LevelGesture& gesture) const
{
    const QVector<short> levels = levels_.value(&type);
    for (const CORVFixtureBeam* beam : beams) {
        if (beam->GetFixture()->GetZFLFixture() != &type) continue;
        for (int channel = 0; channel < levels.size(); ++channel)
            if (levels[channel] != kNotSet)
                gesture.setLevel(*beam->GetFixture(), channel, static_cast<uchar>(levels[channel]));
    }
}

QPixmap PresetSlot::icon(const CZFLFixture* type) const
{
    const bool showsFixture = type && type->GetNbBeam() <= 1;
    // An unset dimmer of -1 becomes 255 through the mask and leaves the colour at its own
    // brightness. At 128, a colour of value 200 is drawn with 200 * 128 / 255 = 100.
    const int value = type ? (dimmer_ < 1 ? 255 : dimmer_) : color_.value() * (dimmer_ & 0xFF) / 255;

    QPixmap icon(kIconSize, kIconSize);
    icon.fill(Qt::transparent);
    QPainter painter(&icon);
    painter.setPen(QPen(Qt::white, 4));
    painter.setBrush(showsFixture ? QColor(Qt::black) : QColor::fromHsv(color_.hue(), color_.saturation(), value));
    painter.drawRect(icon.rect().adjusted(2, 2, -3, -3));
    if (showsFixture) painter.drawPixmap(kIconMargin, kIconMargin, makeFixtureIcon(*type, levelsOf(*type)));
    return icon;
}
