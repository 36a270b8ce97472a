/*
 * Translates between list positions, channel types and what the palette shows for them. One table,
 * kRows, holds the word, the picture and the preset family of each position, and rowAt is the
 * access to it. A palette row becomes channels in two steps: componentsOf splits a combined row
 * into its components, and typeOf turns each result into a type. listPositionOf goes the other
 * way, so that presetFamilyOf and channelIcon can serve existing channels from the same table.
 */
#include "editor/controls/channels/ChannelTypeTable.h"

#include "editor/context/CatalogueLookups.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/support/Words.h"

#include <QPainter>

namespace zephora {
namespace {

constexpr int kComponentCount = 8;
constexpr int kPanTiltRow = 1;
constexpr int kRgbRow = 24;
constexpr int kCmyRow = 25;

// The family stays empty for rows that have no page in the preset palette, among them the eight
// components.
struct Row
{
    Word::Id name;
    const char* picture;
    std::optional<PresetFamily> family = {};
};

// By list position, from -8.
constexpr Row kRows[kComponentCount + kChannelTypeRowCount] = {
    {Word::Yellow, "Yellow"},
    {Word::Magenta, "Magenta"},
    {Word::Cyan, "Cyan"},
    {Word::Blue, "Blue"},
    {Word::Green, "Green"},
    {Word::Red, "Red"},
    {Word::Tilt, "Tilt"},
    {Word::Pan, "Pan"},

    {Word::Free, "Free", PresetFamily::Free},
    {Word::Pan, "PanTilt"},
    {Word::RollerX, "RollerX"},
    {Word::RollerY, "RollerY", PresetFamily::Roller},
    {Word::Color, "Color", PresetFamily::Color},
    {Word::ColorWheelRotation, "ColorRot", PresetFamily::Rotation},
    {Word::DimmerChannel, "Dimmer", PresetFamily::Dimmer},
    {Word::Gobo, "Gobo", PresetFamily::Gobo},
    {Word::GoboRotation, "GoboRot", PresetFamily::Rotation},
    {Word::GoboIndexation, "GoboIndex", PresetFamily::Rotation},
    {Word::GoboShake, "Shake", PresetFamily::Rotation},
    {Word::GoboWheelRotation, "GoboWheelRot", PresetFamily::Rotation},
    {Word::Iris, "Iris", PresetFamily::Iris},
    {Word::Zoom, "Zoom", PresetFamily::Zoom},
    {Word::Shutter, "Shutter", PresetFamily::Shutter},
    {Word::Focus, "Focus", PresetFamily::Focus},
    {Word::Frost, "Frost", PresetFamily::Frost},
    {Word::Speed, "Speed", PresetFamily::Speed},
    {Word::PrismChannel, "Prism", PresetFamily::Prism},
    {Word::PrismRotation, "PrismRot", PresetFamily::Rotation},
    {Word::PrismIndexation, "PrismIndex", PresetFamily::Rotation},
    {Word::Lamp, "Lamp", PresetFamily::Lamp},
    {Word::Filter, "Filter", PresetFamily::Filter},
    {Word::SmokeFog, "Smoke", PresetFamily::Smoke},
    {Word::Rgb, "Rgb"},
    {Word::Cmy, "Cmy"},
    {Word::ColorMixing, "WhiteAmber"},
};

// The position must lie within -8 to 26, as nothing is checked here. -8 reads entry 0 (Yellow), -1
// entry 7 (Pan) and 0 entry 8 (Free).
const Row& rowAt(int listPosition)
{
    return kRows[listPosition + kComponentCount];
}

} // namespace

ChannelTemplate channelTemplate(int listPosition)
{
    QString name = getWordText(rowAt(listPosition).name);
    // The table has one word per row, and the one of this row is just Pan; the second half of the
    // name is added here.
    if (listPosition == kPanTiltRow) name += " / " + getWordText(Word::Tilt);
    return {listPosition, name};
}

QVector<ChannelTemplate> componentsOf(const ChannelTemplate& row)
{
    // The order within each list is the order in which the channels come out: -3, -4, -5 are red,
    // green, blue, and -6, -7, -8 are cyan, magenta, yellow.
    if (row.listPosition == kPanTiltRow) return {channelTemplate(-1), channelTemplate(-2)};
    if (row.listPosition == kRgbRow) return {channelTemplate(-3), channelTemplate(-4), channelTemplate(-5)};
    if (row.listPosition == kCmyRow) return {channelTemplate(-6), channelTemplate(-7), channelTemplate(-8)};
    return {row};
}

ChannelType typeOf(const ChannelTemplate& single)
{
    // channelTypeFromListPos counts from the first component, so the offset turns -8 into 0 and
    // Free into 8. A combined row has to go through componentsOf first.
    return channelTypeFromListPos(single.listPosition + kComponentCount);
}

int listPositionOf(ChannelType type)
{
    // The components are found by trying their eight numbers: a match at 5 gives 5 - 8 = -3, red.
    // Other types get their row from channelStyleIndex.
    for (int component = 0; component < kComponentCount; ++component)
        if (channelTypeFromListPos(component) == type) return component - kComponentCount;
    return channelStyleIndex(type);
}

std::optional<PresetFamily> presetFamilyOf(ChannelType type)
{
    return rowAt(listPositionOf(type)).family;
}

QPixmap channelIcon(int listPosition, IconState state, bool hasErrors)
{
    QPixmap icon = editorPicture(QLatin1String("channels/") + rowAt(listPosition).picture);
    // A missing picture is returned as it is, since a painter can't work on a null pixmap.
    if (icon.isNull() || (state == IconState::Normal && !hasErrors)) return icon;

    // The other looks change the rim and the light of the plate that all these pictures stand on.
    const QColor rims[] = {Qt::transparent, {255, 214, 110}, {238, 149, 21}};
    // Both arrays are indexed by IconState and must keep its order. An error replaces only the
    // rim, so at rest the light stays transparent.
    const QColor lights[] = {Qt::transparent, {255, 255, 255, 45}, {238, 149, 21, 60}};
    QPainter painter(&icon);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(hasErrors ? QColor(209, 52, 52) : rims[int(state)], 2));
    painter.setBrush(lights[int(state)]);
    // The pen is 2 wide and centred on the outline, so an inset of 1 keeps the rim just inside the
    // picture.
    painter.drawRoundedRect(QRectF(1, 1, kChannelIconSize - 2, kChannelIconSize - 2), 6.5, 6.5);
    // Painting has to end before the pixmap is handed out; the painter's destructor would run only
    // after the return value is made.
    painter.end();
    return icon;
}

} // namespace zephora
