/*
 * Paints one channel tile and finds the tool tip for a point on it. drawChannelTile is the entry:
 * it builds a short-lived TilePainter, which picks the plain or the red colours once from
 * hasErrors(), and calls its steps from back to front, since later ones paint over earlier ones.
 * The steps share the painter's font: the number uses the one set on entry, and drawNumberAndName
 * leaves the name font set for the texts of the bar. channelToolTip uses the same zones but paints
 * nothing.
 */
#include "editor/controls/channels/ChannelTile.h"

#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/controls/channels/StripLayout.h"
#include "editor/model/CChannel.h"
#include "editor/support/Words.h"

#include <QPainter>

namespace zephora {
namespace {

constexpr int kMarkerBoxWidth = 22;
constexpr int kMarkerSide = 16;

// The colours of a tile in one condition. firstHalf and secondHalf serve only a two-presets bar at
// rest, and pressedBar is also used for the half that the pointer is not on. boxFrame surrounds
// the number and the name, barFrame the bar and its marker boxes.
struct Look
{
    Gradient body;
    Gradient hotBody;
    BarColors bar;
    BarColors firstHalf;
    BarColors secondHalf;
    BarColors hotBar;
    BarColors pressedBar;
    QColor boxFrame;
    QColor barFrame;
    QColor text;
};

constexpr Look kPlainLook = {
    {{246, 246, 246}, {220, 220, 220}},
    kHotGradient,
    {{210, 210, 210}, {240, 240, 240}},
    {{200, 200, 200}, {246, 246, 246}},
    {{170, 170, 170}, {226, 226, 226}},
    {{247, 192, 91}, {255, 255, 220}},
    {{238, 149, 21}, {251, 230, 148}},
    {200, 200, 200},
    kNeutralFrame,
    {80, 80, 80},
};

constexpr Look kErrorLook = {
    {{255, 131, 131}, {255, 185, 185}},
    {{254, 223, 222}, {245, 98, 91}},
    {{252, 168, 168}, {254, 226, 226}},
    {{251, 149, 149}, {254, 226, 226}},
    {{249, 112, 91}, {253, 199, 199}},
    {{247, 91, 91}, {254, 224, 222}},
    {{236, 22, 22}, {250, 148, 148}},
    {229, 72, 72},
    {209, 52, 52},
    {64, 8, 8},
};

// With an odd width both halves include the middle column, so no gap is left between them: a bar
// of 101 pixels gives two halves of 51, the right one starting at offset 50.
QRect halfOf(const QRect& bar, bool left)
{
    const int half = bar.width() / 2;
    return left ? bar.adjusted(0, 0, -half, 0) : bar.adjusted(half, 0, 0, 0);
}

// Holds references only, so the painter, the zones and the channel must outlive it. look_ can be a
// reference because both colour sets are constants at namespace scope.
class TilePainter
{
public:
    TilePainter(QPainter& painter, const ChannelZones& zones, const CChannel& channel)
        : painter_(painter), zones_(zones), channel_(channel), look_(channel.hasErrors() ? kErrorLook : kPlainLook)
    {
    }

    void drawBackground(const ChannelTileState& state)
    {
        const bool isPlain = state.pointer == IconState::Normal;
        fillVerticalGradient(painter_, isPlain ? zones_.tile : zones_.body, isPlain ? look_.body : look_.hotBody);
        if (state.pointer == IconState::Pressed) {
            drawGradientBar(painter_, zones_.bar, look_.pressedBar);
        } else if (!channel_.twoPresets) {
            drawGradientBar(painter_, zones_.bar, isPlain ? look_.bar : look_.hotBar);
        } else {
            // At rest these two calls paint the left half and then the right. Under the pointer
            // the first takes the half that the pointer is on and the second the other one: with
            // leftHalf false, the right half gets hotBar and the left one pressedBar.
            drawGradientBar(painter_, halfOf(zones_.bar, isPlain || state.leftHalf),
                            isPlain ? look_.firstHalf : look_.hotBar);
            drawGradientBar(painter_, halfOf(zones_.bar, !isPlain && !state.leftHalf),
                            isPlain ? look_.secondHalf : look_.pressedBar);
        }
    }

    void drawNumberAndName(int number)
    {
        // Three digits are wider than the box.
        if (number >= 100) painter_.setFont(sharedFont(2));
        drawText(zones_.number.adjusted(-4, 0, 4, 0), QString::number(number));
        drawFrame(painter_, zones_.number, look_.boxFrame);
        // Replaces the font that a number of 100 or more has set; the texts of the bar rely on
        // this too.
        painter_.setFont(sharedFont(kChannelNameFont));
        drawText(zones_.name.adjusted(2, 0, -2, 0), channel_.name);
        drawFrame(painter_, zones_.name.adjusted(-1, -1, 1, 1), look_.boxFrame);
    }

