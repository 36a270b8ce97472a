/*
 * Draws the palette of channel type icons and turns mouse input into a drag or an append. A left
 * press stores the template of the entry in the context's drag state. The next move with the
 * button held, or leaving the palette, makes it a drag, and the release passes the pointer
 * position to the context's endDrag. paintCached draws the icons in their normal state, and
 * paintLive draws one pressed or hot icon over them.
 */
#include "editor/controls/channels/CDrawEffects.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/support/Words.h"

#include <QPainter>

namespace zephora {

CDrawEffects::CDrawEffects(EditorContext& context, QWidget* parent) : DrawnControl(parent), context_(context) {}

// Column edges multiply before dividing, so neighbours share an edge and rounding doesn't add up:
// a grid 336 wide has column 1 between offsets 37 and 74. Line heights divide first, so the last
// line takes the remaining pixels by ending at the grid's bottom. Later lines start one pixel
// lower, which leaves a gap that belongs to no entry.
QRect CDrawEffects::cell(int entry, const QSize& size)
{
    constexpr int kColumns = 9;
    constexpr int kLines = kChannelTypeRowCount / kColumns;
    const QRect grid = rectFromEdges(10, 36, size.width() - 10, size.height() - 12);
    const int column = entry % kColumns;
    const int line = entry / kColumns;
    const int top = grid.top() + grid.height() / kLines * line;
    return rectFromEdges(grid.left() + grid.width() * column / kColumns, line == 0 ? top : top + 1,
                         grid.left() + grid.width() * (column + 1) / kColumns,
                         line == kLines - 1 ? bottomEdge(grid) : top + grid.height() / kLines);
}

int CDrawEffects::entryAt(const QPoint& point) const
{
    for (int entry = 0; entry < kChannelTypeRowCount; ++entry)
        if (cell(entry, size()).contains(point)) return entry;
    return -1;
}

QString CDrawEffects::toolTipAt(const QPoint& point) const
{
    const int entry = entryAt(point);
    return entry < 0 ? QString() : channelTemplate(entry).name;
}

void CDrawEffects::drawIcon(QPainter& painter, int entry, IconState state) const
{
    const QRect place = cell(entry, size());
    painter.drawPixmap((place.left() + rightEdge(place)) / 2 - kChannelIconSize / 2,
                       (place.top() + bottomEdge(place)) / 2 - kChannelIconSize / 2, channelIcon(entry, state));
}

void CDrawEffects::paintCached(QPainter& painter)
{
    drawPanel(painter, rect());
    drawPanelTitle(painter, rectFromEdges(20, 5, width(), 25), getWordText(Word::EffectType));
    for (int entry = 0; entry < kChannelTypeRowCount; ++entry)
        drawIcon(painter, entry, IconState::Normal);
}

// The first entry, "Free", never lights up.
void CDrawEffects::paintLive(QPainter& painter)
{
    const DragState& drag = context_.drag;
    // beginDrag has already reset pressedEntry_ when a drag is running, so the pressed icon then
    // comes from the drag state.
    const int pressed = drag.dragChannelType ? drag.currentChannelTypeRow.listPosition : pressedEntry_;
    if (pressed > 0)
        drawIcon(painter, pressed, IconState::Pressed);
    else if (hotEntry_ > 0 && !drag.dragChannelType && !drag.dragPendingPresets)
        drawIcon(painter, hotEntry_, IconState::Hot);
}

void CDrawEffects::trackPointer(const QPoint& point)
{
    const int entry = entryAt(point);
    if (entry < 0 || entry == hotEntry_) return;
    hotEntry_ = entry;
    update();
}

void CDrawEffects::beginDrag()
{
    // This makes it harmless to call the method on each move and on leaving: without a press it
    // does nothing, and the reset below lets a press start one drag at most.
    if (pressedEntry_ < 0) return;
    context_.drag.dragChannelType = true;
    context_.drag.cursors.setDragIconCursor(channelIcon(pressedEntry_), {kChannelIconSize, kChannelIconSize});
    pressedEntry_ = -1;
}

void CDrawEffects::onMousePress(const MouseInput& mouse)
{
    if (!mouse.isLeft() || context_.commitPendingEdits()) return;
    trackPointer(mouse.point);
    // This takes the hot entry, not the one under the pointer, so a press in a gap picks the entry
    // that was hot last.
    pressedEntry_ = hotEntry_;
    if (pressedEntry_ >= 0) context_.drag.currentChannelTypeRow = channelTemplate(pressedEntry_);
    update();
}

void CDrawEffects::onMouseMove(const MouseInput& mouse)
{
    if (mouse.leftHeld()) beginDrag();
    trackPointer(mouse.point);
}

void CDrawEffects::onMouseRelease(const MouseInput& mouse)
{
    if (mouse.isLeft()) context_.endDrag(DragSource::EffectPalette, mouse.point);
}

void CDrawEffects::onGestureEnd()
{
    pressedEntry_ = -1;
    update();
}

// A quick hand is outside before the first move is reported.
void CDrawEffects::onMouseLeave()
{
    beginDrag();
    hotEntry_ = -1;
    update();
}

void CDrawEffects::onDoubleClick(const MouseInput& mouse)
{
    const int entry = entryAt(mouse.point);
    // The entry is tested last, so a left double-click between the cells still commits pending
    // edits.
    if (!mouse.isLeft() || context_.commitPendingEdits() || entry < 0) return;
    context_.drag.currentChannelTypeRow = channelTemplate(entry);
    if (const ActiveView* const view = context_.getActiveView()) view->channelStrip()->appendFromTemplate();
}

} // namespace zephora
