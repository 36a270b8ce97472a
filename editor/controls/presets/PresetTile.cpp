/*
 * Paints the tile of one preset into zones worked out elsewhere and finds the tool tip for a point
 * on it. Painting goes from back to front: ground, name, DMX values, target, icon with badge,
 * track, check boxes and the outer frame. The family table links a preset's function to its badge
 * and to the badge's tip. Nothing is remembered between calls, so painting and tool tips agree
 * only if both get the same zones and preset.
 */
#include "editor/controls/presets/PresetTile.h"

#include "editor/context/Catalogues.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/controls/presets/PresetLayout.h"
#include "editor/model/CChannel.h"
#include "editor/support/Words.h"

#include <QPainter>

namespace zephora {
namespace {

using F = PresetFunction;

constexpr QColor kLightFrame(200, 200, 200);
constexpr QColor kNameColor(80, 80, 80);
constexpr int kValueFont = 1;
constexpr int kNameFont = 2;

// Both ends are included and are compared by enum value, so a row depends on the order in which
// PresetFunction declares its functions.
struct FamilyRow
{
    F first;
    F last;
    PresetFamily family;
    Word::Id word;
};

// The first row that matches wins. A function added to the enum between the ends of a row joins
// that family without a change here, while one outside all rows gets no badge. A family may have
// several rows, as Rotation has, because its functions don't lie side by side.
constexpr FamilyRow kFamilies[] = {
    {F::Undefined, F::Undefined, PresetFamily::Free, Word::Free},
    {F::Color, F::HalfColor, PresetFamily::Color, Word::Color},
    {F::ColorRotation, F::ColorRotation, PresetFamily::Rotation, Word::Rotation},
    {F::Dimmer, F::DimmerPulse, PresetFamily::Dimmer, Word::Dimmer},
    {F::Gobo, F::Gobo, PresetFamily::Gobo, Word::Gobo},
    {F::GoboRotation, F::GoboWheelRotation, PresetFamily::Rotation, Word::Rotation},
    {F::Iris, F::IrisPulse, PresetFamily::Iris, Word::Iris},
    {F::Zoom, F::ZoomFix, PresetFamily::Zoom, Word::Zoom},
    {F::LampOn, F::LampOff, PresetFamily::Lamp, Word::Lamp},
    {F::ShutterOpen, F::BlackoutMoving, PresetFamily::Shutter, Word::Shutter},
    {F::Focus, F::FocusFix, PresetFamily::Focus, Word::Focus},
    {F::Frost, F::FrostFix, PresetFamily::Frost, Word::Frost},
    {F::Speed, F::SpeedFix, PresetFamily::Speed, Word::Speed},
    {F::Prism, F::Prism, PresetFamily::Prism, Word::Prism},
    {F::PrismRotation, F::PrismIndex, PresetFamily::Rotation, Word::Rotation},
    {F::Filter, F::FilterFix, PresetFamily::Filter, Word::Filter},
    {F::RollerRotation, F::RollerRotation, PresetFamily::Roller, Word::Roller},
    {F::Smoke, F::SmokeFix, PresetFamily::Smoke, Word::SmokeFog},
    {F::FrostPulse, F::FrostPulse, PresetFamily::Frost, Word::Frost},
    {F::RotationOff, F::RotationOff, PresetFamily::Rotation, Word::Rotation},
    {F::LampReset, F::LampReset, PresetFamily::Lamp, Word::Lamp},
    {F::StrobeOff, F::StrobeOff, PresetFamily::Shutter, Word::Shutter},
};

// Null for a function that only a file from elsewhere can hold.
const FamilyRow* familyOf(PresetFunction function)
{
    for (const FamilyRow& row : kFamilies)
        if (function >= row.first && function <= row.last) return &row;
    return nullptr;
}

// Fractions are cut off and each component is capped at 255 by itself: 101 * 0.9 gives 90, and 240
// * 1.1 = 264 gives 255. Black stays black with either factor, and transparency isn't carried
// over.
QColor scaled(const QColor& color, double factor)
{
    const auto scale = [=](int value) { return qMin(255, int(value * factor)); };
    return {scale(color.red()), scale(color.green()), scale(color.blue())};
}

QColor darkenColor(const QColor& color)
{
    return scaled(color, 0.9);
}

QColor lightenColor(const QColor& color)
{
    return scaled(color, 1.1);
}

// The order of the tests is the priority: a marked preset keeps its orange ground even under the
// mouse, and hovering hides the palette colour.
BarColors background(const CPreset& preset, PresetTileState state)
{
    if (preset.marked || state == PresetTileState::Pressed) return {{247, 192, 91}, {251, 230, 148}};
    if (state == PresetTileState::Hovered) return {{255, 226, 137}, {255, 255, 220}};
    // A palette colour of 0 counts as none, so such a preset gets the same grey as one without an
    // id.
    if (preset.id.isEmpty() || preset.paletteColor == 0) return {{220, 220, 220}, Qt::white};
    return {darkenColor(toQColor(preset.paletteColor)), lightenColor(toQColor(preset.paletteColor))};
}

QString caption(const CPreset& preset)
{
    return preset.id.isEmpty() ? preset.name : QString("%1 (%2)").arg(preset.name, preset.id);
}

QString targetText(const CZFLChannel& target)
{
    // The index counts from 0 and the user from 1, so index 0 is shown as channel 1.
    const QString number = QString::number(target.index + 1);
    // Pan, Red and Cyan are shown as the whole group that they lead; a target of another type is
    // named by its number alone.
    switch (target.type) {
    case ChannelType::Pan:
        return QString("Target : X / Y (Ch %1)").arg(number);
    case ChannelType::Red:
        return QString("Target : RGB (Ch %1)").arg(number);
    case ChannelType::Cyan:
        return QString("Target : CMY (Ch %1)").arg(number);
    default:
        return QString("Target : %1 %2").arg(getWordText(Word::Channel), number);
    }
}

void drawSwatch(QPainter& painter, const QRect& rect, const CPreset& preset, bool twoColors)
{
    painter.fillRect(rect, toQColor(preset.color));
    // The second colour covers the right half: in a swatch 30 wide it starts 15 pixels in.
    if (twoColors) painter.fillRect(rect.adjusted(rect.width() / 2, 0, 0, 0), toQColor(preset.color2));
    drawFrame(painter, rect, kLightFrame);
}

void drawIconArea(QPainter& painter, const PresetZones& zones, const CPreset& preset, const Catalogues& catalogues)
{
    // Without a row the icon or swatch is still drawn, but nothing that depends on the family.
    const FamilyRow* const row = familyOf(preset.function);
    if (preset.isColor())
        drawSwatch(painter, zones.icon, preset, preset.function == F::HalfColor);
    else
        drawPicture(painter, zones.icon, presetIcon(preset, catalogues));
    if (!row) return;

    // The swatch leaves 8 pixels free at the top and at the right, so that part of the icon
    // beneath stays visible. Of this family, only F::Filter itself shows two colours.
    if (row->family == PresetFamily::Filter)
        drawSwatch(painter, zones.icon.adjusted(0, 8, -8, 0), preset, preset.function == F::Filter);
    drawPicture(painter, zones.badge.adjusted(2, 2, -2, -2), Catalogues::familyBadge(row->family));
    if (row->family == PresetFamily::Lamp && preset.effect) {
        // A strip 12 pixels high along the foot of the icon. Its nearly opaque white keeps the red
        // text legible on any picture; a paramMin of 5 reads "5s".
        const QRect line = zones.icon.adjusted(0, zones.icon.height() - 12, 0, 0);
        painter.fillRect(line, QColor(255, 255, 255, 220));
        drawTextLine(painter, line, QString::number(preset.paramMin) + "s", QColor(200, 0, 0));
    }
}

void drawDmxTrack(QPainter& painter, const PresetZones& zones, const CPreset& preset)
{
    const QRect groove = zones.track.adjusted(4, 0, -4, 0);
    painter.fillRect(groove, Qt::white);
    drawFrame(painter, groove, QColor(150, 150, 150));
    // Drawn after the groove, which would otherwise paint over the thumb.
    drawPicture(painter, zones.thumb, editorPicture("marks/thumb"));

    // Low enough to keep clear of the start and the end value.
    const QRect box = zones.defaultValue.adjusted(-1, 2, 1, -1);
    painter.fillRect(box, Qt::white);
    drawFrame(painter, box, kNeutralFrame);
    drawTextLine(painter, box, QString::number(preset.dmxDefault), Qt::black);
}

void drawCheckBoxes(QPainter& painter, const PresetZones& zones, const CPreset& preset)
{
    // In the order of PresetFlag.
    static const char* const kMarks[] = {"marks/isDefault", "marks/proportional", "marks/rotary", "marks/shake",
                                         "marks/indexed"};
    for (const PresetFlag flag : kPresetFlags) {
        // presetToolTip makes the same test, so a box that isn't drawn has no tip either.
        if (!offersFlag(preset, flag)) continue;
        const QRect box = zones.flagBox(flag);
        painter.fillRect(box, Qt::white);
        // The flag's enum value is the index into kMarks, so a new flag needs its picture at the
        // matching place, or this reads past the end.
        if (isFlagSet(preset, flag)) drawPicture(painter, box, editorPicture(kMarks[int(flag)]));
        drawFrame(painter, box, kNeutralFrame);
    }
}

QString flagToolTip(const CPreset& preset, PresetFlag flag)
{
    // Without a default case, a compiler can warn about a flag that has no text here. The empty
    // result after the switch is for values outside the enum.
    switch (flag) {
    case PresetFlag::Default:
        return getWordText(Word::DefaultPreset);
    case PresetFlag::Proportional:
        return getWordText(Word::Step) + "/" + getWordText(Word::Proportional);
    case PresetFlag::Rotary:
        return getWordText(preset.isGobo() ? Word::RotatingGobo : Word::RotatingPrism);
    case PresetFlag::Shake:
        return getWordText(Word::GoboShake);
    case PresetFlag::Index:
        return preset.isGobo() ? getWordText(Word::GoboIndexation) : untranslatedText("Prism indexation");
    }
    return {};
}

} // namespace

void drawPresetTile(QPainter& painter, const PresetZones& zones, const CPreset& preset, const Catalogues& catalogues,
                    PresetTileState state)
{
    const BarColors colors = background(preset, state);
    drawHorizontalGradientBar(painter, zones.tile, colors);

    // One pixel larger than the name zone on each side, so that the frame doesn't take room from
    // the text.
    const QRect nameBox = zones.name.adjusted(-1, -1, 1, 1);
    painter.fillRect(nameBox, Qt::white);
    drawFrame(painter, nameBox, kLightFrame);
    painter.setFont(sharedFont(kNameFont));
    // The 2 pixels left free at each end are the 4 that presetToolTip subtracts from the width.
    // Change both together, or the tip misjudges whether the name is cut off.
    drawTextLine(painter, zones.name.adjusted(2, 0, -2, 0), caption(preset), kNameColor);

    // Some group colours are too dark for black text.
    const QColor ink = qGray(colors.edge.rgb()) < 100 ? Qt::white : Qt::black;
    const int valuesLeft = rightEdge(zones.tile) - 24;
    painter.setFont(sharedFont(kValueFont));
    drawTextLine(painter, {valuesLeft, zones.tile.top() + 1, 24, 12}, QString::number(preset.dmxStart), ink);
    drawTextLine(painter, {valuesLeft, bottomEdge(zones.tile) - 12, 24, 12}, QString::number(preset.dmxEnd), ink);
    if (preset.targetChannel) {
        // The channel's number, at the end, must stay.
        const QString text = painter.fontMetrics().elidedText(targetText(*preset.targetChannel), Qt::ElideLeft,
                                                              zones.targetLine.width());
        drawTextLine(painter, zones.targetLine, text, ink, Qt::AlignLeft | Qt::AlignVCenter);
    }

    drawIconArea(painter, zones, preset, catalogues);
    // A preset with a single DMX value has no range on which a thumb could move.
    if (preset.dmxStart != preset.dmxEnd) drawDmxTrack(painter, zones, preset);
    drawCheckBoxes(painter, zones, preset);
    // Last, so that nothing painted before covers the outline.
    drawFrame(painter, zones.tile, kNeutralFrame);
}

QPixmap presetIcon(const CPreset& preset, const Catalogues& catalogues)
{
    // No icon chosen and an icon that the catalogue lacks give different pictures, so the user can
    // tell them apart. Neither of the two is tinted, even for a gobo.
    if (preset.icon.isEmpty()) return Catalogues::defaultPresetIcon();
    const QPixmap icon = catalogues.findIcon(preset.icon);
    if (icon.isNull()) return Catalogues::iconNotFound();
    return preset.isGobo() ? colorizeIcon(icon, toQColor(preset.color)) : icon;
}

// Check boxes are tested first, then the name, then the badge; a point in the name zone ends the
// search even if the caption fits and needs no tip.
QString presetToolTip(const PresetZones& zones, const CPreset& preset, const QPoint& point)
{
    for (const PresetFlag flag : kPresetFlags)
        if (offersFlag(preset, flag) && zones.flagBox(flag).contains(point)) return flagToolTip(preset, flag);

    if (zones.name.contains(point)) return textIfCutOff(caption(preset), sharedFont(kNameFont), zones.name.width() - 4);
    const FamilyRow* const row = preset.function <= F::RotationOff ? familyOf(preset.function) : nullptr;
    return row && zones.badge.contains(point) ? getWordText(row->word) : QString();
}

} // namespace zephora