    void drawBar()
    {
        drawFrame(painter_, zones_.bar, look_.barFrame);
        const bool isContinuous = channel_.isPositionGroup() || channel_.isColorGroup();
        const char* const rightMarker = isContinuous || channel_.lsb ? "noEntry" : "dropDown";
        // The order of the cases matters: two preset groups come before the 16-bit marks, and
        // those before the group label. A two-presets channel of a position or color group skips
        // the first case and gets a single section.
        if (channel_.twoPresets && !isContinuous)
            drawTwoPresetBar();
        else if (channel_.msb || channel_.lsb)
            drawSection(zones_.bar, "sixteenBit", channel_.msb ? "M.S.B" : "L.S.B", rightMarker);
        else if (isContinuous)
            drawSection(zones_.bar, channel_.isPositionGroup() ? "position" : "color", channel_.groupLabel(),
                        rightMarker);
        else
            drawSection(zones_.bar, channel_.needsTarget() ? "target" : "faders",
                        QString::number(channel_.presetCount()) + ' ' + getWordText(Word::Presets), rightMarker);
    }

    void drawMarker(const QPoint& topLeft, const char* name, int side = kMarkerSide)
    {
        drawPicture(painter_, {topLeft, QSize(side, side)}, editorPicture(QLatin1String("marks/") + name));
    }

private:
    void drawTwoPresetBar()
    {
        // The second group may be null, which counts as 0 presets.
        const auto count = [](const CChannel* group) {
            return QString("%1 Pr.").arg(group ? group->presetCount() : 0);
        };
        drawSection(halfOf(zones_.bar, true), "firstSet", count(&channel_), "dropDown");
        drawSection(halfOf(zones_.bar, false), "secondSet", count(channel_.secondGroup()), "dropDown");
    }

    // A text between two boxes with markers.
    void drawSection(const QRect& section, const char* leftMarker, const QString& text, const char* rightMarker)
    {
        // The room is what remains beside one marker box. In a section of 122 pixels it is 100:
        // the left box gives up 100 and keeps 22, the right box starts at 100, and the text gets
        // the 78 between them.
        const int room = section.width() - kMarkerBoxWidth;
        drawMarkerBox(section.adjusted(0, 0, -room, 0), leftMarker);
        drawMarkerBox(section.adjusted(room, 0, 0, 0), rightMarker);
        drawText(section.adjusted(kMarkerBoxWidth, 0, -kMarkerBoxWidth, 0), text);
    }

    void drawMarkerBox(const QRect& box, const char* marker)
    {
        drawFrame(painter_, box, look_.barFrame);
        // The 3 pixels centre a marker of 16 in the box of 22.
        drawMarker(box.topLeft() + QPoint(3, 4), marker);
    }

    void drawText(const QRect& rect, const QString& text) { drawTextLine(painter_, rect, text, look_.text); }

    QPainter& painter_;
    const ChannelZones& zones_;
    const CChannel& channel_;
    const Look& look_;
};

} // namespace

void drawChannelTile(QPainter& painter, const ChannelZones& zones, const CChannel& channel, int number,
                     const ChannelTileState& state)
{
    TilePainter tile(painter, zones, channel);
    painter.setFont(sharedFont(kChannelNameFont));
    tile.drawBackground(state);
    drawPicture(painter, zones.icon, channelIcon(listPositionOf(channel.type), state.pointer, channel.hasErrors()));
    tile.drawNumberAndName(number);
    tile.drawBar();
    drawFrame(painter, zones.tile, kNeutralFrame);
    if (channel.hasErrors() && state.showErrorMark)
        tile.drawMarker(zones.errorMark.topLeft(), "error", zones.errorMark.height());
    if (channel.lsb) tile.drawMarker(zones.microMark.topLeft(), "micro");
}

QString channelToolTip(const ChannelZones& zones, const CChannel& channel, const QPoint& point)
{
    // Asked before the name, so the error mark wins wherever the two zones overlap.
    if (zones.errorMark.contains(point)) return channel.checkPresets();
    if (!zones.name.contains(point)) return {};
    // The 4 pixels are the insets of 2 on each side with which drawNumberAndName draws the name;
    // the two must change together.
    return textIfCutOff(channel.name, sharedFont(kChannelNameFont), zones.name.width() - 4);
}

} // namespace zephora
